/*
 * Checks which events and calls BatchedTrackService accepts, and with which stamps, player and
 * load they reach the server. A test typically starts a service, logs through it and reads Stored
 * for what was kept; after Wait it reads Wire.Sent for what went out. Wire does not answer by
 * itself, so sent events stay in Stored. Several tests run through more than one situation with
 * the same service, so later steps depend on the limits, players and events left by earlier ones.
 */
using System.Text.Json;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

public class IntakeTests : BatchedTrackServiceTest
{
    private const string FreeData = """{"eventData":{"a":1}}""";

    /// <summary>
    /// The 101 events of each kind exceed the limit per batch UUID of their queue: 100 for plain
    /// ones gives two UUIDs, 50 for sessions and 35 for free data give three each.
    /// </summary>
    [Fact]
    public void EachKindOfEventGoesItsOwnWayUnderStampsOfItsOwn()
    {
        using var track = Start();
        var factory = new JsonTrackCallFactory();
        for (var i = 0; i < 101; i++)
        {
            track.LogEvent(Event("plain"));
            track.LogBatch([factory.FromString("", "session", TrackCallTag.None)!]);
            track.LogEvent(Event("free", FreeData, highPriority: true));
        }

        track.LogEvent(Event("urgent", highPriority: true));
        Wait(5);

        Assert.Equal(3, Wire.Sent.Count);
        AssertStamps(Wire.Sent[0], "plain", 100);
        AssertStamps(Wire.Sent[1][..^1], "session", 50);
        AssertStamps(Wire.Sent[2], "free", 35);
        Assert.Equal("urgent", Wire.Sent[1][^1].EventName);
        Assert.All(Wire.Sent[1][..^1], e => Assert.Equal((e.BatchUuid, e.BatchIndex), (e.TrackCall!.BatchUuid, e.TrackCall.BatchIndex)));
    }

    /// <summary>
    /// The first service is disposed before anything is sent, and the second sends its events after
    /// player 6 has signed in. They must still name player 5, or player 8 where the data says so.
    /// </summary>
    [Fact]
    public void AnEventNamesItsPlayerAndLoadOnceAndKeepsThem()
    {
        using (var track = Start())
        {
            track.LogEvents([Event("a"), Event("b", """{"playerId":"8","deep":{"appLoadId":1}}""")]);
        }

        SignIn(6);
        using var next = Start();
        Wait(5);
        // The line breaks next to the quotes are not part of a raw string, so each expected text
        // is a single line. The nested appLoadId does not replace the one at the top level.
        Assert.Equal(
            ["""
            "appLoadId":"-7","playerId":"5"
            """, """
            "playerId":"8","deep":{"appLoadId":1},"appLoadId":"-7"
            """],
            Wire.Sent[0].Select(e => e.SerializeData()));
    }

    [Fact]
    public void AnEventThatIsLoggedTwiceArrivesTwice()
    {
        using var track = Start();
        var plain = Event("a");
        var call = new JsonTrackCallFactory().FromString("", "visit", TrackCallTag.None)!;
        track.LogEvents([plain, plain]);
        track.LogBatch([call, call]);
        Wait(5);
        // One object can hold just one BatchIndex, so four different values mean that the repeated
        // event and call were copied.
        Assert.Equal([0, 1, 2, 3], Wire.Sent[0].Select(e => e.BatchIndex));

        plain.Data!.Put("late", 1);
        Assert.Equal("""
            "appLoadId":"-7","playerId":"5","late":1
            """, plain.SerializeData());
    }

    /// <summary>
    /// The service renews the playerId it added itself, but the event stored first must keep player
    /// 5. The two therefore cannot share their data.
    /// </summary>
    [Fact]
    public void AnEventThatIsLoggedAgainForAnotherPlayerNamesHim()
    {
        using var track = Start();
        var opened = Event("opened", """{"menu":"barn"}""");
        track.LogEvent(opened);
        SignIn(6);
        track.LogEvent(opened);
        Wait(5);
        Assert.Equal(
            ["""
            "menu":"barn","appLoadId":"-7","playerId":"5"
            """, """
            "menu":"barn","appLoadId":"-7","playerId":"6"
            """],
            Wire.Sent[0].Select(e => e.SerializeData()));
    }

