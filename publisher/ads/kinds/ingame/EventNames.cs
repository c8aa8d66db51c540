/*
 * Defines the event names and detail keys of in-game ads in one place, so that code that writes
 * them and code that reads them use the same text. The values are compiled into the assemblies
 * that use them, so after a change those assemblies must be rebuilt, or they keep the old text.
 */
namespace Quenza.Ads.Engine.QuenzaInGame;

/// <summary>The names of in-game ad events. In-game ads are drawn in the game's scene.</summary>
public static class EventNames
{
    public const string ATTEMPT_AD = "attemptAd";
    public const string CLICK = "click";
    public const string DISPLAYED_AD = "displayedAd";
    public const string FAILED_AD = "failedAd";
    /// <summary>
    /// Begins with the whole text of FAILED_AD, so names must be compared in full: a prefix test
    /// for "failedAd" would match this event as well. The same holds for LOADED_AD and IMPRESSION.
    /// </summary>
    public const string FAILED_AD_DETAILS = "failedAdDetails";
    public const string FAILED_LOAD_LINE_ITEM = "failedLoadLineItem";
    public const string IMPRESSION = "impression";
    /// <summary>
    /// The impression variants use underscores, unlike "loadedAdDetails", so a value cannot be
    /// derived from the pattern of its neighbours.
    /// </summary>
    public const string IMPRESSION_DETAILS = "impression_details";
    public const string IMPRESSION_ILRD = "impression_ilrd";
    public const string IMPRESSION_SURFACED = "impression_surfaced";
    public const string LOAD_LINE_ITEM = "loadLineItem";
    public const string LOADED_AD = "loadedAd";
    public const string LOADED_AD_DETAILS = "loadedAdDetails";
    public const string UNFULFILLED = "unfulfilled";
    public const string QIG_INITIALIZED = "qigInitialized";
    public const string QIG_INIT_FAILED = "qigInitFailed";
}

/// <summary>The keys used in the details of in-game ad events.</summary>
public static class EventKeys
{
    public const string AD_SLOT_NAME = "adSlotName";
    public const string CAUSE = "cause";
    /// <summary>
    /// The dot is part of the key's text, as in the other version keys below.
    /// </summary>
    public const string CLIENT_VERSION = "client.version";
    public const string IS_PRECACHE = "isPrecache";
    public const string DURATION = "duration";
    public const string REVENUE = "revenue";
    public const string SURFACE_NAME = "surfaceName";
    public const string ATTEMPT_MS = "attemptMs";
    public const string NETWORK_REQUEST_ID = "networkRequestId";
    public const string NETWORK_TYPE = "networkType";
    public const string NETWORK_LINE_ITEM_ID = "networkLineItemId";
    public const string NETWORK_LINE_ITEM_NAME = "networkLineItemName";
    public const string PRECACHE_MS = "precacheMs";
    public const string LOAD_MS = "loadMs";
    public const string LOAD_STATE = "loadState";
    public const string ROTATION_COUNT = "rotationCount";
    public const string CACHED_MS = "cachedMs";
    public const string TIME_SINCE_LAST_IMPRESSION_MS = "timeSinceLastImpressionMs";
    /// <summary>
    /// One key whose text contains a colon, like the next two. Code that splits text at colons
    /// would break it into "precision" and "country".
    /// </summary>
    public const string PRECISION_COUNTRY = "precision:country";
    public const string ADGROUP_ID_AD_GROUP_NAME = "adGroupId:adGroupName";
    public const string NETWORK_NAME_AD_UNIT_FORMAT = "networkName:networkUnitFormat";
    public const string LAST_PROVIDER_ERROR = "lastProviderError";
    /// <summary>
    /// A separate key from CAUSE, so a value stored under one is not found under the other.
    /// </summary>
    public const string UNFULFILLED_CAUSE = "unfulfilledCause";
    public const string START_MS = "startMs";
    public const string LOAD_CREATIVE_MS = "loadCreativeMs";
    public const string PROVIDER_SDK_VERSION = "providerSdk.version";
    public const string DEVICE_OS_VERSION = "device.osVersion";
    public const string APP_VERSION = "app.version";
    public const string MESSAGE = "message";
    public const string DISPLAY_STATE = "displayState";
    public const string SHOW_CREATIVE_MS = "showCreativeMs";
    public const string LINE_ITEMS_ATTEMPTED = "lineItemsAttempted";
    public const string RESTART_STATE = "restartState";
    public const string BANNER_SIZE = "bannerSize";
    public const string NETWORK_CREATIVE_ID = "networkCreativeId";
    public const string IDFA = "idfa";
    public const string URL = "url";
    public const string IS_POSTBID = "isPostbid";
}
