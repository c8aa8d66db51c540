using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Texts = System.Collections.Generic.IReadOnlyDictionary<string, string>;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Asks which variants of experiments a player gets, and tells what he did with them.</summary>
public interface IPallixService
{
    /// <inheritdoc cref="Assignments(IEnumerable{string}, Texts, Qid?, PallixEnvironment, bool, string, Snid?, string, string, bool?, int)"/>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user = null, string? clientIp = null, bool? includeEventPayload = null,
        int maxRetries = 0);

    /// <inheritdoc cref="Assignments(IEnumerable{string}, Texts, Qid?, PallixEnvironment, bool, string, Snid?, string, string, bool?, int)"/>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <summary>Waits until somebody is signed in, without limit, and asks.</summary>
    /// <param name="user">Only for requests in the application's name; a player is known by his session.</param>
    /// <param name="maxRetries">How often a request is repeated that got no answer in time.</param>
    Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc cref="LogEvents(IEnumerable{PallixEvent}, Qid?, PallixEnvironment, string)"/>
    Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null);

    /// <summary>Tells what a player did; it does not wait for a session.</summary>
    Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null);
}

/// <summary>The experiment service as the container knows it.</summary>
public abstract class PallixServiceBase : IPallixService
{
    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user = null, string? clientIp = null, bool? includeEventPayload = null,
        int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0);

    /// <inheritdoc/>
    public abstract Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null);

    /// <inheritdoc/>
    public abstract Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null);
}
