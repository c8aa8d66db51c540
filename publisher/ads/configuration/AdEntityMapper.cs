namespace Quenza.Ads;

/// <summary>Converts the configuration response of the ad servers. Malformed values are treated as missing.</summary>
public static class AdEntityMapper
{
    private const string TrafficKey = "qade_ats";
    private const string ENABLED = "enabled";
    private const string CONFIG_ID = "configId";
    private const string EMAIL_SHA1 = "email_sha1";
    private const string EMAIL_SHA256 = "email_sha256";
    private const string EMAIL_MD5 = "email_md5";
    private const string NAME = "name";
    private const string CMP_PREFIX = "cmp_";
    private const string CMP_VENDOR_USERCENTRICS = "usercentrics";
    private const string CMP_AD_CONSENT_KEY = CMP_PREFIX + "ad_consent";
    private const string CMP_VENDOR_KEY = CMP_PREFIX + "vendor";
    private const string CMP_SETTINGS_ID_KEY = CMP_PREFIX + "config_id";
    private const string CMP_CONTROLLER_ID_KEY = CMP_PREFIX + "controller_id";
    private const string CMP_ENABLED_KEY = CMP_PREFIX + "enable";
    private const string CMP_REPROMPT_KEY = CMP_PREFIX + "reprompt";
    private const string CMP_DPS_MAPPING_PREFIX = CMP_PREFIX + "mapping_";
    private const string CMP_LAST_UPDATED_KEY = CMP_PREFIX + "last_updated_ts";

    public static InitializationConfiguration FromResponseToInitializationConfiguration(GetConfigResponse response) =>
        new(CollectionUtil.GetString(response.InitConfigDictionary, NAME), new(response.InitConfigDictionary ?? []));

    /// <summary>Returns null if the configuration has no section about authenticated traffic.</summary>
    public static AuthenticatedTrafficSolutionConfiguration? From(InitializationConfiguration initializationConfiguration) =>
        CollectionUtil.GetDictionary(initializationConfiguration.Configurations, TrafficKey) is { } section
            ? new AuthenticatedTrafficSolutionConfiguration(
                CollectionUtil.GetBool(section, ENABLED, false),
                CollectionUtil.GetString(section, CONFIG_ID),
                CollectionUtil.GetString(section, EMAIL_SHA1),
                CollectionUtil.GetString(section, EMAIL_SHA256),
                CollectionUtil.GetString(section, EMAIL_MD5))
            : null;

    /// <summary>Returns the default configuration if a value that a consent platform needs is missing.</summary>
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
