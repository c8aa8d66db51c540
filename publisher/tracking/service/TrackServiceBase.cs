using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Tells the tracking service what happens in the game. Any thread may log. An operation ends with a result and never throws; what success
/// means (queued, or taken by the server) is up to the implementation.
/// </summary>
public abstract partial class TrackServiceBase
{
    /// <summary>Whether players are known by their publisher-wide id alone.</summary>
    public bool IsThisDraft4Strategy { get; protected set; }

    /// <summary>The id of this run, made on the first request.</summary>
    public abstract long? AppLoadId { get; }

    /// <summary>The id since the last refresh, else that of this run.</summary>
    public abstract long? CurrentAppLoadId { get; }

    public abstract string? CurrentQid { get; }

    public abstract string? CurrentPlayerId { get; }

    /// <summary>Sends what is queued now.</summary>
    public abstract void SendImmediately();

    public abstract Task<AnalyticsFlowResult> GetAnalyticsFlow(string? appId);

    public abstract Task<AnalyticsFlowResult> GetSandboxAndAnalyticsFlow(string? appId);

    public abstract Task<TrackMultiResult> LogMulti(IEnumerable<TrackCallBase>? trackCalls);

    public abstract Task<Result<LogBatchResult, LogBatchError>> LogBatch(IEnumerable<TrackCallBase>? trackCalls);

    public abstract Task<Result<TrackEventError>> LogEvent(TrackEventBase? trackEvent);

    public abstract Task<Result<TrackEventError>> LogEvent(QTrackEvent? trackEvent);

    public abstract Task<Result<TrackEventError>> LogEvent(
        string? eventNamespace, string? eventName, IReadOnlyDictionary<string, object?>? eventData);

    public abstract Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<TrackEventBase>? trackEvents);

    public abstract Task<Result<LogEventsResult, LogEventsError>> LogEvents(IEnumerable<QTrackEvent>? trackEvents);

    public abstract Task<TrackMultiResult> LogMultiCount(IEnumerable<TrackCallBase>? trackCalls);

    /// <summary>Makes legacy calls; none once the service is disposed.</summary>
    public abstract TrackCallFactoryBase? GetTrackCallFactory();

    /// <summary>Makes the id of this run, unless there is one.</summary>
    public abstract long? InitializeAppLoadId();

    public abstract long? InitializeAppLoadId(string? action, bool analyticsTriggered);

    /// <summary>Makes a new id without a new run, as when a player signs in or the game comes back after a long while.</summary>
    public abstract long? RefreshAppLoadId();

    public abstract long? RefreshAppLoadId(string? action, bool analyticsTriggered);
}
