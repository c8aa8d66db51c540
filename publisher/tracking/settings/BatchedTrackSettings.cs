using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// How events are queued and sent. Changes take effect at once, except that another <see cref="BatcherSettings"/> object is not looked at
/// any more once the service is running.
/// </summary>
public partial class BatchedTrackSettings
{
    private readonly bool _isInitialized;

    /// <summary>Settings that are not checked for changes: they never raise <see cref="SettingsChanged"/>.</summary>
    public BatchedTrackSettings(
        BatcherSettings? normalPrioritySettings,
        BatcherSettings? highPrioritySettings,
        BatcherSettings? semiStructuredEventSettings,
        int maxBatchesSentBeforeFlood,
        int maxCallsSentBeforeFlood,
        int maxCallsQueuedBeforeFlood,
        int floodTimeInMilliseconds,
        bool logInvalidTrackCalls)
    {
        var builder = new Builder(
            normalPrioritySettings,
            highPrioritySettings,
            semiStructuredEventSettings,
            maxBatchesSentBeforeFlood,
            maxCallsSentBeforeFlood,
            maxCallsQueuedBeforeFlood,
            TimeSpan.FromMilliseconds(floodTimeInMilliseconds),
            logInvalidTrackCalls,
            enableQtrackTrace: false);
        if (builder.Build() != null)
        {
            Take(builder);
        }
    }

    private BatchedTrackSettings(Builder builder)
    {
        Take(builder);
        _isInitialized = true;
    }

    /// <summary>A setting has another value.</summary>
    public event EventHandler? SettingsChanged;

    /// <summary>A new builder with the usual settings; the caller may change it.</summary>
    public static Builder DefaultBuilder => new(
        UsualBatcher(), UsualBatcher(), UsualBatcher(), 100, 50_000, 50_000, TimeSpan.FromSeconds(60), false, false);

    public BatcherSettings? NormalPrioritySettings
    {
        get;
        set => Set(ref field, value);
    }

    public BatcherSettings? HighPrioritySettings
    {
        get;
        set => Set(ref field, value);
    }

    public BatcherSettings? SemiStructuredEventSettings
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Most batches of a batcher within <see cref="FloodTime"/>; 0 for any number.</summary>
    public int MaxBatchesSentBeforeFlood
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Most events that a batcher sends within <see cref="FloodTime"/>; 0 for any number.</summary>
    public int MaxCallsSentBeforeFlood
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Most events that are logged within <see cref="FloodTime"/>; 0 for any number.</summary>
    public int MaxCallsQueuedBeforeFlood
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>The time over which floods are measured; zero turns the limits off.</summary>
    public TimeSpan FloodTime
    {
        get;
        set => Set(ref field, value);
    }

    public int FloodTimeInMilliseconds
    {
        get => (int)FloodTime.TotalMilliseconds;
        set => FloodTime = TimeSpan.FromMilliseconds(value);
    }

    /// <summary>Whether legacy calls that are refused are logged with their arguments.</summary>
    public bool LogInvalidTrackCalls
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Whether the server is asked to trace the events of this player.</summary>
    public bool EnableQtrackTrace
    {
        get;
        set => Set(ref field, value);
    }

    private static BatcherSettings UsualBatcher() => new(10_000, 1, 1_000, 5, 5, true, 5 * 1024 * 1024);

    private void Take(Builder builder)
    {
        NormalPrioritySettings = builder.NormalPrioritySettings;
        HighPrioritySettings = builder.HighPrioritySettings;
        SemiStructuredEventSettings = builder.SemiStructuredEventSettings;
        MaxBatchesSentBeforeFlood = builder.MaxBatchesSentBeforeFlood;
        MaxCallsSentBeforeFlood = builder.MaxCallsSentBeforeFlood;
        MaxCallsQueuedBeforeFlood = builder.MaxCallsQueuedBeforeFlood;
        FloodTime = builder.FloodTime;
        LogInvalidTrackCalls = builder.LogInvalidTrackCalls;
        EnableQtrackTrace = builder.EnableQtrackTrace;
    }

    private void Set<T>(ref T stored, T value)
    {
        if (EqualityComparer<T>.Default.Equals(stored, value))
        {
            return;
        }

        stored = value;
        if (_isInitialized)
        {
            SettingsChanged.SafeInvoke(Log<BatchedTrackSettings>.Instance, this, EventArgs.Empty);
        }
    }
}
