using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>The log category of <see cref="RetryHelper{T}"/> if no logger is specified.</summary>
public class RetryHelper;

/// <summary>Retries a failed task, with increasing delays between the attempts.</summary>
/// <remarks>Each retry starts on the thread on which the preceding delay ended.</remarks>
public class RetryHelper<T>
    where T : Result
{
    private readonly Func<Task<T>> _startTask;
    private readonly int _maxRetries;
    private readonly TimeSpan _initialDelay;
    private readonly double _retryIntervalMultiplier;
    private readonly TimeSpan _maxRetryDelay;
    private readonly LoggerBase _log;
    private readonly ThreadDispatcherBase? _threadDispatcher;
    private readonly Func<TimeSpan, CancellationToken, ThreadDispatcherBase?, Task> _taskDelayer;
    private volatile bool _isStopped;
    private volatile CancellationTokenSource? _retryDelayCancellationSource;

    public RetryHelper(
        Func<Task<T>> task,
        int maxRetries,
        TimeSpan initialDelay,
        double retryIntervalMultiplier,
        TimeSpan maxRetryDelay,
        LoggerBase? log = null,
        ThreadDispatcherBase? threadDispatcher = null,
        Func<TimeSpan, CancellationToken, ThreadDispatcherBase?, Task>? taskDelayer = null)
    {
        var preconditions = default(MultiPreconditions);
        preconditions.True(retryIntervalMultiplier >= 1.0);
        preconditions.True(maxRetryDelay >= TimeSpan.Zero);
        preconditions.True(maxRetries >= 0, "For infinite retries, set maxRetries to int.MaxValue");
        preconditions.True(initialDelay >= TimeSpan.Zero);

        _startTask = task;
        _maxRetries = maxRetries;
        _initialDelay = initialDelay;
        _retryIntervalMultiplier = retryIntervalMultiplier;
        _maxRetryDelay = maxRetryDelay;
        _log = log ?? Log<RetryHelper>.Instance;
        _threadDispatcher = threadDispatcher;
        _taskDelayer = taskDelayer ?? TaskUtil.Delay;
        WarnAboutShortDelays();
    }

    /// <summary>Whether <see cref="Stop"/> has been called, so that no further retries are scheduled.</summary>
    public bool IsStopped => _isStopped;

    private string TypeName => _startTask.Method.DeclaringType?.FullName ?? "";

    private string MethodName => _startTask.Method.Name;

    /// <summary>Starts the first attempt. The returned task has the outcome of the last attempt.</summary>
    public Task<T> RunTask()
    {
        var completionSource = new TaskCompletionSource<T>();
        _ = RunWithRetries(completionSource);
        return completionSource.Task;
    }

    /// <summary>Ends the current delay, so that the next attempt starts immediately.</summary>
    public void ForceRetryNow() => _retryDelayCancellationSource?.Cancel();

    /// <summary>Prevents further retries. A retry that is already waiting for its delay to end still takes place.</summary>
    public void Stop() => _isStopped = true;

    private static Task<T> StartAttempt(Func<Task<T>> startTask)
    {
        try
        {
            return startTask() ?? throw new InvalidOperationException("The function returned no task");
        }
        catch (Exception e)
        {
            return Task.FromException<T>(e);
        }
    }

    private async Task RunWithRetries(TaskCompletionSource<T> completionSource)
    {
        try
        {
            var delay = _initialDelay;
            for (var retry = 0; ; retry++)
            {
                var attempt = StartAttempt(_startTask);
                await attempt.SuppressThrowing();
                if (IsLastAttempt(attempt, retry))
                {
                    completionSource.TryCompleteFrom(attempt);
                    return;
                }

                LogFailure(attempt, delay);
                await WaitBeforeRetry(delay).SuppressThrowing();
                _log.InfoParams("{0}.{1}: retrying number {2} with delay time of {3}", [TypeName, MethodName, retry + 1, delay]);
                delay = GetNextDelay(delay);
            }
        }
        catch (Exception e)
        {
            completionSource.TrySetException(e);
        }
    }

    private bool IsLastAttempt(Task<T> attempt, int retry) =>
        _isStopped || retry >= _maxRetries || attempt.IsCanceled || (attempt.IsCompletedSuccessfully && attempt.Result.IsSuccessful);

    private void LogFailure(Task<T> attempt, TimeSpan delay)
    {
        if (attempt.IsFaulted)
        {
            var exception = attempt.GetFirstException();
            _log.Warn(exception, "{0}.{1}: Faulted, will retry in {2} seconds.", TypeName, MethodName, delay.TotalSeconds);
            return;
        }

        // The error can be an ErrorInfo itself, which then contains the actual error.
        var errorInfo = attempt.Result.ErrorInfo;
        var error = errorInfo?.Error is ErrorInfo innerErrorInfo ? innerErrorInfo.Error : errorInfo;
        _log.WarnParams(
            "{0}.{1}: Failed, will retry in {2} seconds.  Error: {3}", [TypeName, MethodName, delay.TotalSeconds, error]);
    }

    private async Task WaitBeforeRetry(TimeSpan delay)
    {
        var cancellation = new CancellationTokenSource();
        _retryDelayCancellationSource = cancellation;
        await _taskDelayer(delay, cancellation.Token, _threadDispatcher).SuppressThrowing();
        _retryDelayCancellationSource = null;
    }

    private TimeSpan GetNextDelay(TimeSpan delay)
    {
        var nextDelayTicks = delay.Ticks * _retryIntervalMultiplier;
        return nextDelayTicks < _maxRetryDelay.Ticks ? TimeSpan.FromTicks((long)nextDelayTicks) : _maxRetryDelay;
    }

    private void WarnAboutShortDelays()
    {
        if (_retryIntervalMultiplier == 1.0)
        {
            _log.Warn("Linear back-off is not recommended");
        }

        if (_initialDelay == TimeSpan.Zero)
        {
            _log.Warn("Initial retry delay should not be zero");
        }
    }
}
