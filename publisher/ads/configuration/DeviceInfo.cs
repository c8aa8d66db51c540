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

    public string ClientType { get; } = "MobileNative";

    public string ClientVersion { get; } = ClientParameters.Instance.SdkVersion ?? NotSet;

    public float ScreenDensity { get; } = Surroundings.Phone.Profile.Density;

    public string ScreenResolution { get; } = $"{Surroundings.Phone.Profile.Width}x{Surroundings.Phone.Profile.Height}";

    /// <summary>Minutes.</summary>
    public double UtcOffset { get; } = Clock.Source.GetLocalNow().Offset.TotalMinutes;

    public object? GameList => CollectionUtil.GetObject(_native, "user.gamelist");

    public static void OverrideInstanceForTesting(DeviceInfo? instance) => _instance = instance;

    /// <summary>Writes everything into a request.</summary>
    internal void AddTo(IDictionary<string, object?> context)
    {
        context["device.carrier"] = Native("device.carrier");
        context["client.type"] = ClientType;
        context["client.version"] = ClientVersion;
        context["device.connection"] = Native("device.connection");
        context["geo.countryCode"] = Native("geo.countryCode");
        context["device.layoutSize"] = Native("device.layoutSize");
        context["device.locale"] = Native("device.locale");
        context["device.manufacturer"] = Native("device.manufacturer");
        context["device.model"] = Native("device.model");
        context["device.os"] = Native("device.os");
        context["device.osVersion"] = Native("device.osVersion");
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
        context["device.userAgent"] = Native("device.userAgent");
        context["device.connectionSubTypeId"] = Native("device.connectionSubTypeId");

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
