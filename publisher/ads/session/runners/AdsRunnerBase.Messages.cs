/*
 * Turns the plug-in's text messages into events and callbacks. RaiseEventForNativeMessage selects
 * the handling by message type: simple messages go straight to a static event or to the callbacks
 * that RetrieveAuthSession stored, while impressions and start reports are parsed first. A report
 * about the mediator's SDK is kept in the static _initializationResult and handed to the subclass,
 * and its event follows only when CompleteConsentManagement runs. The events are static, so
 * subscribers outlive a single runner until the static state is reset.
 */
using Nexo;
using Quenza.Ads.Publishing;

namespace Quenza.Ads;

/// <content>Handles the plug-in's messages about the session.</content>
public abstract partial class AdsRunnerBase
{
    internal const string BannerRevenueKey = "bannerRevenueData";
    internal const string FullScreenRevenueKey = "fullScreenRevenueData";
    /// <summary>
    /// Treated like a missing slot type: no revenue is stored for it.
    /// </summary>
    private const string UnknownSlotType = "0";
    private const string BannerSlotType = "1";

    public static event Action<SDK, string?>? SessionStartSuccess;

    public static event Action<SDK, string?>? SessionStartFailure;

    public static event Action<string>? InvalidToken;

    /// <summary>
    /// Raised when the plug-in has started or failed to start. The arguments are the mediator, a message for logs, and whether it has
    /// started.
    /// </summary>
    public static event Action<SDK, string?, bool>? MediatorSdkInitializationFinished;

    public static event Action<TrackContext>? MakeTrackCall;

    public static event Action<string>? RequestIDFATrackingAuthorizationCompletion;

    /// <summary>Raised when an ad impression is reported. The arguments are the impression as JSON and the name of its source.</summary>
    public static event Action<string, string>? DidTrackImpression;

    public static event Action<AdImpressionData>? DidTrackImpressionData;

    /// <summary>
    /// The argument is null if the player changes while no network mappings are configured.
    /// </summary>
    public static event Action<ConsentManagementStatus?>? ConsentChanged;

    public enum NativeMessageType
    {
        SessionStartSuccess = 0,
        SessionStartFailure = 1,
        MediatorSdkInitializationFinished = 2,
        RequestIDFATrackingAuthorizationCompletion = 3,
        DidTrackImpression = 4,
        DidTrackImpressionData = 5,
        AuthSessionFetchSuccess = 6,
        AuthSessionFetchFailure = 7,
        AuthSessionRefreshed = 8,
        MakeTrackCall = 9,
        InvalidToken = 10,
        AuthenticatedTrafficSolutionProcessingComplete = 11,
    }

    public void RaiseEventForNativeMessage(string message, NativeMessageType type)
    {
        // A message that fails the pattern of its case, or whose type has no case, is dropped
        // without a log entry.
        switch (type)
        {
            // Unreadable JSON arrives as a null report and is still handled, so a broken report
            // about the mediator's SDK continues the start as a failure instead of stalling it.
            case NativeMessageType.SessionStartSuccess
                or NativeMessageType.SessionStartFailure
                or NativeMessageType.MediatorSdkInitializationFinished:
                HandleInitializationResult(SessionOrSdkInitializationParameters.CreateFromJson(message), type);
                break;
            case NativeMessageType.RequestIDFATrackingAuthorizationCompletion:
                RequestIDFATrackingAuthorizationCompletion?.Invoke(message);
                break;
            // The limit of 2 splits at the first colon only, because the JSON contains colons
            // itself: 'max:{"a":1}' gives the source 'max' and the impression '{"a":1}'.
            case NativeMessageType.DidTrackImpression when message.Split(':', 2) is [var source, var impression]:
                DidTrackImpression?.Invoke(impression, source);
                break;
            case NativeMessageType.DidTrackImpressionData:
                RaiseImpressionData(message);
                break;
            case NativeMessageType.AuthSessionFetchSuccess:
                // The callbacks belong to this runner and stay set after the call. They are null
                // until RetrieveAuthSession has been called.
                OnAuthSessionFetchSuccess?.Invoke(message);
                break;
            case NativeMessageType.AuthSessionFetchFailure:
                OnAuthSessionFetchFailed?.Invoke(message);
                break;
            case NativeMessageType.AuthSessionRefreshed:
                // Stored before the refresh, so that code reading NativeAuthToken during it gets
                // the new token.
                NativeAuthToken = message;
                EventLogger.Instance.RefreshSession();
                break;
            // Needs at least seven colons. Empty fields count and arrive as empty strings, and
            // further colons stay in the last field: 'a:b:c:d:e:f:g:h:i' gives the milestone
            // 'h:i'.
            case NativeMessageType.MakeTrackCall
                when message.Split(':', 8) is [var counter, var kingdom, var phylum, var clazz, var family, var genus, var value, var milestone]:
                MakeTrackCall?.Invoke(new(counter, kingdom, phylum, clazz, family, genus, value, milestone));
                break;
            case NativeMessageType.InvalidToken:
                InvalidToken?.Invoke(message);
                break;
        }
    }

