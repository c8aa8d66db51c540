using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Provides a configuration based on the variables of an experiment.</summary>
/// <remarks>
/// The configuration is requested once for all callers. After a failure, the next call requests it again. Can be used from any thread after
/// the player has signed in.
/// </remarks>
public abstract class PallixRemoteConfigProviderBase<T>
{
    private readonly PallixServiceBase? _pallixService;
    private readonly Lock _configTaskLock = new();
    private Task<T?>? _configTask;

    protected PallixRemoteConfigProviderBase(PallixServiceBase? pallixService, string? experimentName)
    {
        if (Preconditions.NotNullOrEmpty(experimentName, "experimentName") & Preconditions.NotNull(pallixService, "pallixService"))
        {
            _pallixService = pallixService;
            ExperimentName = experimentName!;
        }
    }

    public string? ExperimentName { get; }

    public PallixEnvironment Environment { get; set; } = PallixEnvironment.Production;

    /// <summary>The attributes that can affect which variant is assigned.</summary>
    public IReadOnlyDictionary<string, string>? Attributes { get; set; }

    public int MaxRetries { get; set; }

    /// <summary>Returns the configuration, or null if it is unavailable. The task never fails.</summary>
    public virtual Task<T?> GetConfigAsync()
    {
        Log<PallixRemoteConfigProvider>.Trace("PallixRemoteConfigProvider GetConfigAsync");
        lock (_configTaskLock)
        {
            var isRunning = _configTask is { IsCompleted: false };
            var hasConfig = _configTask is { IsCompletedSuccessfully: true, Result: not null };
            if (!isRunning && !hasConfig)
            {
                // This is the first call, or the previous request has failed.
                _configTask = GetConfigAsyncInternal();
            }

            return _configTask!;
        }
    }

    protected abstract T ParseVariables(IReadOnlyDictionary<string, string> variables);

    private async Task<T?> GetConfigAsyncInternal()
    {
        try
        {
            var assignments = await _pallixService!
                .Assignments(
                    [ExperimentName],
                    Attributes,
                    user: null,
                    Environment,
                    includeGamewideExperiments: false,
                    clientIp: null,
                    includeEventPayload: false,
                    MaxRetries)
                .ConfigureAwait(true);
            return ParsePallixResult(assignments);
        }
        catch (Exception e)
        {
            Log<PallixRemoteConfigProvider>.Error(
                e, "GetConfigAsyncInternal failed with exception for experiment " + ExperimentName + ".");
            return default;
        }
    }

    private T ParsePallixResult(AssignmentsResult? result)
    {
        if (result == null)
        {
            throw new InvalidOperationException("ParsePallixResponse received null result");
        }

        if (!result.IsSuccessful || result.Assignments == null)
        {
            throw new InvalidOperationException($"ParsePallixResponse {result.ErrorInfo}");
        }

        if (!result.Assignments.TryGetValue(ExperimentName!, out var assignment))
        {
            throw new InvalidOperationException("ParsePallixResponse missing experiment");
        }

        if (assignment is not { IsSuccessful: true })
        {
            throw new InvalidOperationException("ParsePallixResponse assignmentResult is null or assignmentResult is not successful");
        }

        var variables = assignment.Variables ?? throw new InvalidOperationException("ParsePallixResponse no values returned");
        Log<PallixRemoteConfigProvider>.Trace("PallixRemoteConfigProvider.ParsePallixResponse result returned");
        return ParseVariables(variables);
    }
}
