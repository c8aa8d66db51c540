using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>
/// Wraps a provider of device information: catches its exceptions, and caches values that are slow to read and do not change.
/// </summary>
/// <remarks>
/// Can be used from any thread. If two threads read a value for the first time simultaneously, both may call the provider, and the later
/// result is cached.
/// </remarks>
public partial class DeviceInfoCacheDecorator : DeviceInfoBase
{
    private readonly string _name;
    private readonly DeviceInfoCache _cache = new();

    public DeviceInfoCacheDecorator(DeviceInfoBase wrappedInstance, bool prePopulateCache)
    {
        BaseInstance = wrappedInstance;
        _name = wrappedInstance.GetType().FullName!;
        if (prePopulateCache)
        {
            _ = PersistentDataPath;
            _ = DeviceUniqueIdentifier;
            _ = ScreenWidth;
            _ = ScreenHeight;
            _ = ScreenDpi;
        }
    }

    public override string PersistentDataPath =>
        _cache.PersistentDataPath
        ?? Keep(ref _cache.PersistentDataPath, static device => device.PersistentDataPath, "", Absent, Final.Always);

    public override TriState AreRemoteNotificationsEnabled => Ask(static device => device.AreRemoteNotificationsEnabled, TriState.Unknown);

    public override TriState AreNotificationsDisplayed => Ask(static device => device.AreNotificationsDisplayed, TriState.Unknown);

    public override string CarrierName =>
        _cache.CarrierName ?? Keep(ref _cache.CarrierName, static device => device.CarrierName, Unknown, Absent);

    public override string ConnectionType => Ask(static device => device.ConnectionType, Unknown, AbsentOrEmpty);

    public override TriState IsAdTrackingEnabled => Ask(static device => device.IsAdTrackingEnabled, TriState.Unknown);

    public override string LocaleCode => Ask(static device => device.LocaleCode, Unknown, AbsentOrEmpty);

    public override string PreferredLanguage => Ask(static device => device.PreferredLanguage, Unknown, AbsentOrEmpty);

    public override string TimeZone => Ask(static device => device.TimeZone, Unknown, AbsentOrEmpty);

    public override FormFactor FormFactor => _cache.FormFactor is var known and not FormFactor.NoValue
        ? known
        : Keep(
            ref _cache.FormFactor,
            static device => device.FormFactor,
            FormFactor.Unknown,
            static value => value == FormFactor.NoValue ? NoValue : null);

    public override ClientId ClientId =>
        (ClientId)(_cache.ClientId ?? Keep<object>(ref _cache.ClientId, static device => device.ClientId, ClientId.Unknown));

    public override string OperatingSystem =>
        _cache.OperatingSystem ?? Keep(ref _cache.OperatingSystem, static device => device.OperatingSystem, Unknown, Absent);

    public override Version? OperatingSystemVersion =>
        _cache.OperatingSystemVersion ?? Keep(ref _cache.OperatingSystemVersion, static device => device.OperatingSystemVersion, null);

    public override Platform Platform => _cache.Platform is var known and not Platform.NoValue
        ? known
        : Keep(
            ref _cache.Platform,
            static device => device.Platform,
            Platform.Unknown,
            static value => value == Platform.NoValue ? NoValue : null);

    public override string Manufacturer =>
        _cache.Manufacturer ?? Keep(ref _cache.Manufacturer, static device => device.Manufacturer, Unknown, Absent);

    public override string DeviceModel =>
        _cache.DeviceModel ?? Keep(ref _cache.DeviceModel, static device => device.DeviceModel, Unknown, Absent);

    public override string DeviceUniqueIdentifier =>
        _cache.DeviceUniqueIdentifier ?? KeepText(ref _cache.DeviceUniqueIdentifier, static device => device.DeviceUniqueIdentifier);

    public override string UserAgent => _cache.UserAgent ?? KeepText(ref _cache.UserAgent, static device => device.UserAgent);

    public override string DeviceName => Ask(static device => device.DeviceName, Unknown, Absent);

    public override string AndroidId => _cache.AndroidId ?? Keep(ref _cache.AndroidId, static device => device.AndroidId, Unknown, Absent);

    public override string AmazonAdvertisingId => Ask(static device => device.AmazonAdvertisingId, Unknown, Absent);

    public override string GoogleAdvertisingId => Ask(static device => device.GoogleAdvertisingId, Unknown, Absent);

    public override string GoogleAppSetId => Ask(static device => device.GoogleAppSetId, Unknown, Absent);

    protected DeviceInfoBase BaseInstance { get; }

    private static string Unknown => DeviceInfoConstants.UnknownValue;
}
