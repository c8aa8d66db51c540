using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

/// <summary>The result of one run of a task, which determines when it runs again.</summary>
public enum FrameControlledTaskExecutionState
{
    /// <summary>The task runs again after the next delay in its list.</summary>
    Retry = 0,

    /// <summary>The task runs again after the same delay.</summary>
    InProgress = 1,
    Done = 2,
    Error = 3,

    /// <summary>The task is repeated regularly. It runs again after the next delay, exactly as with <see cref="Retry"/>.</summary>
    Recurring = 4,
}

/// <summary>Options that determine when a task runs and what happens after an error.</summary>
[Flags]
public enum FrameControlledTaskOptions
{
    None = 0,
    RemoveOnError = 1,

    /// <summary>The task also waits before its first run.</summary>
    DelayFirstExecution = 2,

    /// <summary>Delays are measured in seconds instead of calls to <see cref="FrameControlledTaskManager.Update"/>.</summary>
    TimeBasedExecution = 4,
}

/// <summary>One run of a task. The result determines whether and when the task runs again.</summary>
public delegate FrameControlledTaskExecutionState FrameControlledTaskDelegate();

public class FrameControlledTaskCompleteEventArgs(FrameControlledTaskExecutionState result) : EventArgs
{
    public FrameControlledTaskExecutionState Result => result;
}

/// <summary>A task for the <see cref="FrameControlledTaskManager"/> that can be cancelled and observed.</summary>
public interface IFrameControlledTaskRunnable
{
    event EventHandler<FrameControlledTaskCompleteEventArgs>? OnComplete;

    string? Subject { get; }

    bool IsCancelled { get; }

    FrameControlledTaskOptions Options { get; }

    FrameControlledTaskExecutionState Run();

    void Cancel();

    void Reset();

    /// <summary>Returns the delays between runs, or null to use those of the <see cref="FrameControlledTaskManager"/>.</summary>
    /// <remarks>
    /// The delays are measured in calls to <see cref="FrameControlledTaskManager.Update"/>, or in seconds if <see cref="Options"/> contains
    /// <see cref="FrameControlledTaskOptions.TimeBasedExecution"/>.
    /// </remarks>
    long[]? GetIteratorThresholdList();
}

public abstract class FrameControlledTaskRunnableAbstract : IFrameControlledTaskRunnable
{
    protected readonly Logger _logger;

    protected FrameControlledTaskRunnableAbstract() => _logger = Logger.Factory.Create(GetType());

    public event EventHandler<FrameControlledTaskCompleteEventArgs>? OnComplete;

    public bool IsCancelled { get; private set; }

    public abstract string? Subject { get; }

    public virtual FrameControlledTaskOptions Options => FrameControlledTaskOptions.None;

    public abstract FrameControlledTaskExecutionState Run();

    public virtual void Cancel() => IsCancelled = true;

    public virtual void Reset() => IsCancelled = false;

    public virtual long[]? GetIteratorThresholdList() => null;

    public void DidComplete(object sender, FrameControlledTaskExecutionState result) =>
        OnComplete?.Invoke(sender, new FrameControlledTaskCompleteEventArgs(result));
}
