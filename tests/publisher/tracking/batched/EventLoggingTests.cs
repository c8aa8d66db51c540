/*
 * Checks how BatchedTrackService takes in events and calls: what it stores, drops or refuses, and
 * which batch ID, index, player and app load ID an accepted event carries. A test typically starts
 * a service with the help of the base class and logs through it. It then looks at the returned
 * results and StoredEventNames, or advances the clock by BatchInterval and reads what TrackClient
 * recorded in SentBatches. Logging only stores an event, so the clock has to move before
 * SentBatches is read.
 */
using System.Text.Json;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

public class EventLoggingTests : BatchedTrackServiceTestBase
{
    /// <summary>The data of a semi-structured event, which contains a JSON object of any structure.</summary>
    private const string SemiStructuredData = """{"eventData":{"a":1}}""";

    /// <summary>
    /// Logs 101 events of each kind in turn. Their indices can only count up without gaps if each
    /// queue has a counter of its own, because a shared one would also advance for the other kinds.
    /// </summary>
    [Fact]
    public void EachKindOfEventHasItsOwnQueueAndBatchIds()
    {
        using var trackService = StartService();

        // Enough events to need a second batch ID in each queue.
        const int EventCountPerQueue = 101;
        for (var i = 0; i < EventCountPerQueue; i++)
        {
            trackService.LogEvent(CreateEvent("normal"));
            trackService.LogBatch(CreateCalls("session"));
            // The eventData object decides the queue here, not the high priority: these events
            // must arrive in the third batch, not among the session calls.
            trackService.LogEvent(CreateEvent("semi-structured", SemiStructuredData, isHighPriority: true));
        }

        trackService.LogEvent(CreateEvent("urgent", isHighPriority: true));
        AdvanceTime(BatchInterval);

        Assert.Equal(3, TrackClient.SentBatches.Count);
        var normalEvents = TrackClient.SentBatches[0];
        var highPriorityEvents = TrackClient.SentBatches[1];
        var semiStructuredEvents = TrackClient.SentBatches[2];

        // Each queue has its own limit for the number of events with the same batch ID.
        AssertBatchIds(normalEvents, "normal", eventsPerBatchId: 100);
        AssertBatchIds(semiStructuredEvents, "semi-structured", eventsPerBatchId: 35);

        // Session calls have high priority.
        var sessionEvents = highPriorityEvents[..^1];
        AssertBatchIds(sessionEvents, "session", eventsPerBatchId: 50);
        Assert.Equal("urgent", highPriorityEvents[^1].EventName);

        // The calls have the same batch IDs as the events that wrap them.
        Assert.All(
            sessionEvents,
            static sessionEvent =>
            {
                Assert.Equal(sessionEvent.BatchUuid, sessionEvent.TrackCall!.BatchUuid);
                Assert.Equal(sessionEvent.BatchIndex, sessionEvent.TrackCall.BatchIndex);
            });
    }

    /// <summary>
    /// The first service only stores the events, and a second one sends them after another player
    /// has signed in. The IDs must therefore be added when an event is logged, not when it is sent.
    /// </summary>
    [Fact]
    public void AnEventKeepsThePlayerAndAppLoadIdWithWhichItWasLogged()
    {
        using (var trackService = StartService())
        {
            // Event b brings its own playerId, which must survive. Its appLoadId is nested in
            // another object and does not count, so the service still adds one at the top level.
            trackService.LogEvents([CreateEvent("a"), CreateEvent("b", """{"playerId":"8","deep":{"appLoadId":1}}""")]);
        }

        SignIn(OtherPlayerId);
        using var restartedService = StartService();
        AdvanceTime(BatchInterval);
        // SerializeData returns the members without the outer braces. Missing IDs are appended
        // behind the existing members, appLoadId before playerId.
        Assert.Equal(
            [
                $"\"appLoadId\":\"{AppLoadId}\",\"playerId\":\"{PlayerId}\"",
                $"\"playerId\":\"8\",\"deep\":{{\"appLoadId\":1}},\"appLoadId\":\"{AppLoadId}\"",
            ],
            TrackClient.SentBatches[0].Select(static sentEvent => sentEvent.SerializeData()));
    }

