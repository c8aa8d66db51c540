using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Raises a periodic event, using a heartbeat to check the time.</summary>
/// <remarks>Each interval starts when the previous event is raised, so a late event delays all later ones.</remarks>
public class PeriodicJobScheduler : PeriodicJobSchedulerBase
{
    private readonly IHeartBeat _heartBeat;
    private readonly PeriodicJobSchedulerSettings _settings;
    private PeriodicJobSchedulerState _state;
    private DateTime _intervalStart = DateTime.UnixEpoch;
    private DateTime _lastHeartBeat = DateTime.UnixEpoch;
    private int _isUpdating;
    private volatile bool _isDisposed;

    public PeriodicJobScheduler(IHeartBeat heartBeat, PeriodicJobSchedulerSettings settings)
    {
        _heartBeat = heartBeat;
        _settings = settings;
        var preconditions = default(MultiPreconditions);
        preconditions.NotNull(heartBeat, "heartBeat");
        preconditions.NotNull(settings, "settings");
        preconditions.True(settings?.Interval > TimeSpan.Zero, "settings.Interval > TimeSpan.Zero");

        // With invalid settings, the scheduler behaves as if it had been disposed.
        _isDisposed = !preconditions.IsSuccessful;
    }

    public override event EventHandler<PeriodicJobSchedulerUpdateEventArgs>? OnUpdate;

    public override TimeSpan Interval
    {
        get => IsUsable() ? _settings.Interval : TimeSpan.Zero;
        set
        {
            if (IsUsable() && Preconditions.True(value > TimeSpan.Zero, "value > TimeSpan.Zero"))
            {
                _settings.Interval = value;
            }
        }
    }

    public override PeriodicJobSchedulerState State => IsUsable() ? _state : PeriodicJobSchedulerState.Stopped;

    public override bool Start(TimeSpan? initialDelay = null)
    {
        if (!IsUsable() || _state == PeriodicJobSchedulerState.Running)
        {
            return false;
        }

        _lastHeartBeat = TimeUtil.CurrentDateTime();

        // The first update occurs as soon as the initial delay has passed, without waiting for a whole interval.
        _intervalStart = _lastHeartBeat - _settings.Interval + (initialDelay ?? TimeSpan.Zero);
        _heartBeat.HeartBeat += OnHeartBeat;
        _state = PeriodicJobSchedulerState.Running;
        return true;
    }

    public override bool Stop()
    {
        if (!IsUsable() || _state != PeriodicJobSchedulerState.Running)
        {
            return false;
        }

        _heartBeat.HeartBeat -= OnHeartBeat;
        _state = PeriodicJobSchedulerState.Stopped;
        return true;
    }

    protected override void Dispose(bool disposing)
    {
        if (_isDisposed)
        {
            return;
        }

        _isDisposed = true;
        if (disposing)
        {
            _heartBeat.HeartBeat -= OnHeartBeat;
        }
    }

    private bool IsUsable() => Preconditions.False(_isDisposed, "disposed");

    private void OnHeartBeat()
    {
        if (!IsUsable())
        {
            return;
        }

        var isAlreadyUpdating = Interlocked.Exchange(ref _isUpdating, 1) == 1;
        if (isAlreadyUpdating)
        {
            return;
        }

        var now = TimeUtil.CurrentDateTime();
        if (now < _lastHeartBeat)
        {
            // The system clock was set back. Move the start of the interval as well, or the next event would be late.
            _intervalStart -= _lastHeartBeat - now;
        }

        _lastHeartBeat = now;
        if (now - _intervalStart >= _settings.Interval)
        {
            _intervalStart = now;
            RaiseOnUpdate();
        }

        Volatile.Write(ref _isUpdating, 0);
    }

    private void RaiseOnUpdate()
    {
        if (!Preconditions.False(_isDisposed, "PeriodicJobScheduler was already disposed when calling RaiseOnBatchFlush()"))
        {
            return;
        }

        try
        {
            OnUpdate?.Invoke(this, new PeriodicJobSchedulerUpdateEventArgs());
        }
        catch (Exception e)
        {
            Log<PeriodicJobScheduler>.Error(e, "RaiseOnUpdate() failed");
        }
    }
}
