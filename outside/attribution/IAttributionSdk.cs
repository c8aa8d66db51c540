namespace Outside.Attribution;

/// <summary>The SDK of an attribution service, which determines which advertisement led to an installation.</summary>
public interface IAttributionSdk
{
    /// <param name="developerKey">The studio's key for the service.</param>
    /// <param name="appId">The ID of the app, or null if the platform's own app ID is sufficient.</param>
    /// <param name="receiver">Receives the results. It can be called from any thread.</param>
    void Initialize(string developerKey, string? appId, IAttributionReceiver receiver);

    void SetCustomerUserId(string? id);

    /// <summary>Starts the SDK. No data leaves the device before this call.</summary>
    void Start();

    void SendEvent(string name, IReadOnlyDictionary<string, string?>? values);

    /// <summary>
    /// Returns the ID that the attribution service has assigned to this installation, or an empty string if it is not known yet.
    /// </summary>
    string GetId();

    /// <param name="partners">The partners that must not receive data. "all" stands for all partners, and an empty string for none.</param>
    void SetSharingFilterForPartners(params string[] partners);

    void SetConsent(AttributionConsent consent);

    /// <summary>
    /// Parses the JSON of a result that the service has passed to an <see cref="IAttributionReceiver"/>. Returns null if the JSON value is
    /// null.
    /// </summary>
    IReadOnlyDictionary<string, object?>? ParseResult(string text);
}

/// <summary>
/// The player's privacy decisions, which the attribution service must respect. A value is null if the player was not asked.
/// </summary>
public sealed record AttributionConsent(
    bool? IsUserSubjectToGDPR, bool? HasConsentForDataUsage, bool? HasConsentForAdsPersonalization, bool? HasConsentForAdStorage);

/// <summary>Receives the results of the attribution service as JSON. Can be called from any thread.</summary>
public interface IAttributionReceiver
{
    void onConversionDataSuccess(string conversionData);

    void onConversionDataFail(string error);

    void onAppOpenAttribution(string attributionData);

    void onAppOpenAttributionFailure(string error);
}
