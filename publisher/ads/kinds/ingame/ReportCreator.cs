/*
 * Builds the name and details of each in-game ad event, without sending anything. A caller passes
 * the resulting Report to NativeQuenzaInGameAd.ReportEvent, which serializes the details and hands
 * them to the plug-in. The two initialization events add version data from GetVersions, while the
 * others list their key-value pairs for Create. The order of the pairs in each method is the order
 * of sending, which can differ from the order of the parameters.
 */
using Nexo;

namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>An event about an in-game ad.</summary>
/// <param name="EventDetails">The event details, in the order in which they are sent.</param>
public sealed record Report(string EventName, IReadOnlyDictionary<string, object?> EventDetails);

/// <summary>Creates the events that the optional module for in-game ads reports.</summary>
public class ReportCreator
{
    /// <summary>
    /// Puts the duration first and appends the four version entries, giving five in total. The
    /// Dictionary constructor throws if a key occurs twice, so GetVersions must not contain
    /// DURATION.
    /// </summary>
    public Report ReportQigInitialized(long duration) => new(
        EventNames.QIG_INITIALIZED, new Dictionary<string, object?>([new(EventKeys.DURATION, duration), .. GetVersions()]));

    /// <summary>
    /// Carries only the version entries. It has no parameter for a cause, so the reason for the
    /// failure is not part of the event.
    /// </summary>
    public Report ReportQigInitFailed() => new(EventNames.QIG_INIT_FAILED, new Dictionary<string, object?>(GetVersions()));

    /// <summary>
    /// The display state is sent as the name of the enum member, not its number:
    /// DisplayStates.Waiting becomes "Waiting", not 1. Renaming a member therefore changes the
    /// reported data.
    /// </summary>
    public Report ReportLoadedAd(
        long loadMs,
        bool isPrecache,
        DisplayStates displayState,
        long loadCreativeMs,
        int lineItemsAttempted,
        string? restartState) => Create(
            EventNames.LOADED_AD,
            (EventKeys.LOAD_MS, loadMs),
            (EventKeys.IS_PRECACHE, isPrecache),
            (EventKeys.DISPLAY_STATE, $"{displayState}"),
            (EventKeys.LOAD_CREATIVE_MS, loadCreativeMs),
            (EventKeys.LINE_ITEMS_ATTEMPTED, lineItemsAttempted),
            (EventKeys.RESTART_STATE, restartState));

    /// <summary>
    /// The line item ID is sent before the network type, although the parameters have them the
    /// other way round. Several parameters are strings, so swapped arguments compile without an
    /// error; named arguments help to avoid this.
    /// </summary>
    public Report ReportLoadedAdDetails(
        double revenue,
        string? networkRequestId,
        string? networkType,
        string? networkLineItemId,
        int bannerSize,
        string? networkCreativeId) => Create(
            EventNames.LOADED_AD_DETAILS,
            (EventKeys.REVENUE, revenue),
            (EventKeys.NETWORK_REQUEST_ID, networkRequestId),
            (EventKeys.NETWORK_LINE_ITEM_ID, networkLineItemId),
            (EventKeys.NETWORK_TYPE, networkType),
            (EventKeys.BANNER_SIZE, bannerSize),
            (EventKeys.NETWORK_CREATIVE_ID, networkCreativeId));

    /// <summary>
    /// Unlike the other events, this one includes the slot name, and it pairs it with the surface
    /// name. Either can be null, and the key is then still sent with a null value.
    /// </summary>
    public Report ReportFailedAd(
        string? slotName,
        string? surfaceName,
        string? cause,
        long attemptMs,
        string? message,
        long showCreativeMs,
        int rotationCount) => Create(
            EventNames.FAILED_AD,
            (EventKeys.AD_SLOT_NAME, slotName),
            (EventKeys.SURFACE_NAME, surfaceName),
            (EventKeys.CAUSE, cause),
            (EventKeys.ATTEMPT_MS, attemptMs),
            (EventKeys.MESSAGE, message),
            (EventKeys.SHOW_CREATIVE_MS, showCreativeMs),
            (EventKeys.ROTATION_COUNT, rotationCount));

