using Nexo;
using Outside;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>The device as the ad servers want it described. Read once in a process.</summary>
public class DeviceInfo
{
    private const string NotSet = "NOT_SET";

    private static DeviceInfo? _instance;

    private readonly Dictionary<string, object?>? _native;

    static DeviceInfo() => ProcessState.OnReset(static () => _instance = null);

    public DeviceInfo() => _native = Json.Deserialize(GetNativeDeviceInfoJson()) as Dictionary<string, object?>;

    public static DeviceInfo Instance => _instance ??= new DeviceInfo();

    public string? DeviceAdvertisingIdentifier => Native("device.idfa");

    public string? AndroidId => Native("device.androidId");

    public string? LimitedAdTracking => Native("device.limitedAdTracking");

    public string? Carrier => Native("device.carrier");

    public string? Connection => Native("device.connection");

    public string? ConnectionSubTypeId => Native("device.connectionSubTypeId");

    public string? CountryCode => Native("geo.countryCode");

    public string? LayoutSize => Native("device.layoutSize");

    public string? Locale => Native("device.locale");

    public string? Manufacturer => Native("device.manufacturer");

    public string? Model => Native("device.model");

    public string? Os => Native("device.os");

    public string? OsVersion => Native("device.osVersion");

    public string? UserAgent => Native("device.userAgent");

    public string ClientType { get; } = "MobileNative";

    public string ClientVersion { get; } = ClientParameters.Instance.SdkVersion ?? NotSet;

    public float ScreenDensity { get; } = PlatformServices.Phone.Profile.Density;

    public string ScreenResolution { get; } = $"{PlatformServices.Phone.Profile.Width}x{PlatformServices.Phone.Profile.Height}";

    /// <summary>Minutes.</summary>
    public double UtcOffset { get; } = Clock.Source.GetLocalNow().Offset.TotalMinutes;

    public object? GameList => CollectionUtil.GetObject(_native, "user.gamelist");

    public static void OverrideInstanceForTesting(DeviceInfo? instance) => _instance = instance;

    /// <summary>Writes everything into a request.</summary>
    internal void AddTo(IDictionary<string, object?> context)
    {
        context["device.carrier"] = Carrier;
        context["client.type"] = ClientType;
        context["client.version"] = ClientVersion;
        context["device.connection"] = Connection;
        context["geo.countryCode"] = CountryCode;
        context["device.layoutSize"] = LayoutSize;
        context["device.locale"] = Locale;
        context["device.manufacturer"] = Manufacturer;
        context["device.model"] = Model;
        context["device.os"] = Os;
        context["device.osVersion"] = OsVersion;
        context["device.screenDensity"] = ScreenDensity;
        context["device.screenResolution"] = ScreenResolution;
        context["client.utcOffset"] = UtcOffset;
        context["user.gamelist"] = GameList;
        context["device.limitedAdTracking"] = LimitedAdTracking?.ToUpperInvariant() switch
        {
            "AUTHORIZED" => 0,
            "DENIED" or "RESTRICTED" => 1,
            _ => "unknown",
        };
        AddKnown("device.idfa", DeviceAdvertisingIdentifier);
        AddKnown("device.androidId", AndroidId);
        context["device.userAgent"] = UserAgent;
        context["device.connectionSubTypeId"] = ConnectionSubTypeId;

        void AddKnown(string key, string? value)
        {
            if (value != null)
            {
                context[key] = value;
            }
        }
    }

    protected virtual string? GetNativeDeviceInfoJson() => NativeInterface.GetDeviceInfo();

    private string? Native(string key) => CollectionUtil.GetString(_native, key);
}
