using System.Globalization;
using Outside;
using Outside.Consent;

namespace Quenza.Ads;

/// <summary>Who asks the player for his consents.</summary>
public enum Implementation
{
    Quenza = 0,
    Usercentrics = 1,
}

/// <summary>How the servers want consents handled.</summary>
public class ConsentManagementConfiguration
{
    public Implementation Vendor { get; set; }

    public bool UsingCmp => Vendor == Implementation.Usercentrics;

    public string? SettingsId { get; set; }

    /// <summary>By which the platform knows the player, if the servers have kept his decisions.</summary>
    public string? ControllerId { get; set; }

    public DateTimeOffset? LastUpdated { get; set; }

    public bool Enabled { get; set; }

    public bool ShouldReprompt { get; set; }

    /// <summary>Ad networks by the ids, or names, under which the platform knows them.</summary>
    public Dictionary<string, string>? DpsMappings { get; set; }

    public static ConsentManagementConfiguration GetDefaultConfig() => new();

    public static string GetDefaultSettingsId() => ConsentManager.Instance.DefaultSettingsId;

    public override string ToString() => string.Create(
        CultureInfo.InvariantCulture,
        $"Vendor = {Vendor} SettingsId = {SettingsId} ControllerId = {ControllerId} LastUpdated = {LastUpdated} Enabled = {Enabled} ShouldReprompt = {ShouldReprompt} DpsMappings = {(DpsMappings == null ? "null" : string.Join(",", DpsMappings))}");
}

/// <summary>Which networks may have the player's data.</summary>
public class ConsentManagementStatus(Dictionary<string, bool> consents)
{
    public Dictionary<string, bool> Consents => consents;

    /// <summary>The consents as the platform has them now; none before it is ready.</summary>
    public static ConsentManagementStatus Present(Dictionary<string, string> mappings) => new(Read(PlatformServices.ConsentPlatform.GetConsents(), mappings));

    /// <summary>One consent for all networks.</summary>
    public static ConsentManagementStatus Everywhere(Dictionary<string, string>? mappings, bool isAllowed) =>
        new((mappings ?? []).Values.Distinct().ToDictionary(static network => network, _ => isAllowed));

    internal static Dictionary<string, bool> Read(IEnumerable<ServiceConsent>? consents, Dictionary<string, string>? mappings)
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

/// <summary>For whom consents and configuration are asked.</summary>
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
