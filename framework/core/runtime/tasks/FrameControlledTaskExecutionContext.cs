namespace Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

/// <summary>A pending task, with the time that has passed since its last run.</summary>
public sealed class FrameControlledTaskExecutionContext(
    string name,
    FrameControlledTaskDelegate? task,
    IFrameControlledTaskRunnable? runnable,
    FrameControlledTaskOptions options,
    long[]? waitAmounts)
{
    private static readonly long[] DefaultWaitAmounts = [30, 45, 75, 150, 450, 900, 3600];
    private readonly long[] _iteratorFrameThresholdTryList = waitAmounts ?? DefaultWaitAmounts;
    private int _iteratorThresholdTryIndex;
    private long _frameCount;
    private float _totalTime;
    private bool _delayedFirstTime;

    public FrameControlledTaskDelegate? Delegate => task;

    public IFrameControlledTaskRunnable? Runnable => runnable;

    public string Name => name;

    public FrameControlledTaskOptions Options => options;

    public bool IsNew { get; private set; } = true;

    public bool IsCancelled => runnable is { IsCancelled: true };

    /// <summary>Whether the task has been removed from the manager. A step that is in progress skips removed tasks.</summary>
    internal bool IsRemoved { get; set; }

    public bool Is(IFrameControlledTaskRunnable other) => ReferenceEquals(runnable, other);

    public bool Is(FrameControlledTaskDelegate other) => task != null && task == other;

    public bool ShouldExecute() => IsNew ? !options.HasFlag(FrameControlledTaskOptions.DelayFirstExecution) : IsWaitAmountExceed();

    public long GetWaitAmount() => _iteratorFrameThresholdTryList[_iteratorThresholdTryIndex];

    // HasFlag allocates memory until the runtime has recompiled this method with optimizations.
    public bool IsWaitAmountExceed() => (options & FrameControlledTaskOptions.TimeBasedExecution) != 0
        ? _totalTime >= GetWaitAmount()
        : _frameCount >= 1 && _frameCount % GetWaitAmount() == 0;

    public FrameControlledTaskExecutionState Run()
    {
        // A task consists of either an object or a function.
        if (runnable == null)
        {
            return task!();
        }

        var result = runnable.Run();
        if (result is FrameControlledTaskExecutionState.Done or FrameControlledTaskExecutionState.Error)
        {
            (runnable as FrameControlledTaskRunnableAbstract)?.DidComplete(this, result);
        }

        return result;
    }

    /// <summary>
    /// Restarts the delay before the task's next run. Uses the next delay in the list if <paramref name="nextIteration"/> is set.
    /// </summary>
    /// <param name="nextIteration">
    /// Whether to use the next delay in the list instead of repeating the current one. Ignored after a first run that had no delay.
    /// </param>
    public void Reschedule(bool nextIteration)
    {
        _frameCount = 0;
        _totalTime = 0;
        if (nextIteration && !IsNew)
        {
            _iteratorThresholdTryIndex = Math.Min(_iteratorThresholdTryIndex + 1, _iteratorFrameThresholdTryList.Length - 1);
        }
    }

    internal void BeginStep(float deltaTime)
    {
        _totalTime += deltaTime;
        _frameCount = _frameCount == long.MaxValue - 1 ? 1 : _frameCount + 1;
    }

    /// <summary>
    /// Called at the end of each step. <see cref="IsNew"/> stays true until the end of the task's first step, or of its second step if the
    /// first run is delayed.
    /// </summary>
    internal void EndStep()
    {
        if ((options & FrameControlledTaskOptions.DelayFirstExecution) != 0 && !_delayedFirstTime)
        {
            _delayedFirstTime = true;
        }
        else
        {
            IsNew = false;
        }
    }
}