    /// <summary>Stores the revenue of the last banner or full-screen ad for the test console.</summary>
    public void PersistRevenueDetailsInPlayerPref(AdImpressionData? impression)
    {
        const string LogPrefix = "AdsRunnerBase PersistRevenueDetailsInPlayerPref:";
        if (impression == null)
        {
            AdLogger.Info($"{LogPrefix} impression data is null");
            return;
        }

        var details = impression.GetAdImpressionDetails();
        if (details?.impressionId == null || details.slotType is null or UnknownSlotType)
        {
            AdLogger.Info(
                $"{LogPrefix} impressionsDetails or, impressionDetails.impressionId or, impressionDetails.slotType is null or of type \"0\"");
            return;
        }

        var revenue = impression.GetAdRevenueDetails();
        if (revenue == null)
        {
            AdLogger.Info($"{LogPrefix} revenueDetails is null");
            return;
        }

        // The slot type can be a number or a name, so '1', 'banner' and 'BANNER' all count as
        // banners. Any other value that passed the check above, such as '2', counts as
        // full-screen.
        var isBanner = details.slotType == BannerSlotType || details.slotType.Equals("banner", StringComparison.OrdinalIgnoreCase);
        var revenueByImpression = new Dictionary<string, string> { [details.impressionId] = $"{revenue}" };
        // The map has a single entry and replaces the previous text under its key, so one
        // impression is kept for each of the two kinds.
        Preferences.SetText(isBanner ? BannerRevenueKey : FullScreenRevenueKey, RecordJson.Write(revenueByImpression));
        Preferences.SaveSoon();
    }

    private void RaiseImpressionData(string message)
    {
        if (DidTrackImpressionData == null)
        {
            // Without subscribers, the revenue is not stored either.
            return;
        }

        var impression = ParseImpression(message);
        if (impression != null)
        {
            // Storing comes first, so listeners can already read the revenue of this impression,
            // and an exception in one of them cannot prevent the storing.
            PersistRevenueDetailsInPlayerPref(impression);
            DidTrackImpressionData.Invoke(impression);
        }
    }

    /// <summary>
    /// Returns null for malformed JSON or a value of the wrong type, which drops only this
    /// impression. Other exceptions reach the caller.
    /// </summary>
    private static AdImpressionData? ParseImpression(string message)
    {
        try
        {
            return new AdImpressionData(message);
        }
        catch (Exception e) when (e is JsonFormatException or InvalidCastException)
        {
            AdLogger.Warning($"An impression cannot be read: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Handles the plug-in's report on whether a session or the mediator's SDK has started. Listeners are notified of a report about the
    /// SDK when consent management has finished.
    /// </summary>
    /// <param name="report">The plug-in's report. Null is treated as a failure of an unknown SDK.</param>
    private void HandleInitializationResult(SessionOrSdkInitializationParameters? report, NativeMessageType type)
    {
        var sdk = EnumUtil.ToEnum(report?.sdk, SDK.unknown);
        // The two session results are passed on at once and leave _initializationResult untouched.
        // Only the report about the mediator's SDK makes HasInitializationResult true.
        if (type == NativeMessageType.SessionStartSuccess)
        {
            SessionStartSuccess?.Invoke(sdk, report?.message);
        }
        else if (type == NativeMessageType.SessionStartFailure)
        {
            SessionStartFailure?.Invoke(sdk, report?.message);
        }
        else
        {
            // Replacing the whole struct also resets hasInvokedCallback to false, so the next
            // CompleteConsentManagement treats the session as starting and notifies the listeners.
            // This must happen before the subclass is called below, because the consent steps it
            // begins read this state. With a null report, initialized becomes false rather than
            // null, which would count as success there.
            _initializationResult = new MediatorSdkInitializedContext
            {
                sdk = sdk,
                log = report?.message,
                initialized = report?.isInitSuccessful == true,
                hasReceivedCallback = true,
            };
            OnMediatorSdkInitializationFinished();
        }
    }
}