    /// <summary>
    /// An event object holds one BatchIndex. If the same object were queued twice, both places
    /// would show the same index, so four different indices prove that repeated events and calls
    /// become separate events.
    /// </summary>
    [Fact]
    public void AnEventThatIsLoggedTwiceIsSentTwice()
    {
        using var trackService = StartService();
        var plainEvent = CreateEvent("a");
        var call = CreateCalls("visit").Single();
        trackService.LogEvents([plainEvent, plainEvent]);
        trackService.LogBatch([call, call]);
        AdvanceTime(BatchInterval);
        Assert.Equal([0, 1, 2, 3], TrackClient.SentBatches[0].Select(static sentEvent => sentEvent.BatchIndex));
    }

    [Fact]
    public void DataCanBeAddedToAnEventThatHasBeenSent()
    {
        using var trackService = StartService();
        var trackEvent = CreateEvent("a");

        // The service copies the event when it is logged for the second time.
        trackService.LogEvents([trackEvent, trackEvent]);
        AdvanceTime(BatchInterval);

        trackEvent.Data!.Put("late", 1);
        // The IDs are in the caller's own object, so the service adds them to the event it
        // receives and not just to a copy.
        Assert.Equal($"\"appLoadId\":\"{AppLoadId}\",\"playerId\":\"{PlayerId}\",\"late\":1", trackEvent.SerializeData());
    }

    /// <summary>
    /// The playerId that the service added at the first logging is replaced at the second, unlike
    /// one that the caller supplied. The event stored first must not change with it, although both
    /// come from the same object.
    /// </summary>
    [Fact]
    public void AnEventThatIsLoggedAgainContainsTheNewPlayer()
    {
        using var trackService = StartService();
        var openedEvent = CreateEvent("opened", """{"menu":"barn"}""");
        trackService.LogEvent(openedEvent);
        SignIn(OtherPlayerId);
        trackService.LogEvent(openedEvent);
        AdvanceTime(BatchInterval);
        Assert.Equal(
            [
                $"\"menu\":\"barn\",\"appLoadId\":\"{AppLoadId}\",\"playerId\":\"{PlayerId}\"",
                $"\"menu\":\"barn\",\"appLoadId\":\"{AppLoadId}\",\"playerId\":\"{OtherPlayerId}\"",
            ],
            TrackClient.SentBatches[0].Select(static sentEvent => sentEvent.SerializeData()));
    }

    /// <summary>
    /// With a limit of 3, events a to c are stored and d is dropped with a flood event in its name.
    /// All four come from a single LogEvents call, so the limit counts events, not calls.
    /// </summary>
    [Fact]
    public void TooManyEventsWithinAMinuteAreDropped()
    {
        TrackSettings.MaxCallsQueuedBeforeFlood = 3;
        using var trackService = StartService();
        LogEventsWithNames(trackService, "a", "b", "c", "d");
        Assert.Equal(["d CallsQueuedMaxFloodControl"], TakeRaisedEvents());
        Assert.Equal(["a", "b", "c"], StoredEventNames);
    }

    /// <summary>
    /// The events a, b and c use up the limit of 3. After the clock has gone back an hour, d must
    /// be accepted at once.
    /// </summary>
    [Fact]
    public void EventsAreAcceptedAgainIfTheClockIsSetBack()
    {
        TrackSettings.MaxCallsQueuedBeforeFlood = 3;
        using var trackService = StartService();
        LogEventsWithNames(trackService, "a", "b", "c");

        // The limit must not last until the clock has caught up.
        Host.Now -= TimeSpan.FromHours(1);
        LogEventsWithNames(trackService, "d");
        // This is just over one flood time after d. Event e must be accepted here too, so the
        // period may not still be measured from the time before the setback.
        Host.Now += TrackSettings.FloodTime + TimeSpan.FromSeconds(1);
        LogEventsWithNames(trackService, "e");
        Assert.Empty(RaisedEvents);
    }

