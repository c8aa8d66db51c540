/*
 * Puts a guard between callers and a device information provider. Each property either reads the
 * provider anew through ReadValue, or first looks in _cache and calls ReadAndCache or
 * ReadAndCacheText if nothing is stored. These helpers catch exceptions, check the result, log
 * problems and return a fallback. The call in each property chooses which results are valid and
 * whether a fallback is stored, so two similar properties can differ in how often they ask the
 * provider.
 */
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>
/// Wraps a device information provider. Catches its exceptions, and caches values that are slow to read and do not change.
/// </summary>
/// <remarks>
/// Can be used from any thread. If two threads read a value for the first time simultaneously, both may call the provider, and the later
/// result is cached.
/// </remarks>
public partial class DeviceInfoCacheDecorator : DeviceInfoBase
{
    private readonly string _providerName;
    private readonly DeviceInfoCache _cache = new();

    public DeviceInfoCacheDecorator(DeviceInfoBase wrappedInstance, bool prePopulateCache)
    {
        // The provider and its name must be set before the reads below, which use both.
        BaseInstance = wrappedInstance;
        _providerName = wrappedInstance.GetType().FullName!;
        if (prePopulateCache)
        {
            // Reading a property caches its value.
            _ = PersistentDataPath;
            _ = DeviceUniqueIdentifier;
            // The screen reads keep positive values only. If the provider reports 0 at this point,
            // the next access asks it again.
            _ = ScreenWidth;
            _ = ScreenHeight;
            _ = ScreenDpi;
        }
    }

    /// <summary>
    /// An empty path passes the check, and it is also the fallback, so callers must be ready for
    /// it. The fallback is cached after a failure or a null result.
    /// </summary>
    public override string PersistentDataPath =>
        _cache.PersistentDataPath
        ?? ReadAndCache(
            ref _cache.PersistentDataPath, static device => device.PersistentDataPath, "", CheckNotNull, FallbackCaching.Always);

    public override TriState AreRemoteNotificationsEnabled =>
        ReadValue(static device => device.AreRemoteNotificationsEnabled, TriState.Unknown);

    public override TriState AreNotificationsDisplayed => ReadValue(static device => device.AreNotificationsDisplayed, TriState.Unknown);

    /// <summary>
    /// An empty name is valid and cached. After null or an exception, Unknown is returned but not
    /// stored, so the next read tries again.
    /// </summary>
    public override string CarrierName =>
        _cache.CarrierName ?? ReadAndCache(ref _cache.CarrierName, static device => device.CarrierName, Unknown, CheckNotNull);

    public override string ConnectionType => ReadValue(static device => device.ConnectionType, Unknown, CheckNotEmpty);

    public override TriState IsAdTrackingEnabled => ReadValue(static device => device.IsAdTrackingEnabled, TriState.Unknown);

    /// <summary>
    /// Not cached, so a locale that changes at run time is seen as soon as the provider reports it.
    /// </summary>
    public override string LocaleCode => ReadValue(static device => device.LocaleCode, Unknown, CheckNotEmpty);

    public override string PreferredLanguage => ReadValue(static device => device.PreferredLanguage, Unknown, CheckNotEmpty);

    public override string TimeZone => ReadValue(static device => device.TimeZone, Unknown, CheckNotEmpty);

    public override FormFactor FormFactor => _cache.FormFactor is var cached and not FormFactor.NoValue
        ? cached
        : ReadAndCache(
            ref _cache.FormFactor,
            static device => device.FormFactor,
            FormFactor.Unknown,
            static value => value == FormFactor.NoValue ? NoValueProblem : null);

    /// <summary>
    /// Using object as the type argument boxes the struct, so that the cache field changes in a
    /// single reference write. The cast unboxes it again. No check is needed, because a boxed
    /// struct is not null.
    /// </summary>
    public override ClientId ClientId =>
        (ClientId)(_cache.ClientId ?? ReadAndCache<object>(ref _cache.ClientId, static device => device.ClientId, ClientId.Unknown));

    public override string OperatingSystem =>
        _cache.OperatingSystem ?? ReadAndCache(ref _cache.OperatingSystem, static device => device.OperatingSystem, Unknown, CheckNotNull);

    /// <summary>
    /// Null is a valid result for an unknown version, but it also marks the empty field. A provider
    /// that returns null, such as DeviceInfoDefault, is therefore asked on each read.
    /// </summary>
    public override Version? OperatingSystemVersion =>
        _cache.OperatingSystemVersion
        ?? ReadAndCache(ref _cache.OperatingSystemVersion, static device => device.OperatingSystemVersion, fallback: null);

    public override Platform Platform => _cache.Platform is var cached and not Platform.NoValue
        ? cached
        : ReadAndCache(
            ref _cache.Platform,
            static device => device.Platform,
            Platform.Unknown,
            static value => value == Platform.NoValue ? NoValueProblem : null);

    public override string Manufacturer =>
        _cache.Manufacturer ?? ReadAndCache(ref _cache.Manufacturer, static device => device.Manufacturer, Unknown, CheckNotNull);

    public override string DeviceModel =>
        _cache.DeviceModel ?? ReadAndCache(ref _cache.DeviceModel, static device => device.DeviceModel, Unknown, CheckNotNull);

    /// <summary>
    /// After a failed or empty read, the identifier stays Unknown for this instance, so that it
    /// does not change between later reads.
    /// </summary>
    public override string DeviceUniqueIdentifier =>
        _cache.DeviceUniqueIdentifier
        ?? ReadAndCacheText(ref _cache.DeviceUniqueIdentifier, static device => device.DeviceUniqueIdentifier);

    public override string UserAgent => _cache.UserAgent ?? ReadAndCacheText(ref _cache.UserAgent, static device => device.UserAgent);

    /// <summary>
    /// ReadValue recognises this property by its caller name and keeps the value out of the log.
    /// Reading the name through a differently named member would log it.
    /// </summary>
    public override string DeviceName => ReadValue(static device => device.DeviceName, Unknown, CheckNotNull);

    public override string AndroidId =>
        _cache.AndroidId ?? ReadAndCache(ref _cache.AndroidId, static device => device.AndroidId, Unknown, CheckNotNull);

    /// <summary>
    /// The advertising and app set IDs are not cached, so this class does not hold on to an ID that
    /// was reset while the program runs.
    /// </summary>
    public override string AmazonAdvertisingId => ReadValue(static device => device.AmazonAdvertisingId, Unknown, CheckNotNull);

    public override string GoogleAdvertisingId => ReadValue(static device => device.GoogleAdvertisingId, Unknown, CheckNotNull);

    public override string GoogleAppSetId => ReadValue(static device => device.GoogleAppSetId, Unknown, CheckNotNull);

    protected DeviceInfoBase BaseInstance { get; }

    private static string Unknown => DeviceInfoConstants.UnknownValue;
}
