using Newtonsoft.Json;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The outside services about which the consent platform asks; stored by number.</summary>
public enum CMPFeatures
{
    Unknown = 0,
    Usercentrics = 1,
    Firebase = 2,
    Appsflyer = 3,
    OneSignal = 4,
    NexoAds = 100,
    Vungle = 101,
    AppLovin = 102,
    IronSource = 103,
    Chartboost = 104,
    InMobi = 105,
    DigitalTurbine = 106,
    Tapjoy = 107,
    FacebookAudienceNetwork = 108,
    GoogleAds = 109,
    InMobiPte = 110,
    MobileFuse = 111,
    MintegralSDK = 112,
    HyprMX = 113,
    Anzu = 114,
    AudioMob = 115,
    Admob = 116,
    AmazonPublisherService = 117,
    PangleSDK = 118,
    Bidmachine = 500,
    Tapresearch = 501,
}

/// <summary>What the player has decided about one outside service.</summary>
/// <param name="Value">The platform's id of the service.</param>
public readonly record struct FeatureData(
    [property: JsonProperty("feature")] CMPFeatures Feature,
    [property: JsonProperty("status")] bool Status,
    [property: JsonProperty("isEssential")] bool IsEssential,
    [property: JsonProperty("value")] string? Value,
    [property: JsonProperty("name")] string? Name)
{
    [JsonProperty("isNotEmpty")]
    public bool IsNotEmpty { get; init; } = true;

    public override string ToString() => $"FeatureData(Feature={Feature}, Status={Status}, IsEssential={IsEssential}, Value={Value}, Name={Name})";
}

/// <summary>What the player has decided about all of them.</summary>
public readonly record struct FeatureAvailabilityData([property: JsonProperty("featureAvailability")] FeatureData[]? Value)
{
    public FeatureAvailabilityData(IReadOnlyList<FeatureData> value)
        : this([.. value])
    {
    }

    public override string ToString() =>
        $"FeatureAvailabilityData(Value={(Value == null ? "NULL" : $"[ {string.Join(", ", Value.Select(static item => $"({item})"))} ]")})";
}

public class UpdateFeaturesEventArgs(FeatureAvailabilityData availability) : EventArgs
{
    public FeatureAvailabilityData Availability => availability;
}

public class TCStringEventArgs(string tcString) : EventArgs
{
    public string TCString => tcString;
}

/// <summary>The platform of another company that asks the player for consents, one for each outside service, and keeps them.</summary>
public interface ICMPBase : ICMPScreens
{
    event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    event EventHandler<TCStringEventArgs>? OnTCString;

    /// <summary>Told whether the platform could be started.</summary>
    event EventHandler<bool>? OnInitialized;

    /// <summary>Whether there is a platform on this device.</summary>
    bool Supports { get; }

    bool ShouldCollectConsent { get; }

    bool IsConsentCollected { get; }

    bool IsInitialized { get; }

    /// <param name="onComplete">Told once, in any case and in time, whether the platform could be started.</param>
    void Initialize(Action<bool>? onComplete);

    /// <param name="onReceived">Told the consents in the form that advertisers share; null without one.</param>
    void GetTCFString(Action<string?> onReceived);

    string? GetTCFStringCache();

    void CheckTCFStringExists(Action<bool> onComplete, bool allowRetryOnce);

    /// <summary>Erases what the platform keeps about the player, whether it was started or not.</summary>
    void DeleteAll();

    FeatureAvailabilityData? GetFeatureAvailabilityData();

    /// <summary>Calls back at once when the platform is started (true), else at the end of the next try.</summary>
    bool WhenInitialized(Action<bool> callback);
}

public interface ICMPService : IService, ICMPBase;

/// <summary>What does the work of the service.</summary>
public interface ICMPServiceInternal : ICMPBase;
