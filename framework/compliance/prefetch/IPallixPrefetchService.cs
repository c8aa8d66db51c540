using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Fetches the remote configuration of privacy rules, such as the GDPR and the age gate, before other services need it.</summary>
public interface IPallixPrefetchBase
{
    /// <summary>Raised at the end of each fetch, even if the fetch has failed.</summary>
    event Action? OnFetched;

    /// <summary>Whether a fetch has ever been started.</summary>
    bool DidQueriedOnce { get; }

    bool InProgress { get; }

    PallixInfraConfig? InfraConfig { get; }

    /// <summary>The fetched or cached configuration, or null if there is neither.</summary>
    PallixAssignments? Assignments { get; }

    /// <summary>Whether the service fetches the remote configuration when it starts.</summary>
    bool PrefetchEnabled { get; }

    void Fetch();

    /// <summary>
    /// Calls the action immediately if a configuration is available, otherwise when a fetch has ended or failed. Returns false if the
    /// action must wait for a fetch that has not started yet.
    /// </summary>
    bool WhenFetched(Action onComplete, bool ignoreCache);

    bool IsAssignmentValid(PallixAssignments? assignments, string configName, [NotNullWhen(true)] out PallixAssignment? assignment);

    /// <summary>Registers a callback that adds attributes of the player to all later requests to the experiment service.</summary>
    void RegisterAttributeCallback(Action<IDictionary<string, string>> callback);

    /// <summary>Returns the configuration of one experiment, or null if the player is not part of it.</summary>
    T? GetConfigFromAssignment<T>(string? configName)
        where T : PallixDataAbstract, new();
}

public interface IPallixPrefetchService : IService, IPallixPrefetchBase;

/// <summary>
/// The object to which <see cref="IPallixPrefetchService"/> forwards its calls. Its settings and services must be set before the
/// initialization.
/// </summary>
public interface IPallixPrefetchServiceInternal : IPallixPrefetchBase
{
    void Initialize();

    /// <summary>Throws an exception if a service or the settings are missing.</summary>
    void Validate();

    void SetQdkService(IQdkService qdkService);

    void SetPersistencyService(IPersistencyService persistencyService);

    void SetContext(Settings context);
}
