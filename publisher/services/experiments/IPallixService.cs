using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using StringDictionary = System.Collections.Generic.IReadOnlyDictionary<string, string>;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Assigns experiment variants to players, and records events about these variants.</summary>
public interface IPallixService
{
    /// <inheritdoc cref="Assignments(IEnumerable{string}, StringDictionary, Qid?, PallixEnvironment, bool, string, Snid?, string, string, bool?, int)"/>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user = null, string? clientIp = null,
        bool? includeEventPayload = null,
        int maxRetries = 0);

    /// <inheritdoc cref="Assignments(IEnumerable{string}, StringDictionary, Qid?, PallixEnvironment, bool, string, Snid?, string, string, bool?, int)"/>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <summary>
    /// Returns the variants assigned to a player. Waits, without a time limit, until the client can send authenticated requests.
    /// </summary>
    /// <param name="user">
    /// The player whose variants are requested on behalf of the application. Must be null if a player is signed in.
    /// </param>
    /// <param name="maxRetries">The maximum number of retries after a timeout.</param>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc cref="LogEvents(IEnumerable{PallixEvent}, Qid?, PallixEnvironment, string)"/>
    Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null);

    /// <summary>Records events about experiment variants. Fails if the client cannot send authenticated requests yet.</summary>
    Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null);
}

/// <summary>Base class of the experiment service. The service is registered in the dependency injection container as this type.</summary>
public abstract class PallixServiceBase : IPallixService
{
    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user = null, string? clientIp = null,
        bool? includeEventPayload = null,
        int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null);

    /// <inheritdoc/>
    public abstract Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null);
}
