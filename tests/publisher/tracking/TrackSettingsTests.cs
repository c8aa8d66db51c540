/*
 * Checks the rules of the tracking settings: when a change is announced, how invalid values are
 * reported, and that default builders share no mutable state.
 */
using Publisher.Tests.Kernel;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking;

public class TrackSettingsTests : PublisherTestBase
{
    [Fact]
    public void SettingsChangedIsRaisedOnlyIfAValueChanges()
    {
        var changeCount = 0;
        var settings = BatchedTrackSettings.DefaultBuilder.Build()!;
        settings.SettingsChanged += (_, _) => changeCount++;

        var sameMaxCalls = settings.MaxCallsSentBeforeFlood;
        var sameBatcherSettings = settings.NormalPrioritySettings;
        // Assigning the current value, whether a number or the same settings object, must not
        // raise the event.
        settings.MaxCallsSentBeforeFlood = sameMaxCalls;
        settings.NormalPrioritySettings = sameBatcherSettings;
        Assert.Equal(0, changeCount);

        settings.FloodTimeInMilliseconds = 1500;
        Assert.Equal(1, changeCount);
        Assert.Equal(TimeSpan.FromSeconds(1.5), settings.FloodTime);
    }

    [Fact]
    public void EachReasonWhySettingsAreInvalidIsLogged()
    {
        var builder = BatchedTrackSettings.DefaultBuilder;
        builder.MaxCallsSentBeforeFlood = -1;
        builder.HighPrioritySettings = null;

        // Validation does not stop at the first problem: Build returns null and logs one message
        // for each, in this order.
        Assert.Null(builder.Build());
        Assert.Collection(
            LoggedMessages,
            static message => Assert.Contains("HighPrioritySettings", message),
            static message => Assert.Contains("MaxCallsSentBeforeFlood >= 0", message));
    }

    [Fact]
    public void EachBuilderAndQueueHasItsOwnBatcherSettings()
    {
        var changedBuilder = BatchedTrackSettings.DefaultBuilder;
        var otherBuilder = BatchedTrackSettings.DefaultBuilder;
        // If the settings object were shared, this 1 would also show up in the other builder or in
        // the high priority queue, which both keep 1000.
        changedBuilder.NormalPrioritySettings!.MaxBatchSize = 1;

        const int DefaultMaxBatchSize = 1000;
        Assert.Equal(DefaultMaxBatchSize, otherBuilder.NormalPrioritySettings!.MaxBatchSize);
        Assert.Equal(DefaultMaxBatchSize, changedBuilder.HighPrioritySettings!.MaxBatchSize);
    }
}
