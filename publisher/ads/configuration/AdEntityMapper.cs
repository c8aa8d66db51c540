namespace Quenza.Ads;

/// <summary>Reads the servers' answer. Whatever is malformed in it counts as not said.</summary>
public static class AdEntityMapper
{
    private const string TrafficKey = "qade_ats";
    private const string CMP_VENDOR_USERCENTRICS = "usercentrics";
    private const string CMP_AD_CONSENT_KEY = "cmp_ad_consent";
    private const string CMP_VENDOR_KEY = "cmp_vendor";
    private const string CMP_SETTINGS_ID_KEY = "cmp_config_id";
    private const string CMP_CONTROLLER_ID_KEY = "cmp_controller_id";
    private const string CMP_ENABLED_KEY = "cmp_enable";
    private const string CMP_REPROMPT_KEY = "cmp_reprompt";
    private const string CMP_DPS_MAPPING_PREFIX = "cmp_mapping_";
    private const string CMP_LAST_UPDATED_KEY = "cmp_last_updated_ts";

    public static InitializationConfiguration FromResponseToInitializationConfiguration(GetConfigResponse response) =>
        new(CollectionUtil.GetString(response.InitConfigDictionary, "name"), new(response.InitConfigDictionary ?? []));

    /// <summary>None when the answer does not speak of it.</summary>
    public static AuthenticatedTrafficSolutionConfiguration? From(InitializationConfiguration configuration) =>
        CollectionUtil.GetDictionary(configuration.Configurations, TrafficKey) is { } section
            ? new AuthenticatedTrafficSolutionConfiguration(
                CollectionUtil.GetBool(section, "enabled", false),
                CollectionUtil.GetString(section, "configId"),
                CollectionUtil.GetString(section, "email_sha1"),
                CollectionUtil.GetString(section, "email_sha256"),
                CollectionUtil.GetString(section, "email_md5"))
            : null;

    /// <summary>An answer that does not say everything that a consent platform needs gives the default.</summary>
    public static ConsentManagementConfiguration FromResponseToConsentManagementConfiguration(GetConfigResponse response)
    {
        if (CollectionUtil.GetDictionary(response.InitConfigDictionary, CMP_AD_CONSENT_KEY) is not { } section
            || !section.TryGetValue(CMP_VENDOR_KEY, out var vendor)
            || !section.TryGetValue(CMP_ENABLED_KEY, out var isEnabled)
            || !section.TryGetValue(CMP_REPROMPT_KEY, out var shouldReprompt)
            || MappingsIn(response.InitConfigDictionary!) is not { Count: > 0 } mappings)
        {
            return ConsentManagementConfiguration.GetDefaultConfig();
        }

        return new ConsentManagementConfiguration
        {
            Vendor = (vendor as string)?.Trim().Equals(CMP_VENDOR_USERCENTRICS, StringComparison.OrdinalIgnoreCase) == true
                ? Implementation.Usercentrics
                : Implementation.Quenza,
            SettingsId = CollectionUtil.GetOrDefault(section, CMP_SETTINGS_ID_KEY, "") is { } id && !string.IsNullOrWhiteSpace(id)
                ? id
                : ConsentManagementConfiguration.GetDefaultSettingsId(),
            ControllerId = CollectionUtil.GetOrDefault<string>(section, CMP_CONTROLLER_ID_KEY, null),
            LastUpdated = CollectionUtil.GetObject(section, CMP_LAST_UPDATED_KEY) is long milliseconds ? ConsentManagementStorage.MomentOf(milliseconds) : null,
            Enabled = isEnabled is true,
            ShouldReprompt = shouldReprompt is true,
            DpsMappings = mappings,
        };
    }

    private static Dictionary<string, string> MappingsIn(Dictionary<string, object?> answer)
    {
        var mappings = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (key, value) in answer)
        {
            if (key.StartsWith(CMP_DPS_MAPPING_PREFIX, StringComparison.Ordinal) && value is string network)
            {
                mappings.Add(key[CMP_DPS_MAPPING_PREFIX.Length..], network);
            }
        }

        return mappings;
    }
}
