using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Qdk.Pallix;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Fetches the remote settings that say which policies apply to the player, ahead of the services that need them.</summary>
public interface IPallixPrefetchBase
{
    /// <summary>Raised at the end of each fetch, also of one without a result.</summary>
    event Action? OnFetched;

    /// <summary>Whether a fetch has ever been started.</summary>
    bool DidQueriedOnce { get; }

    bool InProgress { get; }

    PallixInfraConfig? InfraConfig { get; }

    /// <summary>The result, fetched or kept; none without either.</summary>
    PallixAssignments? Assignments { get; }

    /// <summary>Whether the start of the service fetches by itself.</summary>
    bool PrefetchEnabled { get; }

    void Fetch();

    /// <summary>Calls back once there is a result: at once, or at the end of a fetch, which may have none.</summary>
    /// <returns>Whether that has happened or a fetch is under way.</returns>
    bool WhenFetched(Action onComplete, bool ignoreCache);

    bool IsAssignmentValid(PallixAssignments? assignments, string configName, [NotNullWhen(true)] out PallixAssignment? assignment);

    /// <summary>Adds somebody who tells the experiment service more about the player, from the next request on.</summary>
    void RegisterAttributeCallback(Action<IDictionary<string, string>> callback);

    /// <summary>The settings of one experiment; null where the player was given none.</summary>
    T? GetConfigFromAssignment<T>(string? configName)
        where T : PallixDataAbstract, new();
}

public interface IPallixPrefetchService : IService, IPallixPrefetchBase;

/// <summary>What does the work of the service. It needs its settings and services before it is initialized.</summary>
public interface IPallixPrefetchServiceInternal : IPallixPrefetchBase
{
    void Initialize();

    /// <summary>Throws when something is missing.</summary>
    void Validate();

    void SetQdkService(IQdkService qdkService);

    void SetPersistencyService(IPersistencyService persistencyService);

    void SetContext(Settings context);
}
