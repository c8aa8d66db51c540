using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Records;

/// <summary>Looks at the events of records that are made nine seconds after the beginning of time.</summary>
public abstract class RecordTest : PublisherTestBase
{
    protected RecordTest() => TimeUtil.OverrideDateTimeUtc = DateTime.UnixEpoch.AddSeconds(9);

    /// <summary>The name, version and data of an event.</summary>
    protected static string? Describe(QTrackEvent record) =>
        record.ToTrackEvent() is { } made ? $"{made.EventName} {made.EventVersion} {{{made.SerializeData()}}}" : null;

    protected static void AssertEvents((QTrackEvent Record, string Event)[] cases) =>
        Assert.Equal(cases.Select(c => c.Event), cases.Select(c => Describe(c.Record)));
}