    [Fact]
    public void AFloodTimeOfZeroDisablesTheLimit()
    {
        TrackSettings.MaxCallsQueuedBeforeFlood = 3;
        // Zero switches the limit off instead of dropping everything: d is the fourth event with a
        // limit of 3, yet no flood event is raised.
        TrackSettings.FloodTime = TimeSpan.Zero;
        using var trackService = StartService();
        LogEventsWithNames(trackService, "a", "b", "c", "d");
        Assert.Empty(RaisedEvents);
    }

    [Theory]
    [InlineData("", "{}")]
    [InlineData("a", """{"unclosed":{}""")]
    public void InvalidEventsAreNotStored(string name, string data)
    {
        using var trackService = StartService();
        var invalidEvent = CreateEvent(name, data);

        // Only the messages of the service matter, not those about the creation of the event.
        TakeLoggedMessages();
        // The caller sees a success even though the event is discarded. Only the log tells the
        // reason.
        Assert.True(trackService.LogEvent(invalidEvent).Result.IsSuccessful);

        // An event with invalid data has no name either.
        Assert.Equal(["Track name is null or empty"], LoggedMessages);
        Assert.Empty(StoredEventNames);
    }

    [Fact]
    public void ACallWithInvalidJsonIsRejected()
    {
        using var trackService = StartService();
        // A string on its own is no member of a JSON object, because the colon and the value are
        // missing. Placed among other members, it would make the whole object invalid.
        var invalidCall = new JsonTrackCall(new JsonFragment("\"counter\""), "count", TrackCallTag.None);
        Assert.Equal([false, true], trackService.LogMulti([invalidCall, .. CreateCalls("session")]).Result.CallResults);
        trackService.LogEvent(new TrackEvent(invalidCall));
        Assert.Equal(["session"], StoredEventNames);
    }

    /// <summary>
    /// JSON has no NaN or infinity. A required amount with such a value fails the call, while an
    /// optional one is left out and the rest is sent.
    /// </summary>
    [Fact]
    public void NumbersThatJsonCannotRepresentAreOmittedOrRejected()
    {
        using var trackService = StartService();
        Assert.False(trackService.LogEconomy(double.NaN, "gold").Result.IsSuccessful);
        Assert.True(trackService.LogEconomy(1.5, "gold", amount2: double.PositiveInfinity).Result.IsSuccessful);
        AdvanceTime(BatchInterval);

        var economyData = TrackClient.SentBatches[0].Single().SerializeData();
        Assert.DoesNotContain("amount2", economyData);

        // Parsing throws an exception if the JSON is invalid.
        JsonDocument.Parse($"{{{economyData}}}").Dispose();
    }

    /// <summary>
    /// The result is known as soon as an event is stored or refused, so reading Result does not
    /// wait for the server, which never responds in this test.
    /// </summary>
    [Fact]
    public void LoggingCompletesImmediately()
    {
        using var trackService = StartService();

        // All successful calls return the same completed task.
        Assert.Same(trackService.LogCount("a"), trackService.LogCount("b"));
        Assert.True(trackService.LogEvent("space", "name", new Dictionary<string, object?> { ["a"] = 1 }).Result.IsSuccessful);

        // A call without a type is invalid.
        Assert.Equal([true, false], trackService.LogMulti(CreateCalls("session", "")).Result.CallResults);
        var batchResult = trackService.LogBatch(CreateCalls("session", "")).Result.SuccessValue;
        Assert.Equal([true, false], batchResult.CallResults.Select(static callResult => callResult.IsSuccessful));
        Assert.Equal(["count", "count", "name", "session", "session"], StoredEventNames);
    }

