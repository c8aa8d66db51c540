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
        var call = (JsonTrackCall)Factory.FromString("\"counter\":\"bread\"", "count", "uuid", 3, TrackCallTag.None, isAutoCollected: true);
        var wrapped = new TrackEvent(call);
        Assert.Same(call, wrapped.TrackCall);
        Assert.Same(call.Json, wrapped.Data);
        Assert.Equal("count", wrapped.EventName);
        Assert.Equal("uuid", wrapped.BatchUuid);
        Assert.Equal(3, wrapped.BatchIndex);
        Assert.True(wrapped.IsAutoCollected);
    }

    [Fact]
    public void MalformedDataThrowsAnExceptionWithThePosition() => Assert.Contains(
        "'c' in serialized JSON string at index 4", Assert.Throws<ArgumentException>(() => new TrackEvent("a", "", """{"b":c}""", false)).Message);

    [Theory]
    [InlineData("""{"eventName":"","trackEvent":""}""", "|v2")]
    [InlineData("""{"trackCall":"\"a\":1"}""", "|v1")]
    [InlineData("""{"a":1}""", "count")]
    public void AnInvalidLineIsReadAsAnInvalidEvent(string data, string additional) =>
        Assert.False(new TrackJobSerializer(Factory).Deserialize(data, additional)!.IsValid());
}
