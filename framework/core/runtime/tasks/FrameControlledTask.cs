using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

/// <summary>What a task says after a run.</summary>
public enum FrameControlledTaskExecutionState
{
    /// <summary>Again after the next, longer wait.</summary>
    Retry = 0,

    /// <summary>Again after the same wait.</summary>
    InProgress = 1,
    Done = 2,
    Error = 3,

    /// <summary>Again after the next wait.</summary>
    Recurring = 4,
}

[Flags]
public enum FrameControlledTaskOptions
{
    None = 0,
    RemoveOnError = 1,

    /// <summary>Waits before the first run, too.</summary>
    DelayFirstExecution = 2,

    /// <summary>Waits are seconds instead of steps.</summary>
    TimeBasedExecution = 4,
}

public delegate FrameControlledTaskExecutionState FrameControlledTaskDelegate();

public class FrameControlledTaskCompleteEventArgs(FrameControlledTaskExecutionState result) : EventArgs
{
    public FrameControlledTaskExecutionState Result => result;
}

public interface IFrameControlledTaskRunnable
{
    event EventHandler<FrameControlledTaskCompleteEventArgs>? OnComplete;

    string? Subject { get; }

    bool IsCancelled { get; }

    FrameControlledTaskOptions Options { get; }

    FrameControlledTaskExecutionState Run();

    void Cancel();

    void Reset();

    /// <summary>The waits between runs, or null for those of the manager.</summary>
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
