using System.Text.Json;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

public class EventLoggingTests : BatchedTrackServiceTestBase
{
    private const string FreeData = """{"eventData":{"a":1}}""";

    [Fact]
    public void EachKindOfEventHasItsOwnQueueAndBatchIds()
    {
        using var track = StartService();
        var factory = new JsonTrackCallFactory();
        for (var i = 0; i < 101; i++)
        {
            track.LogEvent(CreateEvent("plain"));
            track.LogBatch([factory.FromString("", "session", TrackCallTag.None)!]);
            track.LogEvent(CreateEvent("free", FreeData, isHighPriority: true));
        }

        track.LogEvent(CreateEvent("urgent", isHighPriority: true));
        AdvanceTime(5);

        Assert.Equal(3, TrackClient.SentBatches.Count);
        AssertBatchIds(TrackClient.SentBatches[0], "plain", eventsPerBatchId: 100);
        AssertBatchIds(TrackClient.SentBatches[1][..^1], "session", eventsPerBatchId: 50);
        AssertBatchIds(TrackClient.SentBatches[2], "free", eventsPerBatchId: 35);
        Assert.Equal("urgent", TrackClient.SentBatches[1][^1].EventName);
        Assert.All(
            TrackClient.SentBatches[1][..^1],
            static sentEvent =>
            {
                Assert.Equal(sentEvent.BatchUuid, sentEvent.TrackCall!.BatchUuid);
                Assert.Equal(sentEvent.BatchIndex, sentEvent.TrackCall.BatchIndex);
            });
    }

    [Fact]
    public void AnEventKeepsThePlayerAndAppLoadIdWithWhichItWasLogged()
    {
        using (var track = StartService())
        {
            track.LogEvents([CreateEvent("a"), CreateEvent("b", """{"playerId":"8","deep":{"appLoadId":1}}""")]);
        }

        SignIn(6);
        using var next = StartService();
        AdvanceTime(5);
        Assert.Equal(
            ["""
            "appLoadId":"-7","playerId":"5"
            """, """
            "playerId":"8","deep":{"appLoadId":1},"appLoadId":"-7"
            """],
            TrackClient.SentBatches[0].Select(e => e.SerializeData()));
    }

    [Fact]
    public void AnEventThatIsLoggedTwiceIsSentTwice()
    {
        using var track = StartService();
        var plain = CreateEvent("a");
        var call = new JsonTrackCallFactory().FromString("", "visit", TrackCallTag.None)!;
        track.LogEvents([plain, plain]);
        track.LogBatch([call, call]);
        AdvanceTime(5);
        Assert.Equal([0, 1, 2, 3], TrackClient.SentBatches[0].Select(e => e.BatchIndex));

        plain.Data!.Put("late", 1);
        Assert.Equal("""
            "appLoadId":"-7","playerId":"5","late":1
            """, plain.SerializeData());
    }

    [Fact]
    public void AnEventThatIsLoggedAgainContainsTheNewPlayer()
    {
        using var track = StartService();
        var opened = CreateEvent("opened", """{"menu":"barn"}""");
        track.LogEvent(opened);
        SignIn(6);
        track.LogEvent(opened);
        AdvanceTime(5);
        Assert.Equal(
            ["""
            "menu":"barn","appLoadId":"-7","playerId":"5"
            """, """
            "menu":"barn","appLoadId":"-7","playerId":"6"
            """],
            TrackClient.SentBatches[0].Select(e => e.SerializeData()));
    }

    [Fact]
    public void TooManyEventsWithinAMinuteAreDropped()
    {
        TrackSettings.MaxCallsQueuedBeforeFlood = 3;
        using var track = StartService();
        track.LogEvents("abcd".Select(name => CreateEvent(name.ToString())));
        Assert.Equal(["d CallsQueuedMaxFloodControl"], TakeRaisedEvents());
        Assert.Equal(["a", "b", "c"], StoredEventNames);

        // If the clock is set back, the limit must not last until the clock has caught up.
        Host.Now -= TimeSpan.FromHours(1);
        track.LogEvent(CreateEvent("e"));
        Host.Now += TimeSpan.FromSeconds(61);
        track.LogEvent(CreateEvent("f"));

        // A flood time of zero disables the limit.
        TrackSettings.FloodTime = TimeSpan.Zero;
        track.LogEvents("ghij".Select(name => CreateEvent(name.ToString())));
        Assert.Empty(RaisedEvents);
    }

    [Theory]
    [InlineData("", "{}", "Track name is null or empty")]
    [InlineData("a", """{"a":{}""", "Track name is null or empty")]
    public void InvalidEventsAreNeverSent(string name, string data, string reason)
    {
        using var track = StartService();
        var invalidEvent = CreateEvent(name, data);
        TakeLoggedMessages();

        Assert.True(track.LogEvent(invalidEvent).Result.IsSuccessful);
        Assert.Equal([reason], LoggedMessages);
        Assert.Empty(StoredEventNames);
    }

    [Fact]
    public void ACallWithInvalidJsonIsRejected()
    {
        using var track = StartService();
        var invalidCall = new JsonTrackCall(new JsonFragment("\"counter\""), "count", TrackCallTag.None);
        Assert.Equal([false, true], track.LogMulti([invalidCall, .. CreateCalls("session")]).Result.CallResults);
        track.LogEvent(new TrackEvent(invalidCall));
        Assert.False(track.LogEconomy(double.NaN, "gold").Result.IsSuccessful);
        Assert.True(track.LogEconomy(1.5, "gold", amount2: double.PositiveInfinity).Result.IsSuccessful);
        AdvanceTime(5);
        Assert.Equal(["economy", "session"], StoredEventNames);
        Assert.All(TrackClient.SentBatches[0], e => JsonDocument.Parse($"{{{e.SerializeData()}}}").Dispose());
    }

