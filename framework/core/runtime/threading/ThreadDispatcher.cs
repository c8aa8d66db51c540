using System.Diagnostics.CodeAnalysis;
using System.Runtime.ExceptionServices;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.Threading;

/// <summary>Runs actions from any thread on the owner thread, which is the thread that created the dispatcher.</summary>
public class ThreadDispatcher
{
    private static readonly Logger Logger = Logger.Factory.Create<ThreadDispatcher>();
    private static ThreadDispatcher? _globalInstance;

    private readonly Queue<Action> _taskQueue = new();
    private bool _acceptsBlockingCalls = true;
    private bool _isClosed;

    static ThreadDispatcher() => StaticState.OnReset(static () => _globalInstance = null);

    /// <summary>The main thread's dispatcher, or null if another thread requests it before the main thread does.</summary>
    public static ThreadDispatcher? GlobalInstance
    {
        get
        {
            if (_globalInstance == null && MainThread.IsCurrent)
            {
                var broadcaster = NexoPlatformBroadcaster.Initialize();
                if (broadcaster.ThreadDispatcher == null)
                {
                    broadcaster.SetThreadDispatcher(new ThreadDispatcher());
                }

                _globalInstance = broadcaster.ThreadDispatcher;
            }

            return _globalInstance;
        }
    }

    public int OwnerThreadId { get; } = Environment.CurrentManagedThreadId;

    public static void EnsureGlobalInstanceCreatedOnMainThread()
    {
        Logger.Debug("Global Instance has been initialized.");
        _ = GlobalInstance;
    }

    public bool IsOnOwnerThread() => Environment.CurrentManagedThreadId == OwnerThreadId;

    /// <summary>
    /// Runs an action on the owner thread. If called on that thread, runs the action immediately. Otherwise, queues it for the thread's
    /// next frame and returns.
    /// </summary>
    /// <remarks>
    /// After the owner's loop has ended, the action is not run, and <paramref name="onError"/> receives an
    /// <see cref="OperationCanceledException"/>.
    /// </remarks>
    /// <param name="action">The action to run.</param>
    /// <param name="onError">Called with the exception if the action throws. If this is null, the exception is ignored.</param>
    public void RunOnOwnerThreadAsync(Action action, Action<Exception>? onError = null)
    {
        if (IsOnOwnerThread())
        {
            Logger.Debug("Thread is already Owner thread. Calling action immediately.");
            RunWithErrorHandler(action, onError);
            return;
        }

        var isQueued = TryEnqueue(() => RunWithErrorHandler(action, onError), isBlockingCall: false);
        if (isQueued)
        {
            return;
        }

        if (onError == null)
        {
            Logger.Warn("An action from another thread was rejected, because the main loop has ended.");
        }
        else
        {
            onError(CreateLoopEndedException());
        }
    }

    /// <summary>Runs a function on the owner thread, waits for it and returns its value. Throws if the program is quitting.</summary>
    public T RunOnOwnerThread<T>(Func<T> function)
    {
        if (IsOnOwnerThread())
        {
            Logger.Debug("Thread is already Owner thread. Calling action immediately.");
            return function();
        }

        using var task = new CallbackTask<T>(function);
        if (!TryEnqueue(task.Run, isBlockingCall: true))
        {
            throw CreateLoopEndedException();
        }

        return task.WaitForResult();
    }

    /// <summary>Runs all queued actions, including those that are added in the meantime, and returns their number.</summary>
    public int ExecuteTasks()
    {
        if (!IsOnOwnerThread())
        {
            throw new InvalidOperationException("This method should be called on Allocation Thread.");
        }

        var count = 0;
        while (TryDequeue(out var task))
        {
            count++;
            try
            {
                task();
            }
            catch (Exception e)
            {
                Logger.Error("TaskQueue encounter with an exception: {0}", e.Message, e);
            }
        }

        return count;
    }

    /// <summary>
    /// Runs all queued actions, so that no thread keeps waiting for them. Later calls that wait for a value are rejected, while all other
    /// actions are still accepted.
    /// </summary>
    internal void StopBlockingCalls()
    {
        lock (_taskQueue)
        {
            _acceptsBlockingCalls = false;
        }

        ExecuteTasks();
    }

    /// <summary>Runs all queued actions, and rejects any that are added later.</summary>
    internal void Close()
    {
        lock (_taskQueue)
        {
            _acceptsBlockingCalls = false;
            _isClosed = true;
        }

        ExecuteTasks();
    }

    private static OperationCanceledException CreateLoopEndedException() => new("The main loop has ended.");

    private static void RunWithErrorHandler(Action action, Action<Exception>? onError)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            onError?.Invoke(e);
        }
    }

    private bool TryEnqueue(Action task, bool isBlockingCall)
    {
        lock (_taskQueue)
        {
            if (_isClosed || (isBlockingCall && !_acceptsBlockingCalls))
            {
                return false;
            }

            _taskQueue.Enqueue(task);
            return true;
        }
    }

    private bool TryDequeue([NotNullWhen(true)] out Action? task)
    {
        lock (_taskQueue)
        {
            return _taskQueue.TryDequeue(out task);
        }
    }

    /// <summary>A function that runs on the owner thread while another thread waits for its result.</summary>
    private sealed class CallbackTask<T>(Func<T> function) : IDisposable
    {
        private readonly ManualResetEventSlim _completedEvent = new();
        private T? _result;
        private Exception? _exception;

        public void Run()
        {
            try
            {
                _result = function();
            }
            catch (Exception e)
            {
                _exception = e;
            }
            finally
            {
                _completedEvent.Set();
            }
        }

        public T WaitForResult()
        {
            _completedEvent.Wait();
            if (_exception != null)
            {
                ExceptionDispatchInfo.Capture(_exception).Throw();
            }

            return _result!;
        }

        public void Dispose() => _completedEvent.Dispose();
    }
}