    /// <summary>
    /// Complements ReportFailedAd with data about the network and the creative. It does not repeat
    /// the slot, surface or cause, so those have to be read from the other event.
    /// </summary>
    public Report ReportFailedAdDetails(
        double revenue,
        long cachedMs,
        string? networkRequestId,
        string? networkType,
        string? networkLineItemId,
        string? networkLineItemName,
        string? networkCreativeId) => Create(
            EventNames.FAILED_AD_DETAILS,
            (EventKeys.REVENUE, revenue),
            (EventKeys.CACHED_MS, cachedMs),
            (EventKeys.NETWORK_REQUEST_ID, networkRequestId),
            (EventKeys.NETWORK_TYPE, networkType),
            (EventKeys.NETWORK_LINE_ITEM_ID, networkLineItemId),
            (EventKeys.NETWORK_LINE_ITEM_NAME, networkLineItemName),
            (EventKeys.NETWORK_CREATIVE_ID, networkCreativeId));

    public Report ReportLoadLineItem(long startMs) => Create(
        EventNames.LOAD_LINE_ITEM,
        (EventKeys.START_MS, startMs));

    /// <summary>
    /// Describes the failure of a single line item, whereas ReportFailedAd describes the failure of
    /// the ad and also has the attempt time and rotation count.
    /// </summary>
    public Report ReportFailedLoadLineItem(long loadCreativeMs, string? cause, string? message) => Create(
        EventNames.FAILED_LOAD_LINE_ITEM,
        (EventKeys.LOAD_CREATIVE_MS, loadCreativeMs),
        (EventKeys.CAUSE, cause),
        (EventKeys.MESSAGE, message));

    public Report ReportClick(string? idfa, string? url) => Create(
        EventNames.CLICK,
        (EventKeys.IDFA, idfa),
        (EventKeys.URL, url));

    /// <summary>
    /// The load state is a string here, so the caller must convert a LoadState value itself, unlike
    /// the display state in ReportLoadedAd, which is converted by the method.
    /// </summary>
    public Report ReportAttemptAd(
        long precacheMs,
        string? loadState,
        string? networkType,
        string? networkLineItemId,
        string? networkLineItemName,
        int rotationCount) => Create(
            EventNames.ATTEMPT_AD,
            (EventKeys.PRECACHE_MS, precacheMs),
            (EventKeys.LOAD_STATE, loadState),
            (EventKeys.NETWORK_TYPE, networkType),
            (EventKeys.NETWORK_LINE_ITEM_ID, networkLineItemId),
            (EventKeys.NETWORK_LINE_ITEM_NAME, networkLineItemName),
            (EventKeys.ROTATION_COUNT, rotationCount));

    /// <summary>
    /// The rotation count stands between the two times here but comes last in ReportFailedAd. An
    /// int converts to long implicitly, so mixing up int arguments would go unnoticed.
    /// </summary>
    public Report ReportDisplayedAd(long attemptMs, int rotationCount, long showCreativeMs) => Create(
        EventNames.DISPLAYED_AD,
        (EventKeys.ATTEMPT_MS, attemptMs),
        (EventKeys.ROTATION_COUNT, rotationCount),
        (EventKeys.SHOW_CREATIVE_MS, showCreativeMs));

    public Report ReportImpression(string? networkType, long cachedMs, string? networkCreativeId) => Create(
        EventNames.IMPRESSION,
        (EventKeys.NETWORK_TYPE, networkType),
        (EventKeys.CACHED_MS, cachedMs),
        (EventKeys.NETWORK_CREATIVE_ID, networkCreativeId));

