using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Publisher.Tests.Tracking.Records;

/// <summary>
/// Base class for tests of the events created from records. The clock is set to nine seconds after the Unix epoch, so the current time is 9
/// in seconds and 9000 in milliseconds.
/// </summary>
public abstract class RecordTestBase : PublisherTestBase
{
    protected RecordTestBase() => TimeUtil.OverrideDateTimeUtc = DateTime.UnixEpoch.AddSeconds(9);

    /// <summary>Returns the name, version and data of the record's event, or null if the record creates no event.</summary>
    protected static string? DescribeEvent(QTrackEvent record)
    {
        var trackEvent = record.ToTrackEvent();
        return trackEvent == null ? null : $"{trackEvent.EventName} {trackEvent.EventVersion} {{{trackEvent.SerializeData()}}}";
    }

    /// <summary>Asserts that each record creates the expected event.</summary>
    /// <param name="examples">The records with the name, version and data of their events, in which line breaks are ignored.</param>
    protected static void AssertEvents((QTrackEvent Record, string ExpectedEvent)[] examples) => Assert.All(
        examples, static example => Assert.Equal(example.ExpectedEvent.ReplaceLineEndings(""), DescribeEvent(example.Record)));
}