    [Fact]
    public void TooManyEventsWithinAMinuteAreRefused()
    {
        Limits.MaxCallsQueuedBeforeFlood = 3;
        using var track = Start();
        track.LogEvents("abcd".Select(name => Event(name.ToString())));
        // TakeTold must also empty the list, because Told is expected to be empty at the end.
        Assert.Equal(["d CallsQueuedMaxFloodControl"], TakeTold());
        Assert.Equal(["a", "b", "c"], Stored);

        // If the clock is set back, the limit must not last until the clock has caught up.
        Host.Now -= TimeSpan.FromHours(1);
        track.LogEvent(Event("e"));
        // At 61 seconds after e, the time is still almost an hour before the first events. Event f
        // would be refused if the limit still counted from then.
        Host.Now += TimeSpan.FromSeconds(61);
        track.LogEvent(Event("f"));
        // The setting is changed while the service runs and must apply to the next event. Without
        // a limit, all four events pass although the maximum is 3.
        Limits.FloodTime = TimeSpan.Zero;
        track.LogEvents("ghij".Select(name => Event(name.ToString())));
        Assert.Empty(Told);
    }

    /// <summary>
    /// The unclosed JSON in the second case costs the event its name, so both cases are logged with
    /// the same reason. The caller still gets a success.
    /// </summary>
    [Theory]
    [InlineData("", "{}", "Track name is null or empty")]
    [InlineData("a", """{"a":{}""", "Track name is null or empty")]
    public void WhatCannotBeReadNeverReachesTheServer(string name, string data, string reason)
    {
        using var track = Start();
        var unfit = Event(name, data);
        TakeLoggedMessages();

        Assert.True(track.LogEvent(unfit).Result.IsSuccessful);
        Assert.Equal([reason], LoggedMessages);
        Assert.Empty(Stored);
    }

    [Fact]
    public void ACallThatWouldSpoilItsWholeBatchIsRefused()
    {
        using var track = Start();
        // A lone string without a colon and value would break the JSON of the whole batch. It is
        // refused both as a bare call and when wrapped in an event.
        var half = new JsonTrackCall(new JsonFragment("\"counter\""), "count", TrackCallTag.None);
        Assert.Equal([false, true], track.LogMulti([half, .. Calls("session")]).Result.CallResults);
        track.LogEvent(new TrackEvent(half));
        Assert.False(track.LogEconomy(double.NaN, "gold").Result.IsSuccessful);
        Assert.True(track.LogEconomy(1.5, "gold", amount2: double.PositiveInfinity).Result.IsSuccessful);
        Wait(5);
        // The session was logged before the economy call, so Stored does not follow the order of
        // logging. Both remain stored after sending because Wire has not answered.
        Assert.Equal(["economy", "session"], Stored);
        Assert.All(Wire.Sent[0], e => JsonDocument.Parse($"{{{e.SerializeData()}}}").Dispose());
    }

