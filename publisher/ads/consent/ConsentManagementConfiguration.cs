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

    /// <summary>The consent platform's ID for the player, or null if the servers have no decisions by the player.</summary>
    public string? ControllerId { get; set; }

    public DateTimeOffset? LastUpdated { get; set; }

    public bool Enabled { get; set; }

    public bool ShouldReprompt { get; set; }

    /// <summary>The ad networks, keyed by the ID or name that the consent platform uses for them.</summary>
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

    /// <summary>Returns the current decisions from the consent platform. They are empty until the platform is ready.</summary>
    public static ConsentManagementStatus GetCurrent(Dictionary<string, string> mappings) =>
        new(MapToNetworks(PlatformServices.ConsentPlatform.GetConsents(), mappings));

    /// <summary>Creates the same decision for all ad networks.</summary>
    public static ConsentManagementStatus CreateForAllNetworks(Dictionary<string, string>? mappings, bool isAllowed) =>
        new((mappings ?? []).Values.Distinct().ToDictionary(static network => network, _ => isAllowed));

    /// <summary>
    /// Returns whether each ad network may use the player's data, by network name. Decisions without a network mapping are ignored.
    /// </summary>
    /// <param name="consents">The decisions on the consent platform.</param>
    /// <param name="mappings">The names of the ad networks, keyed by the ID that the consent platform uses for them.</param>
    internal static Dictionary<string, bool> MapToNetworks(IEnumerable<ServiceConsent>? consents, Dictionary<string, string>? mappings)
    {
        var networks = new Dictionary<string, bool>(StringComparer.Ordinal);
        foreach (var consent in consents ?? [])
        {
            if (mappings?.TryGetValue(consent.TemplateId, out var network) == true)
            {
                networks[network] = consent.Status;
            }
        }

        return networks;
    }
}

/// <summary>The player and the client for which consent is managed.</summary>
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
