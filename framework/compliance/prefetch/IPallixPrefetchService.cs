using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Fetches the remote settings that say which policies apply to the player, ahead of the services that need them.</summary>
public interface IPallixPrefetchService : IService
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
