using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Logs what happens in the game for the publisher's analytics. Can be called from any thread.</summary>
/// <remarks>
/// The methods never throw, but return a result. Depending on the implementation, success means that the data has been queued or that the
/// server has accepted it.
/// </remarks>
public abstract partial class TrackServiceBase
{
    /// <summary>Whether requests identify players only by their publisher-wide ID.</summary>
    public bool IsThisDraft4Strategy { get; protected set; }

    /// <summary>The app load ID, which identifies this run of the game. Created when the property is first read.</summary>
    public abstract long? AppLoadId { get; }

    /// <summary>The latest app load ID, which differs from <see cref="AppLoadId"/> after a refresh.</summary>
    public abstract long? CurrentAppLoadId { get; }

    public abstract string? CurrentQid { get; }

    public abstract string? CurrentPlayerId { get; }

    /// <summary>Sends queued data without waiting for the usual interval.</summary>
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

    /// <summary>Returns the factory for track calls, or null if the service has been disposed.</summary>
    public abstract TrackCallFactoryBase? GetTrackCallFactory();

    /// <summary>Returns the app load ID, which identifies this run of the game. Creates the ID if necessary.</summary>
    public abstract long? InitializeAppLoadId();

    public abstract long? InitializeAppLoadId(string? action, bool analyticsTriggered);

    /// <summary>
    /// Creates a new app load ID while the game is running, for example after a player has signed in, or when the game is resumed after a
    /// long time.
    /// </summary>
    public abstract long? RefreshAppLoadId();

    public abstract long? RefreshAppLoadId(string? action, bool analyticsTriggered);
}