    [Fact]
    public void LoggingFailsIfArgumentsAreMissing()
    {
        using var trackService = StartService();
        Assert.Equal("Precondition failed", trackService.LogCount(counter: null).Result.ErrorInfo!.Message);
        Assert.False(trackService.LogEvent(eventNamespace: "", eventName: "", eventData: null).Result.IsSuccessful);
        // The cast chooses the overload, because LogEvent also accepts records and a bare null
        // would not tell them apart.
        Assert.False(trackService.LogEvent((TrackEventBase?)null).Result.IsSuccessful);
        Assert.Empty(StoredEventNames);
    }

    /// <summary>
    /// A dictionary that contains itself has no finite JSON form. The resulting exception must be
    /// caught and handed over in ErrorInfo, both for the custom data of a record and for data
    /// passed directly.
    /// </summary>
    [Fact]
    public void LoggingFailsIfTheDataCannotBeConvertedToJson()
    {
        using var trackService = StartService();
        var data = new Dictionary<string, object?>();
        data["itself"] = data;
        var record = new QTrackGameEconomy();
        record.SetCustomData("space", data);
        Assert.NotNull(trackService.LogEvent(record).Result.ErrorInfo!.Exception);
        Assert.NotNull(trackService.LogEvent("space", "name", data).Result.ErrorInfo!.Exception);
        Assert.Empty(StoredEventNames);
    }