    [Fact]
    public void LoggingCompletesImmediatelyAndFailsAfterDisposal()
    {
        var track = StartService();
        Assert.Same(track.LogCount("a"), track.LogCount("b"));
        Assert.Equal("Precondition failed", track.LogCount(null).Result.ErrorInfo!.Message);
        Assert.True(track.LogEvent("space", "name", new Dictionary<string, object?> { ["a"] = 1 }).Result.IsSuccessful);
        Assert.False(track.LogEvent("", "", eventData: null).Result.IsSuccessful);
        Assert.False(track.LogEvent((TrackEventBase?)null).Result.IsSuccessful);
        Assert.Equal([true, false], track.LogMulti(CreateCalls("session", "")).Result.CallResults);
        Assert.Equal([true, false], track.LogBatch(CreateCalls("session", "")).Result.SuccessValue.CallResults.Select(r => r.IsSuccessful));
        Assert.Equal(5, StoredEventNames.Length);

        track.Dispose();
        track.Dispose();
        Assert.Equal("BatchedTrackService is disposed", track.LogCount("a").Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService disposed", track.LogEvents([CreateEvent("a")]).Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService is disposed", track.LogMulti([]).Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService is disposed", track.GetAnalyticsFlow("1").Result.ErrorInfo!.Message);
        Assert.Equal(5, StoredEventNames.Length);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void InvalidCallsAreLoggedIfTheSettingIsEnabled(bool isEnabled)
    {
        TrackSettings.LogInvalidTrackCalls = isEnabled;
        using var track = StartService();
        TrackClient.Factory = new FactoryOfInvalidCalls();
        TakeLoggedMessages();

        Task<Result>[] logged =
        [
            track.LogPerf(PerfMetric.Load, taxonomy: new Taxonomy("a", null, null, null, null)),
            track.LogCount("bread", attribute: ""),
            track.LogAppFriend(AppFriendAction.Add, taxonomy: null, [new Qid(1), new Qid(2)], friendPlayerIds: []),
            track.LogAppFriend(AppFriendAction.Add, taxonomy: null, friendQidList: null),
        ];
        Assert.All(logged, call => Assert.Equal("Precondition failed", call.Result.ErrorInfo!.Message));
        string[] lines =
        [
            "Bad TrackCall in BatchedTrackService.LogPerf:metric=Load,taxonomy=Kingdom = a",
            "Bad TrackCall in BatchedTrackService.LogCount:attribute=",
            "Bad TrackCall in BatchedTrackService.LogAppFriend:action=Add,friendQidList=1,2,friendPlayerIds=",
            "Bad TrackCall logging exception",
        ];
        Assert.Equal(
            isEnabled ? lines : [],
            LoggedMessages.Where(line => line.StartsWith("Bad", StringComparison.Ordinal)).Select(line => line.Split(" (")[0]));
    }

    [Fact]
    public void AServiceWithoutDependenciesDoesNothing()
    {
        using BatchedTrackServiceBase track = new BatchedTrackService(
            null, null, null, null, null, null, null, null, null, null, null, null, null);
        Assert.Null(track.CurrentQid);
        Assert.Null(track.CurrentPlayerId);
        Assert.Null(track.AppLoadId);
        Assert.False(track.LogCount("bread").Result.IsSuccessful);
        Assert.True(track.LogWindowsAdTracking().Result.IsSuccessful);
    }

    [Fact]
    public void AMessageIsLoggedAfterThePlayerHasSignedIn()
    {
        using var track = StartService(isSignedIn: false);
        var logged = track.LogMessage(toQidList: null, "wall");
        Assert.False(logged.IsCompleted);
        SignIn(5);
        Assert.True(logged.Result.IsSuccessful);
        Assert.Equal(["message"], StoredEventNames);
    }

    private static TrackCallBase[] CreateCalls(params string[] types) =>
        Array.ConvertAll(types, type => new JsonTrackCallFactory().FromString("", type, TrackCallTag.None)!);

    /// <summary>
    /// Asserts that all events have the given name, and that they are numbered from 0 again after the given number of events, with a new batch ID.
    /// </summary>
    private static void AssertBatchIds(TrackEventBase[] events, string name, int eventsPerBatchId)
    {
        Assert.All(events, e => Assert.Equal(name, e.EventName));
        Assert.Equal(Enumerable.Range(0, events.Length).Select(i => i % eventsPerBatchId), events.Select(e => e.BatchIndex));
        var expectedBatchIds = (events.Length + eventsPerBatchId - 1) / eventsPerBatchId;
        Assert.Equal(expectedBatchIds, events.DistinctBy(e => e.BatchUuid).Count());
    }

    /// <summary>Creates invalid calls without data for performance, counters and friends.</summary>
    private sealed class FactoryOfInvalidCalls : JsonTrackCallFactory
    {
        public override TrackCallBase CreatePerfTrack(
            PerfMetric metric, int? value, Taxonomy? taxonomy, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) => Invalid();

        public override TrackCallBase CreateCountTrack(
            string? counter,
            long? value,
            Taxonomy? taxonomy,
            string? attribute,
            bool? sampleByUser,
            double? sampleRate,
            DateTime? overrideFromTime,
            string? overrideAppId) => Invalid();

        public override TrackCallBase CreateAppFriendTrack(
            AppFriendAction action, Taxonomy? taxonomy, Qid[]? friendQidList, int? friendGameId, DateTime? clientDeviceTs, Pid[]? friendPlayerIds) =>
            Invalid();

        private static JsonTrackCall Invalid() => new(json: null, "type", TrackCallTag.None);
    }
}
