/*
 * Connects the engine's callbacks to one handler per event, a thread dispatcher, a task manager
 * and a queue of late-update actions. Initialize must come first, because OnCreated records the
 * main thread's id that SetThreadDispatcher compares against. Each frame, OnUpdate runs the
 * dispatched work and then the tasks, and OnLateUpdate drains the queued actions. The connection
 * check is a task in the global task manager; setting its handler, pausing and resuming start or
 * stop it. On quit, blocking calls end first, then the quit handler runs, and the dispatcher
 * closes later.
 */
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter.Nexo;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Core.PlatformUtils.Threading;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;

/// <summary>A scene component that forwards the engine's frame, pause, focus and quit events to the framework.</summary>
public sealed class NexoPlatformBroadcaster : Component
{
    private const string ObjectName = "_NexoPlatformBroadcaster";
    private readonly Logger _logger = Logger.Factory.Create<NexoPlatformBroadcaster>();
    /// <summary>
    /// A plain queue without a lock, so actions must be enqueued on the main thread, where
    /// OnLateUpdate drains it.
    /// </summary>
    private readonly Queue<Action> _lateUpdateActions = new();
    private Action? _resumeHandler;
    private Action? _pauseHandler;
    private Action? _gainFocusHandler;
    private Action? _looseFocusHandler;
    private Action? _quitHandler;
    private Action<bool>? _internetAvailabilityHandler;
    private int _mainThreadId;
    private InternetAvailabilityCheckTaskRunnable? _internetAvailabilityCheckTask;

    public ThreadDispatcher? ThreadDispatcher { get; private set; }

    public FrameControlledTaskManager? TaskManager { get; private set; }

    /// <summary>Returns the component. Creates it and its scene object if necessary.</summary>
    public static NexoPlatformBroadcaster Initialize() =>
        (SceneObject.Find(ObjectName) ?? SceneObject.Create(ObjectName)).GetOrAdd<NexoPlatformBroadcaster>();

    /// <summary>
    /// Accepts only a dispatcher owned by the thread that ran OnCreated, because OnUpdate executes
    /// its tasks there. On a mismatch, the previous dispatcher, or null, stays in place.
    /// </summary>
    public void SetThreadDispatcher(ThreadDispatcher dispatcher)
    {
        if (dispatcher.OwnerThreadId != _mainThreadId)
        {
            _logger.Error("ThreadDispatcher owner id and main thread id is not matched. This can cause a lot of errors.");
            return;
        }

        ThreadDispatcher = dispatcher;
    }

    public void SetFrameControlledTaskManager(FrameControlledTaskManager manager) => TaskManager = manager;

    public void SetResumeHandler(Action? handler) => _resumeHandler = handler;

    public void SetPauseHandler(Action? handler) => _pauseHandler = handler;

    public void SetGainFocusHandler(Action? handler) => _gainFocusHandler = handler;

    public void SetLooseFocusHandler(Action? handler) => _looseFocusHandler = handler;

    public void SetQuitHandler(Action? handler) => _quitHandler = handler;

    /// <summary>Sets the handler for connection changes and starts checking the connection. Null stops the checks.</summary>
    public void SetOnInternetAvailabilityHandler(Action<bool>? handler)
    {
        // Must run while the field still holds the old task; once the field is cleared, that task
        // could no longer be removed from the manager.
        StopInternetAvailabilityCheck();
        _internetAvailabilityHandler = handler;
        _internetAvailabilityCheckTask = null;
        if (handler != null)
        {
            _internetAvailabilityCheckTask = new InternetAvailabilityCheckTaskRunnable(this);
            // Reads the handler field when the status arrives instead of capturing the parameter.
            _internetAvailabilityCheckTask.OnStatus += (_, isOnline) => _internetAvailabilityHandler?.Invoke(isOnline);
            StartInternetAvailabilityCheck();
        }
    }

    public void EnqueueLateUpdateAction(Action action) => _lateUpdateActions.Enqueue(action);

    public bool IsInternetReachable() => Reachability.IsOnline;

    /// <summary>
    /// Ends only the connection check; the component and its other handlers stay in place.
    /// </summary>
    public void Dispose() => StopInternetAvailabilityCheck();

    protected override void OnCreated()
    {
        _mainThreadId = Environment.CurrentManagedThreadId;
        Object.KeepAcrossScenes();
    }

    protected override void OnUpdate()
    {
        ThreadDispatcher?.ExecuteTasks();
        TaskManager?.Update(Time.DeltaTime);
    }

    protected override void OnLateUpdate()
    {
        // Actions that are added during this loop run in the next frame.
        for (var remainingCount = _lateUpdateActions.Count; remainingCount > 0; remainingCount--)
        {
            // Dequeued before it runs, so an action that throws is not repeated in the next frame.
            // The catch lets the remaining actions of this frame continue.
            var action = _lateUpdateActions.Dequeue();
            try
            {
                action();
            }
            catch (Exception e)
            {
                _logger.Error("Exception occurred while Late Update Action executing: " + e.Message, e);
            }
        }
    }

    protected override void OnPause(bool paused)
    {
        _logger.Debug("ApplicationPause received: {0}", paused);
        if (paused)
        {
            // The check stops before the pause handler runs, and on resume it restarts only after
            // the resume handler has returned.
            StopInternetAvailabilityCheck();
            _pauseHandler?.Invoke();
        }
        else
        {
            _resumeHandler?.Invoke();
            StartInternetAvailabilityCheck();
        }
    }

    protected override void OnFocus(bool focused)
    {
        _logger.Debug("ApplicationFocus received: {0}", focused);
        (focused ? _gainFocusHandler : _looseFocusHandler)?.Invoke();
    }

    protected override void OnQuit()
    {
        _logger.Debug("Quit Received.");

        // Must happen before the quit handler runs, because a listener may wait for a thread that is blocked until this dispatcher runs its
        // work.
        ThreadDispatcher?.StopBlockingCalls();

        // Posted, so that it runs after the quit handlers of all components. They may still need other threads to finish their work.
        MainThread.Post(() => ThreadDispatcher?.Close());
        _quitHandler?.Invoke();
    }

    private void StartInternetAvailabilityCheck()
    {
        // Prevents the same task from being pushed twice. For example, if the resume handler sets
        // a new connection handler, that call already starts the check, and the start that follows
        // in OnPause does nothing.
        if (_internetAvailabilityCheckTask != null && !FrameControlledTaskManager.GlobalInstance.IsRunning(_internetAvailabilityCheckTask))
        {
            FrameControlledTaskManager.GlobalInstance.Push(_internetAvailabilityCheckTask, nameof(StartInternetAvailabilityCheck));
        }
    }

    private void StopInternetAvailabilityCheck()
    {
        // Keeps the task object after removing it, so that resuming can push the same one again.
        if (_internetAvailabilityCheckTask != null)
        {
            FrameControlledTaskManager.GlobalInstance.Remove(_internetAvailabilityCheckTask);
        }
    }
}
