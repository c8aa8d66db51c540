/*
 * Collects the values for BatchedTrackSettings and checks them before creating an instance.
 * Callers start from nothing, from explicit values or from existing settings, change the
 * properties freely, and then call Build. Nothing is checked before that, so a builder may hold
 * invalid values for a while. The public constructor of BatchedTrackSettings also calls Build, but
 * only to see whether it returns null, and then copies from the builder itself; Build must
 * therefore leave the builder unchanged.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

public partial class BatchedTrackSettings
{
    /// <summary>Builds and validates the settings.</summary>
    public class Builder
    {
        /// <summary>
        /// Leaves the three batcher settings null, so Build returns null until they have been set.
        /// The limits and the flood time start at 0, which is valid.
        /// </summary>
        public Builder()
        {
        }

        public Builder(
            BatcherSettings? normalPrioritySettings,
            BatcherSettings? highPrioritySettings,
            BatcherSettings? semiStructuredEventSettings,
            int maxBatchesSentBeforeFlood,
            int maxCallsSentBeforeFlood,
            int maxCallsQueuedBeforeFlood,
            TimeSpan floodTime,
            bool logInvalidTrackCalls,
            bool enableQtrackTrace)
        {
            NormalPrioritySettings = normalPrioritySettings;
            HighPrioritySettings = highPrioritySettings;
            SemiStructuredEventSettings = semiStructuredEventSettings;
            MaxBatchesSentBeforeFlood = maxBatchesSentBeforeFlood;
            MaxCallsSentBeforeFlood = maxCallsSentBeforeFlood;
            MaxCallsQueuedBeforeFlood = maxCallsQueuedBeforeFlood;
            FloodTime = floodTime;
            LogInvalidTrackCalls = logInvalidTrackCalls;
            EnableQtrackTrace = enableQtrackTrace;
        }

        /// <summary>
        /// Creates a builder that starts with the values of existing settings. The <see cref="BatcherSettings"/> objects are shared, not
        /// copied.
        /// </summary>
        public Builder(BatchedTrackSettings settings)
            : this(
                settings.NormalPrioritySettings,
                settings.HighPrioritySettings,
                settings.SemiStructuredEventSettings,
                settings.MaxBatchesSentBeforeFlood,
                settings.MaxCallsSentBeforeFlood,
                settings.MaxCallsQueuedBeforeFlood,
                settings.FloodTime,
                settings.LogInvalidTrackCalls,
                settings.EnableQtrackTrace)
        {
        }

        public BatcherSettings? NormalPrioritySettings { get; set; }

        public BatcherSettings? HighPrioritySettings { get; set; }

        public BatcherSettings? SemiStructuredEventSettings { get; set; }

        public int MaxBatchesSentBeforeFlood { get; set; }

        public int MaxCallsSentBeforeFlood { get; set; }

        public int MaxCallsQueuedBeforeFlood { get; set; }

        public TimeSpan FloodTime { get; set; }

        public bool LogInvalidTrackCalls { get; set; }

        public bool EnableQtrackTrace { get; set; }

        /// <summary>Returns the settings, or null if a value is invalid.</summary>
        public BatchedTrackSettings? Build()
        {
            // Each check runs even if an earlier one has failed, and the combined outcome is read
            // once at the end.
            var preconditions = default(MultiPreconditions);
            preconditions.NotNull(NormalPrioritySettings, nameof(NormalPrioritySettings));
            preconditions.NotNull(HighPrioritySettings, nameof(HighPrioritySettings));
            preconditions.NotNull(SemiStructuredEventSettings, nameof(SemiStructuredEventSettings));
            // Zero passes, because it means no limit; -1 makes Build return null.
            preconditions.True(MaxBatchesSentBeforeFlood >= 0, "MaxBatchesSentBeforeFlood >= 0");
            preconditions.True(MaxCallsSentBeforeFlood >= 0, "MaxCallsSentBeforeFlood >= 0");
            preconditions.True(MaxCallsQueuedBeforeFlood >= 0, "MaxCallsQueuedBeforeFlood >= 0");
            // Fractions count too: -1 ms is -0.001 seconds and is rejected.
            preconditions.True(FloodTime.TotalSeconds >= 0, "FloodTime.TotalSeconds >= 0");
            // The private constructor copies the values before it turns on change notifications,
            // so only later changes raise SettingsChanged.
            return preconditions.IsSuccessful ? new BatchedTrackSettings(this) : null;
        }
    }
}
