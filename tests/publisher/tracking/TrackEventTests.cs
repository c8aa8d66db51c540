using Publisher.Tests.Kernel;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking;

public class TrackEventTests : PublisherTestBase
{
    private static readonly JsonTrackCallFactory Factory = new();

    [Fact]
    public void AnEventSharesTheDataOfTheCallItWraps()
    {
        var call = (JsonTrackCall)Factory.FromString(
            "\"counter\":\"bread\"", "count", batchUuid: "uuid", batchIndex: 3, TrackCallTag.None, isAutoCollected: true);
        var trackEvent = new TrackEvent(call);
        Assert.Same(call, trackEvent.TrackCall);
        Assert.Same(call.Json, trackEvent.Data);
        Assert.Equal("count", trackEvent.EventName);
        Assert.Equal("uuid", trackEvent.BatchUuid);
        Assert.Equal(3, trackEvent.BatchIndex);
        Assert.True(trackEvent.IsAutoCollected);
    }

    [Fact]
    public void MalformedDataThrowsAnExceptionWithThePosition()
    {
        var exception = Assert.Throws<ArgumentException>(static () => new TrackEvent("name", "", """{"b":c}""", highPriority: false));

        // The index does not count the opening brace.
        Assert.Contains("'c' in serialized JSON string at index 4", exception.Message);
    }

    /// <summary>A stored line consists of the data, a comma, the type of the call if there is one, and the format version.</summary>
    [Theory]

    // An event without a name, and a call without a type.
    [InlineData("""{"eventName":"","trackEvent":""}""", "|v2")]
    [InlineData("""{"trackCall":"\"a\":1"}""", "|v1")]

    // The oldest format, which has no version, does not allow braces around the data.
    [InlineData("""{"a":1}""", "count")]
    public void AnInvalidStoredLineIsReadAsAnInvalidEvent(string data, string typeAndVersion) =>
        Assert.False(new TrackJobSerializer(Factory).Deserialize(data, typeAndVersion)!.IsValid());
}