    [Fact]
    public void LoggingFailsAfterDisposal()
    {
        var trackService = StartService();
        trackService.Dispose();
        trackService.Dispose();
        Assert.Equal("BatchedTrackService is disposed", trackService.LogCount("a").Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService disposed", trackService.LogEvents([CreateEvent("a")]).Result.ErrorInfo!.Message);
        // Even an empty list is refused, so disposal matters before any of the calls is looked at.
        Assert.Equal("BatchedTrackService is disposed", trackService.LogMulti([]).Result.ErrorInfo!.Message);
        Assert.Equal("BatchedTrackService is disposed", trackService.GetAnalyticsFlow("1").Result.ErrorInfo!.Message);
        Assert.Empty(StoredEventNames);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void InvalidCallsAreLoggedIfTheSettingIsEnabled(bool isEnabled)
    {
        TrackSettings.LogInvalidTrackCalls = isEnabled;
        using var trackService = StartService();
        // The client returns its current Factory at each request, so the swap takes effect
        // although the service has already started.
        TrackClient.Factory = new FactoryOfInvalidCalls();
        TakeLoggedMessages();

        Task<Result>[] results =
        [
            trackService.LogPerf(
                PerfMetric.Load, taxonomy: new Taxonomy("a", phylum: null, clazz: null, family: null, genus: null)),
            trackService.LogCount("bread", attribute: ""),
            trackService.LogAppFriend(AppFriendAction.Add, taxonomy: null, [new Qid(1), new Qid(2)], friendPlayerIds: []),

            // The missing lists cause an exception while the arguments are formatted for the log.
            trackService.LogAppFriend(AppFriendAction.Add, taxonomy: null, friendQidList: null),
        ];
        Assert.All(results, static result => Assert.Equal("Precondition failed", result.Result.ErrorInfo!.Message));
        // Null arguments are left out of a message, while empty ones remain, as in "attribute=".
        // Lists are joined with commas, so the IDs 1 and 2 become "1,2".
        string[] expectedMessages =
        [
            "Bad TrackCall in BatchedTrackService.LogPerf:metric=Load,taxonomy=Kingdom = a",
            "Bad TrackCall in BatchedTrackService.LogCount:attribute=",
            "Bad TrackCall in BatchedTrackService.LogAppFriend:action=Add,friendQidList=1,2,friendPlayerIds=",
            "Bad TrackCall logging exception",
        ];

        // Some messages end with the text of an exception in parentheses.
        var actualMessages = LoggedMessages
            .Where(static message => message.StartsWith("Bad", StringComparison.Ordinal))
            .Select(static message => message.Split(" (")[0]);
        Assert.Equal(isEnabled ? expectedMessages : [], actualMessages);
    }

    [Fact]
    public void AServiceWithoutDependenciesDoesNothing()
    {
        using BatchedTrackServiceBase trackService = new BatchedTrackService(
            trackService: null,
            serviceClient: null,
            netStatus: null,
            heartBeat: null,
            batchedTrackSettings: null,
            normalPriorityStorage: null,
            highPriorityStorage: null,
            semiStructuredEventStorage: null,
            checkHighPriority: null,
            appLoadIdProvider: null,
            trackHooks: null,
            appTransparencyProvider: null,
            autoCollectedEventsRemoteConfigProvider: null);
        Assert.Null(trackService.CurrentQid);
        Assert.Null(trackService.CurrentPlayerId);
        Assert.Null(trackService.AppLoadId);
        Assert.False(trackService.LogCount("bread").Result.IsSuccessful);

        // This method never reports failures.
        Assert.True(trackService.LogWindowsAdTracking().Result.IsSuccessful);
    }

    /// <summary>
    /// A message has to wait for a player: the task stays open while nobody is signed in, and
    /// signing in completes it.
    /// </summary>
    [Fact]
    public void AMessageIsLoggedAfterThePlayerHasSignedIn()
    {
        using var trackService = StartService(isSignedIn: false);
        var loggingTask = trackService.LogMessage(toQidList: null, "wall");
        Assert.False(loggingTask.IsCompleted);
        SignIn(PlayerId);
        Assert.True(loggingTask.Result.IsSuccessful);
        Assert.Equal(["message"], StoredEventNames);
    }

    /// <summary>
    /// The service accepts these calls despite their empty JSON. An empty type makes a call
    /// invalid, which the tests use to mix good and bad calls.
    /// </summary>
    private static TrackCallBase[] CreateCalls(params string[] types) =>
        Array.ConvertAll(types, type => new JsonTrackCallFactory().FromString("", type, TrackCallTag.None)!);

    /// <summary>
    /// Asserts that all events have the expected name, and that each batch ID is used for the given number of events, whose indices start
    /// at 0.
    /// </summary>
    private static void AssertBatchIds(TrackEventBase[] events, string expectedName, int eventsPerBatchId)
    {
        Assert.All(events, trackEvent => Assert.Equal(expectedName, trackEvent.EventName));
        var expectedIndices = Enumerable.Range(0, events.Length).Select(i => i % eventsPerBatchId);
        Assert.Equal(expectedIndices, events.Select(static trackEvent => trackEvent.BatchIndex));
        // The cast prevents integer division: 101 / 35 would be 2, but 2.89 is rounded up to the 3
        // batch IDs needed.
        var expectedBatchIdCount = Math.Ceiling((double)events.Length / eventsPerBatchId);
        Assert.Equal(expectedBatchIdCount, events.DistinctBy(static trackEvent => trackEvent.BatchUuid).Count());
    }

    private static void LogEventsWithNames(BatchedTrackServiceBase trackService, params string[] names) =>
        trackService.LogEvents(Array.ConvertAll(names, static name => CreateEvent(name)));

    /// <summary>Creates invalid calls without any data.</summary>
    private sealed class FactoryOfInvalidCalls : JsonTrackCallFactory
    {
        /// <summary>
        /// The arguments are ignored. The text in the log must therefore come from the arguments
        /// that the service received, not from the call.
        /// </summary>
        public override TrackCallBase CreatePerfTrack(
            PerfMetric metric, int? value, Taxonomy? taxonomy, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) =>
            CreateInvalidCall();

        public override TrackCallBase CreateCountTrack(
            string? counter,
            long? value,
            Taxonomy? taxonomy,
            string? attribute,
            bool? sampleByUser,
            double? sampleRate,
            DateTime? overrideFromTime,
            string? overrideAppId) => CreateInvalidCall();

        public override TrackCallBase CreateAppFriendTrack(
            AppFriendAction action,
            Taxonomy? taxonomy,
            Qid[]? friendQidList,
            int? friendGameId,
            DateTime? clientDeviceTs,
            Pid[]? friendPlayerIds) => CreateInvalidCall();

        private static JsonTrackCall CreateInvalidCall() => new(json: null, "type", TrackCallTag.None);
    }
}
