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

        settings.MaxCallsSentBeforeFlood = settings.MaxCallsSentBeforeFlood;
        settings.NormalPrioritySettings = settings.NormalPrioritySettings;
        Assert.Equal(0, changeCount);

        settings.FloodTimeInMilliseconds = 1500;
        Assert.Equal(1, changeCount);
        Assert.Equal(TimeSpan.FromSeconds(1.5), settings.FloodTime);
    }

    [Fact]
    public void InvalidSettingsAreRejectedWithAllReasons()
    {
        var builder = BatchedTrackSettings.DefaultBuilder;
        builder.MaxCallsSentBeforeFlood = -1;
        builder.HighPrioritySettings = null;

        Assert.Null(builder.Build());
        Assert.Equal(2, LoggedMessages.Length);
    }

    [Fact]
    public void EachBuilderHasItsOwnBatcherSettings()
    {
        var first = BatchedTrackSettings.DefaultBuilder;
        var second = BatchedTrackSettings.DefaultBuilder;
        first.NormalPrioritySettings!.MaxBatchSize = 1;

        Assert.Equal(1000, second.NormalPrioritySettings!.MaxBatchSize);
        Assert.Equal(1000, first.HighPrioritySettings!.MaxBatchSize);
    }
}
