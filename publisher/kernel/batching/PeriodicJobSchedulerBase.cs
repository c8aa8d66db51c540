using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

public enum PeriodicJobSchedulerState
{
    Stopped = 0,
    Running = 1,
}

public class PeriodicJobSchedulerUpdateEventArgs : EventArgs;

public class PeriodicJobSchedulerSettings
{
    private PeriodicJobSchedulerSettings()
    {
    }

    public TimeSpan Interval { get; set; }

    /// <summary>Validates and creates <see cref="PeriodicJobSchedulerSettings"/>.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        public Builder(PeriodicJobSchedulerSettings settings) => Interval = settings.Interval;

        public TimeSpan Interval { get; set; } = TimeSpan.FromSeconds(60);

        /// <summary>Returns the settings, or null if the interval is not positive.</summary>
        public PeriodicJobSchedulerSettings? Build() =>
            Preconditions.True(Interval > TimeSpan.Zero, "Interval > TimeSpan.Zero")
                ? new PeriodicJobSchedulerSettings { Interval = Interval }
                : null;
    }
}

/// <summary>Raises <see cref="OnUpdate"/> periodically, at most once per interval.</summary>
public abstract class PeriodicJobSchedulerBase : IDisposable
{
    public abstract event EventHandler<PeriodicJobSchedulerUpdateEventArgs>? OnUpdate;

    public abstract TimeSpan Interval { get; set; }

    public abstract PeriodicJobSchedulerState State { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Starts the scheduler. Returns false if the scheduler is already running.</summary>
    /// <param name="initialDelay">The time until the first event, or null to raise the first event at the next heartbeat.</param>
    public abstract bool Start(TimeSpan? initialDelay = null);

    /// <summary>Stops the scheduler. Returns false if the scheduler is not running.</summary>
    public abstract bool Stop();

    protected abstract void Dispose(bool disposing);
}
