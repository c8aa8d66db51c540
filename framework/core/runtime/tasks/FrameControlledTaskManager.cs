using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

/// <summary>
/// Runs small tasks that are retried, polled or repeated, without threads or timers. Each call to <see cref="Update"/> is one step.
/// </summary>
/// <remarks>An instance must be used only on the thread that updates it.</remarks>
public class FrameControlledTaskManager(long[]? iteratorThresholdList = null)
{
    private static readonly Logger Logger = Logger.Factory.Create<FrameControlledTaskManager>();
    private static FrameControlledTaskManager? _globalInstance;

    private readonly List<FrameControlledTaskExecutionContext> _taskExecutionPendingList = [];
    private readonly List<FrameControlledTaskExecutionContext> _currentStepTasks = [];
    private bool _canJoinCurrentStep;

    static FrameControlledTaskManager() => StaticState.OnReset(static () => _globalInstance = null);

    public static FrameControlledTaskManager GlobalInstance
    {
        get
        {
            if (_globalInstance == null)
            {
                var broadcaster = NexoPlatformBroadcaster.Initialize();
                if (broadcaster.TaskManager == null)
                {
                    broadcaster.SetFrameControlledTaskManager(new FrameControlledTaskManager());
                }

                _globalInstance = broadcaster.TaskManager!;
            }

            return _globalInstance;
        }
    }

    public int Count => _taskExecutionPendingList.Count;

    public bool IsEmpty => _taskExecutionPendingList.Count == 0;

    public static void EnsureGlobalInstanceCreatedOnMainThread()
    {
        Logger.Debug("Global Instance has been initialized.");
        _ = GlobalInstance;
    }

    /// <summary>Adds a task, which is due immediately, or after a delay if the options specify one.</summary>
    /// <param name="subject">The name of the task in the log, in addition to the caller's method.</param>
    /// <param name="task">The function to run.</param>
    /// <param name="options">
    /// Specify whether the first run is delayed, whether delays are in seconds, and whether an error removes the task.
    /// </param>
    /// <param name="methodName">The name of the caller's method.</param>
    public void Push(string? subject, FrameControlledTaskDelegate? task, FrameControlledTaskOptions options, string methodName)
    {
        if (task == null)
        {
            Logger.Error("Task execution function cannot be null.");
            return;
        }

        var name = BuildTaskName(subject, methodName);
        Add(new FrameControlledTaskExecutionContext(name, task, runnable: null, options, iteratorThresholdList));
    }

    public void Push(IFrameControlledTaskRunnable? runnable, string methodName)
    {
        if (runnable == null)
        {
            Logger.Error("Task execution function cannot be null.");
            return;
        }

        var name = BuildTaskName(runnable.Subject, methodName);
        var delays = runnable.GetIteratorThresholdList() ?? iteratorThresholdList;
        Add(new FrameControlledTaskExecutionContext(name, task: null, runnable, runnable.Options, delays));
    }

    /// <summary>Removes the most recently added entry for a task, without raising its completion event.</summary>
    public void Remove(IFrameControlledTaskRunnable runnable) => Remove(_taskExecutionPendingList.FindLast(c => c.Is(runnable)));

    public void Remove(FrameControlledTaskDelegate task) => Remove(_taskExecutionPendingList.FindLast(c => c.Is(task)));

    public bool IsRunning(IFrameControlledTaskRunnable runnable) => _taskExecutionPendingList.Exists(c => c.Is(runnable));

    public bool IsRunning(FrameControlledTaskDelegate task) => _taskExecutionPendingList.Exists(c => c.Is(task));

    public void Clear()
    {
        Logger.Debug("Task list cleared.");
        _taskExecutionPendingList.ForEach(static c => c.IsRemoved = true);
        _taskExecutionPendingList.Clear();
    }

    /// <summary>Runs one step. All tasks that are due run in the order in which they were added.</summary>
    /// <param name="deltaTime">The time since the previous step in seconds.</param>
    public void Update(float deltaTime)
    {
        if (_taskExecutionPendingList.Count == 0 || _currentStepTasks.Count > 0)
        {
            return;
        }

        // Tasks that are added during this step also run in it. Tasks that those tasks add in turn wait for the next step, because a chain
        // of tasks could otherwise keep this step from ending.
        _currentStepTasks.AddRange(_taskExecutionPendingList);
        var initialCount = _currentStepTasks.Count;
        _canJoinCurrentStep = true;
        RunTasks(startIndex: 0, deltaTime);
        _canJoinCurrentStep = false;
        RunTasks(initialCount, deltaTime);
        _currentStepTasks.Clear();
    }

    private static string BuildTaskName(string? subject, string methodName) =>
        $"{(string.IsNullOrEmpty(subject) ? "Undefined Subject" : subject)} [{methodName}]";

    private void Add(FrameControlledTaskExecutionContext task)
    {
        Logger.Debug("Task '{0}' pushed.", task.Name);
        _taskExecutionPendingList.Add(task);
        if (_canJoinCurrentStep)
        {
            _currentStepTasks.Add(task);
        }
    }

    private void Remove(FrameControlledTaskExecutionContext? task)
    {
        if (task != null)
        {
            task.IsRemoved = true;
            _taskExecutionPendingList.Remove(task);
        }
    }

    private void RunTasks(int startIndex, float deltaTime)
    {
        var count = _currentStepTasks.Count;
        for (var i = startIndex; i < count; i++)
        {
            var task = _currentStepTasks[i];
            if (task.IsRemoved)
            {
                continue;
            }

            task.BeginStep(deltaTime);
            ExecuteIfDue(task);
            task.EndStep();
        }
    }

    private void ExecuteIfDue(FrameControlledTaskExecutionContext task)
    {
        try
        {
            if (task.IsCancelled)
            {
                Remove(task);
                return;
            }

            if (!task.ShouldExecute())
            {
                return;
            }

            switch (task.Run())
            {
                case FrameControlledTaskExecutionState.Retry or FrameControlledTaskExecutionState.Recurring:
                    // Runs again after the next delay in the task's list. A task in progress repeats its current delay.
                    task.Reschedule(nextIteration: true);
                    break;
                case FrameControlledTaskExecutionState.InProgress:
                    task.Reschedule(nextIteration: false);
                    break;
                case FrameControlledTaskExecutionState.Done:
                    Remove(task);
                    break;
                case FrameControlledTaskExecutionState.Error:
                    HandleTaskError(task, exception: null);
                    break;
            }
        }
        catch (Exception e)
        {
            HandleTaskError(task, e);
        }
    }

    private void HandleTaskError(FrameControlledTaskExecutionContext task, Exception? exception)
    {
        var isRemoved = task.Options.HasFlag(FrameControlledTaskOptions.RemoveOnError);
        if (exception != null)
        {
            Logger.Error(
                "Task '{0}' failure with an exception.{1}",
                task.Name,
                isRemoved ? " It will be removed from the task list." : "",
                exception);
        }
        else
        {
            Logger.Error("Task '{0}' failure with an error during the execution. ", task.Name);
        }

        if (isRemoved)
        {
            Remove(task);
        }
    }
}
