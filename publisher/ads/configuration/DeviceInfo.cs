using Nexo;
using Outside;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Describes the device for the ad servers. The information is read once per process.</summary>
public class DeviceInfo
{
    private const string NotSet = "NOT_SET";

    private static DeviceInfo? _instance;

    private readonly Dictionary<string, object?>? _nativeValues;

    static DeviceInfo() => StaticState.OnReset(static () => _instance = null);

    public DeviceInfo() => _nativeValues = Json.Deserialize(GetNativeDeviceInfoJson()) as Dictionary<string, object?>;

    public static DeviceInfo Instance => _instance ??= new DeviceInfo();

    public string? DeviceAdvertisingIdentifier => GetNativeValue("device.idfa");

    public string? AndroidId => GetNativeValue("device.androidId");

    public string? LimitedAdTracking => GetNativeValue("device.limitedAdTracking");

    public string? Carrier => GetNativeValue("device.carrier");

    public string? Connection => GetNativeValue("device.connection");

    public string? ConnectionSubTypeId => GetNativeValue("device.connectionSubTypeId");

    public string? CountryCode => GetNativeValue("geo.countryCode");

    public string? LayoutSize => GetNativeValue("device.layoutSize");

    public string? Locale => GetNativeValue("device.locale");

    public string? Manufacturer => GetNativeValue("device.manufacturer");

    public string? Model => GetNativeValue("device.model");

    public string? Os => GetNativeValue("device.os");

    public string? OsVersion => GetNativeValue("device.osVersion");

    public string? UserAgent => GetNativeValue("device.userAgent");

    public string ClientType { get; } = "MobileNative";

    public string ClientVersion { get; } = ClientParameters.Instance.SdkVersion ?? NotSet;

    public float ScreenDensity { get; } = PlatformServices.Phone.Profile.Density;

    public string ScreenResolution { get; } = $"{PlatformServices.Phone.Profile.Width}x{PlatformServices.Phone.Profile.Height}";

    /// <summary>The offset of local time from UTC, in minutes.</summary>
    public double UtcOffset { get; } = Clock.Source.GetLocalNow().Offset.TotalMinutes;

    public object? GameList => CollectionUtil.GetObject(_nativeValues, "user.gamelist");

    public static void OverrideInstanceForTesting(DeviceInfo? instance) => _instance = instance;

    /// <summary>Adds all device information to a request.</summary>
    internal void AddTo(IDictionary<string, object?> requestContext)
    {
        requestContext["device.carrier"] = Carrier;
        requestContext["client.type"] = ClientType;
        requestContext["client.version"] = ClientVersion;
        requestContext["device.connection"] = Connection;
        requestContext["geo.countryCode"] = CountryCode;
        requestContext["device.layoutSize"] = LayoutSize;
        requestContext["device.locale"] = Locale;
        requestContext["device.manufacturer"] = Manufacturer;
        requestContext["device.model"] = Model;
        requestContext["device.os"] = Os;
        requestContext["device.osVersion"] = OsVersion;
        requestContext["device.screenDensity"] = ScreenDensity;
        requestContext["device.screenResolution"] = ScreenResolution;
        requestContext["client.utcOffset"] = UtcOffset;
        requestContext["user.gamelist"] = GameList;

        // The ad servers expect 0 if tracking is allowed, and 1 if it is not.
        requestContext["device.limitedAdTracking"] = LimitedAdTracking?.ToUpperInvariant() switch
        {
            "AUTHORIZED" => 0,
            "DENIED" or "RESTRICTED" => 1,
            _ => "unknown",
        };
        AddIfKnown("device.idfa", DeviceAdvertisingIdentifier);
        AddIfKnown("device.androidId", AndroidId);
        requestContext["device.userAgent"] = UserAgent;
        requestContext["device.connectionSubTypeId"] = ConnectionSubTypeId;

        void AddIfKnown(string key, string? value)
        {
            if (value != null)
            {
                requestContext[key] = value;
            }
        }
    }

    protected virtual string? GetNativeDeviceInfoJson() => NativeInterface.GetDeviceInfo();

    private string? GetNativeValue(string key) => CollectionUtil.GetString(_nativeValues, key);
}
