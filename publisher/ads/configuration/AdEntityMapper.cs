/*
 * Turns the loosely typed dictionaries of a server response into configuration objects for
 * initialization, authenticated traffic and consent management. The authenticated traffic settings
 * are read from the InitializationConfiguration that the first method creates, so that conversion
 * has to come first. Consent settings are read directly from the response and replaced as a whole
 * by the default configuration if an essential part is missing.
 */
namespace Quenza.Ads;

/// <summary>Converts the configuration received from the ad servers to typed objects. Malformed values are treated as missing.</summary>
public static class AdEntityMapper
{
    private const string TrafficKey = "qade_ats";
    private const string ENABLED = "enabled";
    private const string CONFIG_ID = "configId";
    private const string EMAIL_SHA1 = "email_sha1";
    private const string EMAIL_SHA256 = "email_sha256";
    private const string EMAIL_MD5 = "email_md5";
    private const string NAME = "name";
    /// <summary>
    /// Starts the consent keys on two levels. The consent section and the network mappings are
    /// entries of the top-level dictionary, whereas vendor, IDs, flags and timestamp are looked up
    /// inside the consent section.
    /// </summary>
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

    public static InitializationConfiguration FromResponseToInitializationConfiguration(GetConfigResponse response)
    {
        var configurationName = CollectionUtil.GetString(response.InitConfigDictionary, NAME);
        // A response without a dictionary gives a configuration with no entries instead of
        // failing.
        return new InitializationConfiguration(configurationName, new(response.InitConfigDictionary ?? []));
    }

    /// <summary>
    /// Reads the settings for identifying the player to ad networks ("authenticated traffic"). Returns null if the configuration contains
    /// none.
    /// </summary>
    public static AuthenticatedTrafficSolutionConfiguration? From(InitializationConfiguration initializationConfiguration)
    {
        var trafficSettings = CollectionUtil.GetDictionary(initializationConfiguration.Configurations, TrafficKey);
        if (trafficSettings == null)
        {
            return null;
        }

        // A section without the enabled flag still gives an object, but a disabled one. Callers
        // therefore have to tell null, meaning no section, from disabled.
        return new AuthenticatedTrafficSolutionConfiguration(
            CollectionUtil.GetBool(trafficSettings, ENABLED, defaultValue: false),
            CollectionUtil.GetString(trafficSettings, CONFIG_ID),
            CollectionUtil.GetString(trafficSettings, EMAIL_SHA1),
            CollectionUtil.GetString(trafficSettings, EMAIL_SHA256),
            CollectionUtil.GetString(trafficSettings, EMAIL_MD5));
    }

    /// <summary>
    /// Reads the consent management configuration. Returns the default configuration if a required value is missing or if no ad network is
    /// mapped to the consent platform.
    /// </summary>
    public static ConsentManagementConfiguration FromResponseToConsentManagementConfiguration(GetConfigResponse response)
    {
        var consentSettings = CollectionUtil.GetDictionary(response.InitConfigDictionary, CMP_AD_CONSENT_KEY);
        // These three keys only have to be present; their types do not matter here. Further down,
        // only a boolean true switches a flag on, so the text "true" counts as false.
        if (consentSettings == null
            || !consentSettings.TryGetValue(CMP_VENDOR_KEY, out var vendor)
            || !consentSettings.TryGetValue(CMP_ENABLED_KEY, out var isEnabled)
            || !consentSettings.TryGetValue(CMP_REPROMPT_KEY, out var shouldReprompt))
        {
            return ConsentManagementConfiguration.GetDefaultConfig();
        }

        // The mappings are siblings of the consent section, not part of it, so the whole
        // dictionary is searched.
        var networkMappings = ReadNetworkMappings(response.InitConfigDictionary!);
        if (networkMappings.Count == 0)
        {
            return ConsentManagementConfiguration.GetDefaultConfig();
        }

        // Surrounding spaces and case are ignored, so " UserCentrics " matches. A different name,
        // or a value that is not text, selects the other implementation without an error.
        var isUsercentrics = (vendor as string)?.Trim().Equals(CMP_VENDOR_USERCENTRICS, StringComparison.OrdinalIgnoreCase) == true;
        // An ID that is missing or consists only of spaces is replaced by the default settings ID
        // below.
        var settingsId = CollectionUtil.GetOrDefault(consentSettings, CMP_SETTINGS_ID_KEY, "");
        // The cast does not convert: only a value stored as a long is accepted. An int or a text
        // gives null, and LastUpdated then stays null.
        var lastUpdated = CollectionUtil.GetObject(consentSettings, CMP_LAST_UPDATED_KEY) as long?;
        return new ConsentManagementConfiguration
        {
            Vendor = isUsercentrics ? Implementation.Usercentrics : Implementation.Quenza,
            SettingsId = string.IsNullOrWhiteSpace(settingsId) ? ConsentManagementConfiguration.GetDefaultSettingsId() : settingsId,
            ControllerId = CollectionUtil.GetOrDefault<string>(consentSettings, CMP_CONTROLLER_ID_KEY, defaultValue: null),
            LastUpdated = lastUpdated == null ? null : ConsentManagementStorage.FromUnixMilliseconds(lastUpdated.Value),
            Enabled = isEnabled is true,
            ShouldReprompt = shouldReprompt is true,
            DpsMappings = networkMappings,
        };
    }

    /// <summary>Maps the IDs and names that the consent platform uses for ad networks to the names that the ad plug-in uses.</summary>
    private static Dictionary<string, string> ReadNetworkMappings(Dictionary<string, object?> initConfig)
    {
        var networkMappings = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (key, value) in initConfig)
        {
            // The prefix is case-sensitive. Entries whose value is not text are skipped, and if no
            // entry remains, the caller falls back to the default configuration.
            if (key.StartsWith(CMP_DPS_MAPPING_PREFIX, StringComparison.Ordinal) && value is string networkName)
            {
                // The rest of the key is the platform's ID or name: "cmp_mapping_abc" gives "abc".
                var consentPlatformKey = key[CMP_DPS_MAPPING_PREFIX.Length..];
                // Add throws on duplicates, but none can occur here: the source keys are unique
                // and lose the same prefix, so they stay different.
                networkMappings.Add(consentPlatformKey, networkName);
            }
        }

        return networkMappings;
    }
}
