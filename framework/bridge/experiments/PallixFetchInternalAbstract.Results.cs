using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>What becomes of results: settings for those who ask, and a copy for the next start.</summary>
public abstract partial class PallixFetchInternalAbstract
{
    /// <summary>The settings of one experiment; null where the player was given none.</summary>
    /// <param name="configName">May be left out where only one is fetched.</param>
    public TData? GetConfigFromAssignment<TData>(string? configName = null)
        where TData : PallixDataAbstract, new() => GetConfigFromAssignment<TData>(null, GetConfigName(configName));

    /// <summary>The settings of one experiment, for games that let developers replace them; here nobody does. Null where the player was given none.</summary>
    public TData? GetConfigFromAssignment<TData, TDebuggable>(string? configName = null)
        where TData : PallixDataAbstract, new()
        where TDebuggable : IPallixDebuggable<TData> => GetConfigFromAssignment<TData>(configName);

    /// <summary>Writes the result into the log, in builds for developers.</summary>
    [Conditional("DEBUG")]
    public void DumpAssignments() => Assignments?.Dump();

    public virtual bool IsAssignmentValid(PallixAssignments? result, string configName, [NotNullWhen(true)] out PallixAssignment? assignment)
    {
        assignment = null;
        if (result == null)
        {
            logger.Error("AssignmentResult cannot be null.");
        }
        else if (!result.IsSuccessful)
        {
            logger.Error("AssignmentResult should have been successful: {0} - {1}", result.ErrorValue, result.ErrorInfo?.Message);
        }
        else if ((assignment = result.Assignments?.GetValueOrDefault(configName)) == null)
        {
            logger.Error("AssignmentResult does not have a config name as: '" + configName + "'.");
        }
        else if (!assignment.IsSuccessful)
        {
            logger.Error(
                "AssignmentResult is not successful for name as: '{0}': {1} - {2}", configName, assignment.ErrorValue, assignment.ErrorInfo?.Message);
        }

        return assignment?.IsSuccessful == true;
    }

    protected TData? GetConfigFromAssignment<TData>(PallixAssignments? result, string configName)
        where TData : PallixDataAbstract, new()
    {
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

    protected string GetConfigName(string? configName) =>
        !string.IsNullOrEmpty(configName) ? configName
        : GetConfigNames() is [var only] ? only
        : throw new ArgumentException("You need to provide a config name if you have querying multiple configs.", nameof(configName));

    /// <summary>Takes what is kept for the result, or none.</summary>
    protected virtual void FallbackToCache()
    {
        var cached = GetAssignmentsCache();
        if (cached != null)
        {
            logger.Debug("Falling back to cached assignments for unable to reach to server somehow.");
        }
        else
        {
            logger.Warn("No cached assignments has been found. Cannot reach to Pallix server.");
        }

        SetCurrentAssignmentsResult(cached);
    }

    protected virtual void SetCurrentAssignmentsResult(PallixAssignments? result)
    {
        logger.Debug("OnFetched: AssignmentsResult Provided?={0}", result != null);
        Assignments = result;
        if (result != null)
        {
            Guard.Run(OnAssigmentResultSet, result);
        }

        Guard.Raise(OnFetched);
    }

    /// <summary>What is kept from an earlier fetch.</summary>
    protected PallixAssignments? GetAssignmentsCache()
    {
        if (!IsCacheActive(out var key) || _persistencyService!.GetString(key, null) is not { Length: > 0 } text)
        {
            return null;
        }

        try
        {
            return RecordJson.Read<PallixAssignments>(text);
        }
        catch (JsonFormatException e)
        {
            logger.Error($"Could not deserialize the location. Exception Message: '{e.Message}', Value: '{text}'", e);
            return null;
        }
    }

    protected virtual void SetAssignmentsCache(PallixAssignments? result)
    {
        if (!IsCacheActive(out var key))
        {
            return;
        }

        var text = result?.ToJson();
        logger.Debug("Serialized assignments value: " + text);
        _persistencyService!.SetString(key, text, true);
    }

    private bool IsCacheActive(out string key)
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
