namespace Outside.Attribution;

/// <summary>A company that finds out which advertisement brought a player.</summary>
public interface IAttribution
{
    /// <param name="developerKey">Names the studio.</param>
    /// <param name="appId">Only where the platform's own name of the app is not enough.</param>
    /// <param name="receiver">Hears of findings, from any thread.</param>
    void Initialize(string developerKey, string? appId, IAttributionReceiver receiver);

    void SetCustomerUserId(string? id);

    /// <summary>Nothing leaves the device before this.</summary>
    void Start();

    void SendEvent(string name, IReadOnlyDictionary<string, string?>? values);

    /// <summary>The company's own id of this device; empty until it has one.</summary>
    string GetId();

    /// <param name="partners">Who gets no data: "all", or one empty text for nobody.</param>
    void SetSharingFilterForPartners(params string[] partners);

    void SetConsent(AttributionConsent consent);

    /// <summary>Reads what a receiver is told.</summary>
    IReadOnlyDictionary<string, object?>? ReadCallback(string text);
}

/// <summary>What the player has allowed; an answer is missing where nobody was asked.</summary>
public sealed record AttributionConsent(
    bool? IsUserSubjectToGDPR, bool? HasConsentForDataUsage, bool? HasConsentForAdsPersonalization, bool? HasConsentForAdStorage);

/// <summary>Hears what the company has found, as JSON.</summary>
public interface IAttributionReceiver
{
    void onConversionDataSuccess(string conversionData);

    void onConversionDataFail(string error);

    void onAppOpenAttribution(string attributionData);

    void onAppOpenAttributionFailure(string error);
}
