using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Records;

/// <summary>Base class for tests of the events created from records. The clock is set to nine seconds after the Unix epoch.</summary>
public abstract class RecordTestBase : PublisherTestBase
{
    protected RecordTestBase() => TimeUtil.OverrideDateTimeUtc = DateTime.UnixEpoch.AddSeconds(9);

    /// <summary>Returns the name, version and data of the record's event, or null if the record creates no event.</summary>
    protected static string? Describe(QTrackEvent record) =>
        record.ToTrackEvent() is { } made ? $"{made.EventName} {made.EventVersion} {{{made.SerializeData()}}}" : null;

    protected static void AssertEvents((QTrackEvent Record, string Event)[] cases) =>
        Assert.Equal(cases.Select(c => c.Event), cases.Select(c => Describe(c.Record)));
}
