using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Specifies how events are queued and sent.</summary>
/// <remarks>
/// A running service applies changes immediately. However, if a <see cref="BatcherSettings"/> object is replaced, the service keeps using
/// the old object.
/// </remarks>
public partial class BatchedTrackSettings
{
    private readonly bool _isInitialized;

    /// <summary>Creates settings that never raise <see cref="SettingsChanged"/>.</summary>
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
            CopyFrom(builder);
        }
    }

    private BatchedTrackSettings(Builder builder)
    {
        CopyFrom(builder);
        _isInitialized = true;
    }

    /// <summary>Raised when the value of a setting has changed.</summary>
    public event EventHandler? SettingsChanged;

    /// <summary>A new builder with the default settings.</summary>
    public static Builder DefaultBuilder => new(
        normalPrioritySettings: CreateDefaultBatcherSettings(),
        highPrioritySettings: CreateDefaultBatcherSettings(),
        semiStructuredEventSettings: CreateDefaultBatcherSettings(),
        maxBatchesSentBeforeFlood: 100,
        maxCallsSentBeforeFlood: 50_000,
        maxCallsQueuedBeforeFlood: 50_000,
        floodTime: TimeSpan.FromSeconds(60),
        logInvalidTrackCalls: false,
        enableQtrackTrace: false);

    public BatcherSettings? NormalPrioritySettings
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    public BatcherSettings? HighPrioritySettings
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    public BatcherSettings? SemiStructuredEventSettings
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    /// <summary>The maximum number of batches sent within <see cref="FloodTime"/>, or 0 for no limit.</summary>
    public int MaxBatchesSentBeforeFlood
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    /// <summary>The maximum number of events sent within <see cref="FloodTime"/>, or 0 for no limit.</summary>
    public int MaxCallsSentBeforeFlood
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    /// <summary>The maximum number of events queued within <see cref="FloodTime"/>, or 0 for no limit.</summary>
    public int MaxCallsQueuedBeforeFlood
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    /// <summary>The period for which the numbers of batches and events are limited. Zero disables the limits.</summary>
    public TimeSpan FloodTime
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    public int FloodTimeInMilliseconds
    {
        get => (int)FloodTime.TotalMilliseconds;
        set => FloodTime = TimeSpan.FromMilliseconds(value);
    }

    /// <summary>Whether to log invalid track calls with their arguments.</summary>
    public bool LogInvalidTrackCalls
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    /// <summary>Whether to ask the server to log the player's events, so that they can be traced.</summary>
    public bool EnableQtrackTrace
    {
        get;
        set => SetAndNotify(ref field, value);
    }

    private static BatcherSettings CreateDefaultBatcherSettings() => new(
        maxQueuedJobs: 10_000,
        maxConcurrentBatches: 1,
        maxBatchSize: 1_000,
        interval: 5,
        maxRetries: 5,
        resetTimerOnNewBatch: true,
        maxStorageUsage: 5 * 1024 * 1024);

    private void CopyFrom(Builder builder)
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

    private void SetAndNotify<T>(ref T currentValue, T value)
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, value))
        {
            return;
        }

        currentValue = value;
        if (_isInitialized)
        {
            SettingsChanged.SafeInvoke(Log<BatchedTrackSettings>.Instance, this, EventArgs.Empty);
        }
    }
}
