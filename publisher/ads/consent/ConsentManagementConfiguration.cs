using System.Globalization;
using Outside;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>The software that asks the player for consent.</summary>
public enum Implementation
{
    Quenza = 0,
    Usercentrics = 1,
}

/// <summary>The consent management settings, as configured on the ad servers.</summary>
public class ConsentManagementConfiguration
{
    public Implementation Vendor { get; set; }

    public bool UsingCmp => Vendor == Implementation.Usercentrics;

    public string? SettingsId { get; set; }

    /// <summary>
    /// The player's ID on the consent platform, or null if the ad servers have no record of the player's consent decisions.
    /// </summary>
    public string? ControllerId { get; set; }

    public DateTimeOffset? LastUpdated { get; set; }

    public bool Enabled { get; set; }

    public bool ShouldReprompt { get; set; }

    /// <summary>Maps the IDs and names that the consent platform uses for ad networks to the names that the ad plug-in uses.</summary>
    public Dictionary<string, string>? DpsMappings { get; set; }

    public static ConsentManagementConfiguration GetDefaultConfig() => new();

    public static string GetDefaultSettingsId() => ConsentManager.Instance.DefaultSettingsId;

    public override string ToString()
    {
        var mappings = DpsMappings == null ? "null" : string.Join(",", DpsMappings);
        return string.Create(
            CultureInfo.InvariantCulture,
            $"Vendor = {Vendor} SettingsId = {SettingsId} ControllerId = {ControllerId} LastUpdated = {LastUpdated} "
            + $"Enabled = {Enabled} ShouldReprompt = {ShouldReprompt} DpsMappings = {mappings}");
    }
}

/// <summary>The player's consent for each ad network.</summary>
public class ConsentManagementStatus(Dictionary<string, bool> consents)
{
    public Dictionary<string, bool> Consents => consents;

    /// <summary>
    /// Returns the player's current consent for each ad network, or an empty status if the consent platform is not ready.
    /// </summary>
    public static ConsentManagementStatus GetCurrent(Dictionary<string, string> networkMappings) =>
        new(MapConsentsToNetworks(PlatformServices.ConsentPlatform.GetConsents(), networkMappings));

    /// <summary>Creates a status in which the player's consent is the same for all ad networks.</summary>
    public static ConsentManagementStatus CreateForAllNetworks(Dictionary<string, string>? networkMappings, bool isAllowed) =>
        new((networkMappings ?? []).Values.Distinct().ToDictionary(static network => network, _ => isAllowed));

    /// <summary>
    /// Returns whether each ad network may use the player's data, keyed by network name. Decisions without a network mapping are ignored.
    /// </summary>
    /// <param name="consents">The decisions on the consent platform.</param>
    /// <param name="networkMappings">Maps the consent platform's IDs of ad networks to the names that the ad plug-in uses.</param>
    internal static Dictionary<string, bool> MapConsentsToNetworks(
        IEnumerable<ServiceConsent>? consents, Dictionary<string, string>? networkMappings)
    {
        var isAllowedByNetwork = new Dictionary<string, bool>(StringComparer.Ordinal);
        foreach (var consent in consents ?? [])
        {
            if (networkMappings?.TryGetValue(consent.TemplateId, out var network) == true)
            {
                isAllowedByNetwork[network] = consent.Status;
            }
        }

        return isAllowedByNetwork;
    }
}

/// <summary>The player's ID and session token, and the client ID. Needed to determine the player's consent.</summary>
public class ConsentManagementParameters
{
    public string? AuthToken;
    public int ClientId;
    public string? PlayerId;

    public bool IsValid()
    {
        if (string.IsNullOrWhiteSpace(AuthToken))
        {
            AdLogger.Warning("Required ConsentManagementParameters are either null or whitespaces");
            return false;
        }

        return true;
    }
}