    [Fact]
    public void LoggingEndsAtOnceAndWithoutAServiceInAFailure()
    {
        var track = Start();
        Assert.Same(track.LogCount("a"), track.LogCount("b"));
        Assert.Equal("Precondition failed", track.LogCount(null).Result.ErrorInfo!.Message);
        Assert.True(track.LogEvent("space", "name", new Dictionary<string, object?> { ["a"] = 1 }).Result.IsSuccessful);
        Assert.False(track.LogEvent("", "", null).Result.IsSuccessful);
        Assert.False(track.LogEvent((TrackEventBase?)null).Result.IsSuccessful);
        Assert.Equal([true, false], track.LogMulti(Calls("session", "")).Result.CallResults);
        Assert.Equal([true, false], track.LogBatch(Calls("session", "")).Result.SuccessValue.CallResults.Select(r => r.IsSuccessful));
        // Two counts, one named event and two sessions. The number must be the same after
        // disposal, which neither removes stored events nor lets new ones in.
        Assert.Equal(5, Stored.Length);

        track.Dispose();
        track.Dispose();
        Assert.Equal("BatchedTrackService is disposed", track.LogCount("a").Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService disposed", track.LogEvents([Event("a")]).Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService is disposed", track.LogMulti([]).Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService is disposed", track.GetAnalyticsFlow("1").Result.ErrorInfo!.Message);
        Assert.Equal(5, Stored.Length);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACallThatItsFactoryGotWrongIsToldToWhoeverAsks(bool isAsked)
    {
        Limits.LogInvalidTrackCalls = isAsked;
        using var track = Start();
        // The service is already running, so this works only because Wire hands out its current
        // Factory at each request.
        Wire.Factory = new ClumsyFactory();
        TakeLoggedMessages();

        Task<Result>[] logged =
        [
            track.LogPerf(PerfMetric.Load, taxonomy: new Taxonomy("a", null, null, null, null)),
            track.LogCount("bread", attribute: ""),
            track.LogAppFriend(AppFriendAction.Add, null, [new Qid(1), new Qid(2)], friendPlayerIds: []),
            track.LogAppFriend(AppFriendAction.Add, null, null),
        ];
        Assert.All(logged, call => Assert.Equal("Precondition failed", call.Result.ErrorInfo!.Message));
        // A null argument is left out, while an empty one is kept with nothing behind the equals
        // sign. The last call passes null for its list, and formatting it fails.
        string[] lines =
        [
            "Bad TrackCall in BatchedTrackService.LogPerf:metric=Load,taxonomy=Kingdom = a",
            "Bad TrackCall in BatchedTrackService.LogCount:attribute=",
            "Bad TrackCall in BatchedTrackService.LogAppFriend:action=Add,friendQidList=1,2,friendPlayerIds=",
            "Bad TrackCall logging exception",
        ];
        Assert.Equal(isAsked ? lines : [], LoggedMessages.Where(line => line.StartsWith("Bad", StringComparison.Ordinal)).Select(line => line.Split(" (")[0]));
    }

    [Fact]
    public void AServiceThatLacksWhatItNeedsDoesNothing()
    {
        using BatchedTrackServiceBase track = new BatchedTrackService(null, null, null, null, null, null, null, null, null, null, null, null, null);
        Assert.Equal((null, null, null), (track.CurrentQid, track.CurrentPlayerId, track.AppLoadId));
        Assert.False(track.LogCount("bread").Result.IsSuccessful);
        Assert.True(track.LogWindowsAdTracking().Result.IsSuccessful);
    }

    /// <summary>
    /// The task stays open until a player signs in. Result would block if signing in did not
    /// complete it.
    /// </summary>
    [Fact]
    public void AMessageWaitsForThePlayerWhoSendsIt()
    {
        using var track = Start(signedIn: false);
        var logged = track.LogMessage(null, "wall");
        Assert.False(logged.IsCompleted);
        SignIn(5);
        Assert.True(logged.Result.IsSuccessful);
        Assert.Equal(["message"], Stored);
    }

    private static TrackCallBase[] Calls(params string[] types) =>
        Array.ConvertAll(types, type => new JsonTrackCallFactory().FromString("", type, TrackCallTag.None)!);

    private static void AssertStamps(TrackEventBase[] events, string name, int perUuid)
    {
        Assert.All(events, e => Assert.Equal(name, e.EventName));
        Assert.Equal(Enumerable.Range(0, events.Length).Select(i => i % perUuid), events.Select(e => e.BatchIndex));
        // Integer division that rounds up: 101 events with 35 per UUID give 135 / 35 = 3, while
        // exactly 100 with 100 would give 199 / 100 = 1.
        Assert.Equal((events.Length + perUuid - 1) / perUuid, events.DistinctBy(e => e.BatchUuid).Count());
    }

    /// <summary>Creates invalid calls without data for some types.</summary>
    private sealed class ClumsyFactory : JsonTrackCallFactory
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

        private static JsonTrackCall Invalid() => new(null, "type", TrackCallTag.None);
    }
}
