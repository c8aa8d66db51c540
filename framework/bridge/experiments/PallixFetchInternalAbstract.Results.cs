/*
 * Turns the outcome of a fetch into typed settings and keeps it for later starts. EndFetch passes
 * fresh assignments to SetCurrentAssignmentsResult, or calls FallbackToCache, which passes the
 * cached ones or null the same way. Callers then read the shared Assignments property through
 * GetConfigFromAssignment, which picks a config name, validates its entry and wraps it in a new
 * settings object. The cache methods first ask TryGetCacheKey whether caching is enabled.
 */
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <content>Provides the settings from the fetched variants, and caches the variants for the next start.</content>
public abstract partial class PallixFetchInternalAbstract
{
    /// <summary>Returns the settings of one experiment, or null if the player was not assigned a variant.</summary>
    /// <param name="configName">The experiment. Can be omitted if only one is fetched.</param>
    public TData? GetConfigFromAssignment<TData>(string? configName = null)
        where TData : PallixDataAbstract, new() => GetConfigFromAssignment<TData>(null, GetConfigName(configName));

    /// <summary>
    /// Returns the settings of one experiment, or null if the player was not assigned a variant. <typeparamref name="TDebuggable"/> has no
    /// effect.
    /// </summary>
    public TData? GetConfigFromAssignment<TData, TDebuggable>(string? configName = null)
        where TData : PallixDataAbstract, new()
        where TDebuggable : IPallixDebuggable<TData> => GetConfigFromAssignment<TData>(configName);

    /// <summary>Logs the fetched variants in debug builds.</summary>
    [Conditional("DEBUG")]
    public void DumpAssignments() => Assignments?.Dump();

    /// <summary>
    /// Checks the whole result first and then the entry for configName, because a successful
    /// response can still hold a failed entry. In that last case the method returns false with a
    /// non-null assignment, so callers must go by the return value.
    /// </summary>
    public virtual bool IsAssignmentValid(
        PallixAssignments? result, string configName, [NotNullWhen(true)] out PallixAssignment? assignment)
    {
        assignment = null;
        if (result == null)
        {
            logger.Error("AssignmentResult cannot be null.");
            return false;
        }

        if (!result.IsSuccessful)
        {
            logger.Error("AssignmentResult should have been successful: {0} - {1}", result.ErrorValue, result.ErrorInfo?.Message);
            return false;
        }

        // A missing dictionary and an unknown name both end up as null here.
        assignment = result.Assignments?.GetValueOrDefault(configName);
        if (assignment == null)
        {
            logger.Error("AssignmentResult does not have a config name as: '" + configName + "'.");
            return false;
        }

        if (!assignment.IsSuccessful)
        {
            logger.Error(
                "AssignmentResult is not successful for name as: '{0}': {1} - {2}",
                configName,
                assignment.ErrorValue,
                assignment.ErrorInfo?.Message);
            return false;
        }

        return true;
    }

    /// <summary>
    /// Builds a new settings object on each successful call, so objects that GetCachedObject has
    /// parsed are not shared between calls.
    /// </summary>
    protected TData? GetConfigFromAssignment<TData>(PallixAssignments? result, string configName)
        where TData : PallixDataAbstract, new()
    {
        // The public overloads pass null, which selects the result of the latest completed fetch.
        result ??= Assignments;
        if (result == null)
        {
            logger.Error("Assignments does not seems fetched. Did you call Fetch() before?");
            return null;
        }

        if (IsAssignmentValid(result, configName, out var assignment))
        {
            return PallixDataAbstract.FromAssigmentResult<TData>(assignment);
        }

        logger.Warn("Assignment is not valid: " + configName);
        return null;
    }

    protected TData? GetConfigFromAssignment<TData, TDebuggable>(PallixAssignments? result, string configName)
        where TData : PallixDataAbstract, new()
        where TDebuggable : IPallixDebuggable<TData> => GetConfigFromAssignment<TData>(result, configName);

    /// <summary>
    /// With the single name "a" configured, null or an empty string gives "a"; with "a" and "b" it
    /// throws. A given name is returned without checking it against GetConfigNames, so an unknown
    /// one only shows up later as null settings.
    /// </summary>
    protected string GetConfigName(string? configName)
    {
        if (!string.IsNullOrEmpty(configName))
        {
            return configName;
        }

        if (GetConfigNames() is not [var onlyName])
        {
            throw new ArgumentException("You need to provide a config name if you have querying multiple configs.", nameof(configName));
        }

        return onlyName;
    }

    /// <summary>Uses the cached variants as the result of the fetch, or null if nothing is cached.</summary>
    protected virtual void FallbackToCache()
    {
        var cachedAssignments = GetAssignmentsCache();
        if (cachedAssignments != null)
        {
            logger.Debug("Falling back to cached assignments for unable to reach to server somehow.");
        }
        else
        {
            logger.Warn("No cached assignments has been found. Cannot reach to Pallix server.");
        }

        // Passes null on as well, which clears assignments from an earlier fetch but still ends
        // the wait of WhenFetched callbacks.
        SetCurrentAssignmentsResult(cachedAssignments);
    }

    /// <summary>
    /// Assignments must be set before the hook and the event, so that their handlers can already
    /// read the new settings. The hook is skipped for null, while OnFetched is raised either way.
    /// </summary>
    protected virtual void SetCurrentAssignmentsResult(PallixAssignments? result)
    {
        logger.Debug("OnFetched: AssignmentsResult Provided?={0}", result != null);
        Assignments = result;
        if (result != null)
        {
            SafeInvoker.Run(OnAssigmentResultSet, result);
        }

        SafeInvoker.Raise(OnFetched);
    }

    /// <summary>Returns the variants of an earlier fetch, or null if nothing is cached.</summary>
    protected PallixAssignments? GetAssignmentsCache()
    {
        // This check must come before the persistence service is used, because Validate requires
        // that service only when the cache key is not empty.
        if (!TryGetCacheKey(out var cacheKey))
        {
            return null;
        }

        var json = _persistencyService!.GetString(cacheKey, null);
        if (string.IsNullOrEmpty(json))
        {
            return null;
        }

        // Malformed JSON counts as an empty cache, so a fetch can still end normally. Other
        // exception types reach the caller.
        try
        {
            return RecordJson.Read<PallixAssignments>(json);
        }
        catch (JsonFormatException e)
        {
            logger.Error($"Could not deserialize the location. Exception Message: '{e.Message}', Value: '{json}'", e);
            return null;
        }
    }

    /// <summary>
    /// RequestAssignments calls this before EndFetch, so a response that arrives after the time
    /// limit is stored although EndFetch then ignores it.
    /// </summary>
    protected virtual void SetAssignmentsCache(PallixAssignments? result)
    {
        if (!TryGetCacheKey(out var cacheKey))
        {
            return;
        }

        var json = result?.ToJson();
        logger.Debug("Serialized assignments value: " + json);
        _persistencyService!.SetString(cacheKey, json, flush: true);
    }

    /// <summary>
    /// An empty key from the subclass turns off both reading and writing.
    /// </summary>
    private bool TryGetCacheKey(out string key)
    {
        key = GetPersistencyAssignmentsCacheKey();
        if (!string.IsNullOrEmpty(key))
        {
            return true;
        }

        logger.Debug("Assignment cache is not active for this implementation.");
        return false;
    }
}
