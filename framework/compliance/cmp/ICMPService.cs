using Newtonsoft.Json;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The third-party services that the consent platform requests the player's consent for. Stored as numbers.</summary>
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

/// <summary>The player's consent to one third-party service.</summary>
/// <param name="Value">The consent platform's ID for the service.</param>
public readonly record struct FeatureData(
    [property: JsonProperty("feature")] CMPFeatures Feature,
    [property: JsonProperty("status")] bool Status,
    [property: JsonProperty("isEssential")] bool IsEssential,
    [property: JsonProperty("value")] string? Value,
    [property: JsonProperty("name")] string? Name)
{
    [JsonProperty("isNotEmpty")]
    public bool IsNotEmpty { get; init; } = true;

    public override string ToString() =>
        $"FeatureData(Feature={Feature}, Status={Status}, IsEssential={IsEssential}, Value={Value}, Name={Name})";
}

/// <summary>The player's consents to all third-party services.</summary>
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

/// <summary>The consent platform, a third-party service that asks the player for consents and stores them.</summary>
public interface ICMPBase : ICMPScreens
{
    event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    event EventHandler<TCStringEventArgs>? OnTCString;

    /// <summary>Raised at the end of each initialization. The argument is true if the initialization succeeded.</summary>
    event EventHandler<bool>? OnInitialized;

    /// <summary>Whether a consent platform is available on this device.</summary>
    bool Supports { get; }

    bool ShouldCollectConsent { get; }

    bool IsConsentCollected { get; }

    bool IsInitialized { get; }

    /// <param name="onComplete">Called exactly once, within a time limit. Receives true if the platform was initialized.</param>
    void Initialize(Action<bool>? onComplete);

    /// <param name="onReceived">Called with the consents in the standard format for advertisers (TCF), or null if there are none.</param>
    void GetTCFString(Action<string?> onReceived);

    string? GetTCFStringCache();

    /// <param name="allowRetryOnce">Whether to keep checking for a few seconds if the platform has no TCF string yet.</param>
    void CheckTCFStringExists(Action<bool> onComplete, bool allowRetryOnce);

    /// <summary>Deletes the data that the consent platform stores about the player, even if the platform was not initialized.</summary>
    void DeleteAll();

    FeatureAvailabilityData? GetFeatureAvailabilityData();

    /// <summary>
    /// Calls the callback immediately if the platform is initialized, otherwise at the end of the next initialization. Returns whether the
    /// callback was called immediately.
    /// </summary>
    bool WhenInitialized(Action<bool> callback);
}

public interface ICMPService : IService, ICMPBase;

/// <summary>The object to which <see cref="ICMPService"/> forwards its calls.</summary>
public interface ICMPServiceInternal : ICMPBase;
