/*
 * Provides the configuration that says which automatically collected events to suppress.
 * GetConfigAsync reads the cached configuration, asks the service through the base class, and then
 * either caches the new configuration or falls back to the old one. ParseVariables, CacheConfig
 * and GetCachedConfig all loop over the same two tables of variables, which link a key to a
 * property of the configuration. The same keys name the service's variables and, in a changed
 * form, the stored preferences.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Pallix;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Fetches the list of disabled events from the experiment service. Caches the latest response in case the service cannot be reached.
/// </summary>
public class AutoCollectedEventsRemoteConfigProvider : PallixRemoteConfigProviderBase<AutoCollectedEventsConfig>
{
    private const string PallixExperimentName = "all_games_qdk_analytics_auto_collected_events";
    private const string QdkVersion = "2025.1.0";
    private const string PrefsPrefix = "QDK_AUTO_COLLECTED_EVENTS_REMOTE_CONFIG_";

    /// <summary>
    /// A new entry here or in FlagVariables is parsed, cached and restored without further changes.
    /// Changing a key also changes the preference it is stored under, so the value cached under the
    /// old key is no longer found.
    /// </summary>
    private static readonly NameSetVariable[] NameSetVariables =
    [
        new("disabled_auto_collection_dm2", static config => config.DisabledAutoCollectionDm2Set),
        new("disabled_count_counter_dm1", static config => config.DisabledCountCounterDm1Set),
    ];

    private static readonly FlagVariable[] FlagVariables =
    [
        new("disable_install", static config => config.DisableInstall, static (config, value) => config.DisableInstall = value),
        new("disable_session", static config => config.DisableSession, static (config, value) => config.DisableSession = value),
        new("disable_visit", static config => config.DisableVisit, static (config, value) => config.DisableVisit = value),
        new("disable_demographic", static config => config.DisableDemographic, static (config, value) => config.DisableDemographic = value),
        new("disable_associate", static config => config.DisableAssociate, static (config, value) => config.DisableAssociate = value),
        new("disable_language", static config => config.DisableLanguage, static (config, value) => config.DisableLanguage = value),
    ];

    /// <summary>
    /// Null if the caller passed no preferences or the constructor's checks failed. Nothing is
    /// cached or restored then.
    /// </summary>
    private readonly PreferencesBase? _prefs;

    public AutoCollectedEventsRemoteConfigProvider(
        PallixServiceBase? pallixService,
        PreferencesBase? prefs,
        DeviceInfoBase? deviceInfo,
        string? appVersion,
        PallixEnvironment pallixEnvironment)
        : base(pallixService, PallixExperimentName)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(deviceInfo, nameof(deviceInfo));
        checks.NotNull(appVersion, nameof(appVersion));
        if (!checks.IsSuccessful)
        {
            // Leaves Environment, Attributes and _prefs unassigned by this constructor, so the
            // provider also works without a cache.
            return;
        }

        Environment = pallixEnvironment;
        Attributes = new Dictionary<string, string>
        {
            ["request.client.os_version"] = deviceInfo!.OperatingSystemVersion?.ToString() ?? "",
            ["request.client.app_version"] = appVersion!,
            ["request.client.qdk_version"] = QdkVersion,
        };
        _prefs = prefs;
    }

    /// <summary>
    /// Returns the service's configuration, or the cached one if the request fails. If no configuration is cached, all events are enabled.
    /// </summary>
    public override async Task<AutoCollectedEventsConfig?> GetConfigAsync()
    {
        // Read before the request because it determines the number of retries and is the fallback
        // if the request fails.
        var cachedConfig = GetCachedConfig();

        // Without a cached configuration, the request is worth repeating.
        MaxRetries = cachedConfig == null ? 3 : 0;
        // Resumes in the caller's context, if there is one, so the preferences are written in the
        // same context in which they were read.
        var config = await base.GetConfigAsync().ConfigureAwait(true);
        if (config == null)
        {
            // The default configuration is not cached, so the next call still finds the cache
            // empty and allows 3 retries again.
            return cachedConfig ?? new AutoCollectedEventsConfig();
        }

        CacheConfig(config);
        return config;
    }

    /// <summary>
    /// Starts from a new configuration, so a variable that is missing from the response leaves its
    /// events enabled, whatever an earlier response said.
    /// </summary>
    protected override AutoCollectedEventsConfig ParseVariables(IReadOnlyDictionary<string, string> variables)
    {
        var config = new AutoCollectedEventsConfig();
        foreach (var nameSet in NameSetVariables)
        {
            var nameList = variables.GetValueOrDefault(nameSet.Key) ?? "";
            // The list ["Install", "visit"] loses its brackets, is split at the comma, and yields
            // install and visit without quotes and in lower case. An empty list adds nothing.
            nameSet.GetNames(config).UnionWith(ParseNames(nameList));
        }

        foreach (var flag in FlagVariables)
        {
            // Accepts "true" in any case. A missing variable or other text, such as "1", means
            // that the event is not disabled.
            var isDisabled = bool.TryParse(variables.GetValueOrDefault(flag.Key), out var isSet) && isSet;
            flag.Set(config, isDisabled);
        }

        return config;
    }

    /// <summary>Parses a list such as <c>["name1", "name2"]</c>.</summary>
    private static IEnumerable<string> ParseNames(string list) => list
        .Trim('[', ']')
        .Split(',')
        .Where(static name => !string.IsNullOrWhiteSpace(name))
        .Select(static name => name.Trim(' ', '"').ToLowerInvariant());

    /// <summary>
    /// For example, "disable_visit" is stored as
    /// "QDK_AUTO_COLLECTED_EVENTS_REMOTE_CONFIG_DISABLE_VISIT".
    /// </summary>
    private static string GetPreferenceKey(string key) => PrefsPrefix + key.ToUpperInvariant();

    private void CacheConfig(AutoCollectedEventsConfig config)
    {
        if (_prefs == null)
        {
            return;
        }

        foreach (var nameSet in NameSetVariables)
        {
            // Parsed names contain no commas, because ParseNames splits at them, so
            // GetCachedConfig can separate the names again. An empty set is stored too, to
            // overwrite names from an earlier response.
            _prefs.SetString(GetPreferenceKey(nameSet.Key), string.Join(',', nameSet.GetNames(config)));
        }

        foreach (var flag in FlagVariables)
        {
            _prefs.SetBool(GetPreferenceKey(flag.Key), flag.Get(config));
        }

        _prefs.Save();
    }

    private AutoCollectedEventsConfig? GetCachedConfig()
    {
        var keys = NameSetVariables.Select(static nameSet => nameSet.Key).Concat(FlagVariables.Select(static flag => flag.Key));
        // One stored key is enough, so a cache written before a variable was added to the tables
        // still counts.
        if (_prefs == null || !keys.Any(key => _prefs.HasKey(GetPreferenceKey(key))))
        {
            return null;
        }

        var config = new AutoCollectedEventsConfig();
        foreach (var nameSet in NameSetVariables)
        {
            // Without RemoveEmptyEntries, the empty string stored for an empty set would be
            // restored as a set with one empty name.
            var cachedNames = _prefs.GetString(GetPreferenceKey(nameSet.Key), "").Split(',', StringSplitOptions.RemoveEmptyEntries);
            nameSet.GetNames(config).UnionWith(cachedNames);
        }

        foreach (var flag in FlagVariables)
        {
            flag.Set(config, _prefs.GetBool(GetPreferenceKey(flag.Key)));
        }

        return config;
    }

    /// <summary>
    /// GetNames returns the configuration's own set, not a copy, so callers fill it in place and no
    /// setter is needed.
    /// </summary>
    private sealed record NameSetVariable(string Key, Func<AutoCollectedEventsConfig, HashSet<string>> GetNames);

    /// <summary>
    /// A bool is returned by value, so unlike a name set, a flag needs a separate delegate to
    /// change it.
    /// </summary>
    private sealed record FlagVariable(
        string Key, Func<AutoCollectedEventsConfig, bool> Get, Action<AutoCollectedEventsConfig, bool> Set);
}
