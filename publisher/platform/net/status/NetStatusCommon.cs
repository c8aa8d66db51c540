using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Stores the network status and raises events when it changes. Derived classes check the connection.</summary>
/// <remarks>Must be used on the main thread.</remarks>
public abstract partial class NetStatusCommon : NetStatusBase
{
    private bool _isOnline;
    private bool _hasPerformedFirstCheck;

    protected NetStatusCommon(NetSettings settings, ThreadDispatcherBase? threadDispatcher)
    {
        if (Preconditions.NotNull(settings, "settings"))
        {
            Settings = settings;
            ThreadDispatcher = threadDispatcher;
        }
    }

    public override event EventHandler? WentOnline;

    public override event EventHandler? WentOffline;

    public override event EventHandler? StatusChanged;

    public override event EventHandler? ConnectionUpdated;

    public override event EventHandler? FirstCheckPerformed;

    public override bool IsOnline
    {
        get => !IsDisposed && _isOnline;
        set
        {
            if (IsDisposed)
            {
                return;
            }

            var hasChanged = value != _isOnline;
            var isFirstCheck = !_hasPerformedFirstCheck;
            _isOnline = value;
            _hasPerformedFirstCheck = true;
            Raise(ConnectionUpdated);
            if (isFirstCheck)
            {
                Raise(FirstCheckPerformed);
            }

            if (hasChanged)
            {
                Log<NetStatusCommon>.Info(value ? "Went online." : "Went offline.");
                Raise(value ? WentOnline : WentOffline);
                Raise(StatusChanged);
            }
        }
    }

    protected NetSettings Settings { get; } = new();

    protected ThreadDispatcherBase? ThreadDispatcher { get; }

    protected bool IsDisposed { get; private set; }

    public abstract Task ActiveCheck();

    public override Task WaitUntilOnline()
    {
        if (IsDisposed || _isOnline)
        {
            return Task.CompletedTask;
        }

        var completionSource = new TaskCompletionSource();
        WentOnline += Finish;
        return completionSource.Task;

        void Finish(object? sender, EventArgs args)
        {
            WentOnline -= Finish;
            completionSource.TrySetResult();
        }
    }

    public override Task RunWhenOnline(Action<bool> action, TimeSpan timeout) => IsDisposed
        ? Task.CompletedTask
        : WaitUntilOnline().CallbackWithTimeout((_, isTimedOut) => action(!isTimedOut), timeout, ThreadDispatcher);

    public override Task WaitForFirstCheck()
    {
        if (IsDisposed || _hasPerformedFirstCheck)
        {
            return Task.CompletedTask;
        }

        var completionSource = new TaskCompletionSource();
        FirstCheckPerformed += Finish;
        return completionSource.Task;

        void Finish(object? sender, EventArgs args)
        {
            FirstCheckPerformed -= Finish;
            completionSource.TrySetResult();
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (IsDisposed)
        {
            return;
        }

        IsDisposed = true;
        if (disposing)
        {
            Log<NetStatusCommon>.Trace("Setting flag to STOP periodic check.");
            StopPeriodicCheck();
        }
    }

    private void Raise(EventHandler? subscribers) => subscribers.SafeInvoke(Log<NetStatusCommon>.Instance, this, EventArgs.Empty);
}