    /// <summary>
    /// Differs from ReportImpression in that it sends the surface name in place of the cached time.
    /// </summary>
    public Report ReportImpressionSurfaced(string? networkType, string? networkCreativeId, string? surfaceName) => Create(
        EventNames.IMPRESSION_SURFACED,
        (EventKeys.NETWORK_TYPE, networkType),
        (EventKeys.NETWORK_CREATIVE_ID, networkCreativeId),
        (EventKeys.SURFACE_NAME, surfaceName));

    public Report ReportImpressionDetails(
        long timeSinceLastImpressionMs,
        string? networkRequestId,
        string? networkLineItemId,
        string? networkLineItemName,
        string? networkCreativeId) => Create(
            EventNames.IMPRESSION_DETAILS,
            (EventKeys.TIME_SINCE_LAST_IMPRESSION_MS, timeSinceLastImpressionMs),
            (EventKeys.NETWORK_REQUEST_ID, networkRequestId),
            (EventKeys.NETWORK_LINE_ITEM_ID, networkLineItemId),
            (EventKeys.NETWORK_LINE_ITEM_NAME, networkLineItemName),
            (EventKeys.NETWORK_CREATIVE_ID, networkCreativeId));

    /// <summary>
    /// Three entries each join two values with a colon, so seven parameters yield five entries. For
    /// example, precision "exact" and country "US" become "exact:US". A null part turns into empty
    /// text, so a null country gives "exact:" and two nulls give ":". The values are not escaped,
    /// so a colon inside a name cannot be told from the separator.
    /// </summary>
    public Report ReportImpressionIlrd(
        double revenue,
        string? precision,
        string? country,
        string? adGroupId,
        string? adGroupName,
        string? networkName,
        string? adUnitFormat) => Create(
            EventNames.IMPRESSION_ILRD,
            (EventKeys.REVENUE, revenue),
            (EventKeys.PRECISION_COUNTRY, $"{precision}:{country}"),
            (EventKeys.ADGROUP_ID_AD_GROUP_NAME, $"{adGroupId}:{adGroupName}"),
            (EventKeys.NETWORK_NAME_AD_UNIT_FORMAT, $"{networkName}:{adUnitFormat}"),
            (EventKeys.IS_POSTBID, 0));

    /// <summary>
    /// Both texts are optional. A null is kept as the value of its key, so the event has two
    /// entries in either case.
    /// </summary>
    public Report ReportUnfulfilled(string? lastProviderError, string? unfulfilledCause) => Create(
        EventNames.UNFULFILLED,
        (EventKeys.LAST_PROVIDER_ERROR, lastProviderError),
        (EventKeys.UNFULFILLED_CAUSE, unfulfilledCause));

    /// <summary>
    /// Adds the pairs in the order given and keeps null values, so that an event has the same keys
    /// each time. For example, ReportLoadLineItem(250) gives one entry, START_MS with the value
    /// 250.
    /// </summary>
    private static Report Create(string name, params ReadOnlySpan<(string Key, object? Value)> details)
    {
        var eventDetails = new Dictionary<string, object?>();
        foreach (var (key, value) in details)
        {
            // Add throws on a repeated key, where the indexer would silently overwrite the earlier
            // value.
            eventDetails.Add(key, value);
        }

        return new Report(name, eventDetails);
    }

    /// <summary>
    /// Reads the values anew for each event. The provider version goes through the
    /// QuenzaInGameManager property, so it is "N/A" while that manager is unavailable, and null if
    /// there is no QADEManager at all.
    /// </summary>
    private static KeyValuePair<string, object?>[] GetVersions() =>
    [
        new(EventKeys.CLIENT_VERSION, QADEConstants.SdkVersion),
        new(EventKeys.PROVIDER_SDK_VERSION, QADEManager.Instance?.GetQigProviderVersion()),
        new(EventKeys.DEVICE_OS_VERSION, Device.OperatingSystemDescription),
        new(EventKeys.APP_VERSION, ClientParameters.Instance.AppVersion),
    ];
}
