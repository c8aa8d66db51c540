using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Sends each call immediately in its own request, and returns the server's response as the result. Nothing is stored or retried.
/// </summary>
public partial class TrackServiceJson : TrackServiceBase
{
    private const string PreconditionFailedMessage = "Precondition failed";
    private const string SessionMissingMessage = "serviceClient.Session must be set";
    private const string ExceptionMessage = "Exception has been thrown in TrackServiceJson.";

    private readonly ServiceClientBase _serviceClient = null!;
    private readonly TrackAppLoadIdProviderBase _appLoadIdProvider = null!;
    private readonly TrackHooks _trackHooks = null!;
    private readonly DeviceInfoBase _deviceInfo = null!;
    private readonly StandardPropsStrategyBase _standardPropsStrategy = null!;
    private readonly BatchedTrackSettings? _batchedTrackSettings;
    private readonly JsonTrackCallFactory _trackCallFactory = new();

    /// <param name="standardPropsStrategy">
    /// Specifies how requests identify the player. If null, they contain the player's ID in this application.
    /// </param>
    /// <param name="appTransparencyProvider">Not used, because no advertising information needs to be sent immediately.</param>
    /// <param name="batchedTrackSettings">Specifies whether to ask the server to trace events.</param>
    public TrackServiceJson(
        ServiceClientBase? serviceClient,
        TrackAppLoadIdProviderBase? appLoadIdProvider,
        TrackHooks? trackHooks,
        DeviceInfoBase? deviceInfo,
        StandardPropsStrategyBase? standardPropsStrategy,
        TrackAppTransparencyProviderBase? appTransparencyProvider,
        BatchedTrackSettings? batchedTrackSettings)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(serviceClient, nameof(serviceClient));
        checks.NotNull(appLoadIdProvider, nameof(appLoadIdProvider));
        checks.NotNull(trackHooks, nameof(trackHooks));
        checks.NotNull(deviceInfo, nameof(deviceInfo));
        if (!checks.IsSuccessful)
        {
            return;
        }

        Logger.Trace("Revivedodavu ZirurEvozavuDoru with {0}", serviceClient);
        _serviceClient = serviceClient!;
        _appLoadIdProvider = appLoadIdProvider!;
        _trackHooks = trackHooks!;
        _deviceInfo = deviceInfo!;
        _standardPropsStrategy = standardPropsStrategy ?? new Draft5StandardPropsStrategy(serviceClient!, deviceInfo!);
        _batchedTrackSettings = batchedTrackSettings;
        IsThisDraft4Strategy = _standardPropsStrategy.GetType() == typeof(Draft4StandardPropsStrategy);
    }

    public override long? AppLoadId => _appLoadIdProvider.ColdAppLoadId(this);

    public override long? CurrentAppLoadId => _appLoadIdProvider.CurrentAppLoadId(this);

    public override string? CurrentQid => _serviceClient.Session?.Qid.ToString();

    public override string? CurrentPlayerId => _serviceClient.Session?.PlayerId.ToString();

    private static LoggerBase Logger => Log<TrackServiceJson>.Instance;

    private bool IsServiceClientDisposed => _serviceClient is ServiceClientCommon { IsDisposed: true };

    /// <summary>Does nothing, because no data is queued.</summary>
    public override void SendImmediately()
    {
    }

    public override TrackCallFactoryBase GetTrackCallFactory() => _trackCallFactory;

    public override long? InitializeAppLoadId() => InitializeAppLoadId("DeprecatedAPI", analyticsTriggered: false);

    public override long? InitializeAppLoadId(string? action, bool analyticsTriggered) =>
        _appLoadIdProvider.InitializeAppLoadId(this, action, analyticsTriggered);

    public override long? RefreshAppLoadId() => RefreshAppLoadId("DeprecatedAPI", analyticsTriggered: false);

    public override long? RefreshAppLoadId(string? action, bool analyticsTriggered) =>
        _appLoadIdProvider.RefreshAppLoadId(this, action, analyticsTriggered);

    private static T RunSafely<T>(Func<T> action, Func<Exception, T> createError)
    {
        try
        {
            return action();
        }
        catch (Exception e)
        {
            Logger.Error(e, ExceptionMessage);
            return createError(e);
        }
    }

    /// <summary>
    /// Adds the player's identity and the app load ID to an unfinished JSON request, and completes it. Returns false if the player is
    /// unknown.
    /// </summary>
    private bool TryCompleteRequestJson(JsonFragment request)
    {
        var senderProperties = CreateSenderProperties();
        if (senderProperties == null)
        {
            return false;
        }

        request.Write(senderProperties);
        request.ObjectEnd();
        return true;
    }

    private void CompleteRequestJsonWithAppLoadId(JsonFragment request)
    {
        PutAppLoadId(request);
        request.ObjectEnd();
    }

    /// <summary>Returns the player's identity and the app load ID as members of a request, or null if the player is unknown.</summary>
    private JsonFragment? CreateSenderProperties()
    {
        var senderProperties = new JsonFragment();
        if (!_standardPropsStrategy.Write(senderProperties))
        {
            return null;
        }

        PutAppLoadId(senderProperties);
        return senderProperties;
    }

    private void PutAppLoadId(JsonFragment json) =>
        json.PutIfSet(TrackServiceConstants.AppLoadId, _appLoadIdProvider.CurrentAppLoadId(this), asText: true);

    private void ReportCall(TrackCallBase call)
    {
        // BatchedTrackService has already reported its calls when they were logged.
        if (!call.Tag.HasFlag(TrackCallTag.ProcessedThroughBatchedTrackService))
        {
            _trackHooks.RaiseTrackCallsGenerated(call.TrackType!, count: 1);
        }
    }

    private static void WriteCall(JsonFragment record, TrackCallBase call)
    {
        record.Write(((JsonTrackCall)call).Json!);
        record.Put(TrackServiceConstants.QtrackEvent, call.TrackType);
    }

    /// <summary>Writes the current time if the track call contains statistics about the tracking service itself.</summary>
    private static void WriteSendingTime(JsonFragment record, TrackCallBase? call)
    {
        if (call?.Tag.HasFlag(TrackCallTag.HeartbeatStat) == true)
        {
            record.Put(TrackServiceConstants.Phylum, TimeUtil.CurrentTimeStampInMilliseconds());
        }
    }
}
