using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

public class SendingTests : BatchedTrackServiceTestBase
{
    [Theory]
    [InlineData("accepted", 0, 0, "sent 2,flushed True")]
    [InlineData("one event rejected", 0, 1, "sent 2,flushed True")]
    [InlineData("batch rejected", 0, 1, "sent 2,flushed True")]
    [InlineData("temporary error", 2, 0, "flushed False")]
    [InlineData("request failed", 2, 0, "flushed False")]
    [InlineData("no response", 2, 0, "flushed False")]
    [InlineData("rejected after the session has expired", 2, 0, "flushed False")]
    [InlineData("rejected after another player has signed in", 2, 0, "flushed False")]
    public void OnlyAFinalResponseRemovesStoredEvents(string response, int remainingEvents, int loggedMessages, string expectedEvents)
    {
        using var track = StartService();
        track.LogEvents([CreateEvent("a"), CreateEvent("b")]);
        AdvanceTime(5);
        var batchIds = TrackClient.SentBatches[0].Select(e => (e.BatchUuid, e.BatchIndex)).ToArray();
        switch (response)
        {
            case "accepted":
                TrackClient.AcceptBatch();
                break;
            case "one event rejected":
                TrackClient.AcceptBatch(rejectedEvents: 1);
                break;
            case "temporary error":
                TrackClient.RejectBatch(isRetryable: true);
                break;
            case "request failed":
                TrackClient.FailRequest();
                break;
            case "no response":
                TrackClient.RejectBatch(isRetryable: false, isResponseMissing: true);
                break;
            case "rejected after the session has expired":
                Services.RaiseSessionExpired();
                TrackClient.RejectBatch(isRetryable: false);
                AdvanceTime(5);

                // Nothing is sent until the player has signed in again.
                Assert.Single(TrackClient.SentBatches);
                RaisedEvents.RemoveAt(1);
                SignIn(5);
                break;
            case "rejected after another player has signed in":
                SignIn(6);
                TrackClient.RejectBatch(isRetryable: false);
                break;
            default:
                TrackClient.RejectBatch(isRetryable: false);
                break;
        }

        Assert.Equal(expectedEvents, string.Join(",", TakeRaisedEvents()));
        Assert.Equal(remainingEvents, StoredEventNames.Length);
        Assert.Equal(loggedMessages, LoggedMessages.Length);

        // Events that are sent again keep their batch ID and index, so that the server recognises them.
        AdvanceTime(5);
        Assert.Equal(
            remainingEvents > 0 ? batchIds : [],
            TrackClient.SentBatches.Skip(1).SelectMany(batch => batch.Select(e => (e.BatchUuid, e.BatchIndex))));
    }

    [Theory]
    [InlineData("offline")]
    [InlineData("no player signed in")]
    [InlineData("unknown player ID")]
    [InlineData("disabled events not loaded")]
    public void EventsThatCannotBeSentWaitAndDoNotCountTowardsTheLimits(string obstacle)
    {
        TrackSettings.NormalPrioritySettings!.MaxBatchSize = 2;
        TrackSettings.MaxBatchesSentBeforeFlood = 2;
        TrackSettings.MaxCallsSentBeforeFlood = 4;
        using var track = StartService(isSignedIn: obstacle == "offline");
        if (obstacle == "offline")
        {
            NetStatus.Reachability = 0;
        }
        else if (obstacle == "unknown player ID")
        {
            Services.SetSession(CreateSession());
        }
        else if (obstacle == "disabled events not loaded")
        {
            SignIn(5);
        }

        track.LogEvents([CreateEvent("a"), CreateEvent("b"), CreateEvent("c")]);
        for (var frame = 0; frame < 1000; frame++)
        {
            AdvanceTime(0.01);
        }

        Assert.Equal(["flushed False", "flushed False"], TakeRaisedEvents());
        Assert.Empty(TrackClient.SentBatches);

        // All obstacles are removed. Loading the list of disabled events fails, so all events are sent.
        NetStatus.Reachability = 2;
        SignIn(5);
        DisabledEvents.TrySetException(new InvalidOperationException("boom"));
        AdvanceTime(5);
        TrackClient.AcceptBatch();
        AdvanceTime(5);
        TrackClient.AcceptBatch();
        Assert.Equal(3, TrackClient.SentBatches.Sum(batch => batch.Length));
        Assert.Empty(StoredEventNames);
    }

    [Fact]
    public void AnEventWithoutRetriesLeftIsSentAfterTheNextStart()
    {
        TrackSettings.NormalPrioritySettings!.MaxRetries = 1;
        using (var track = StartService())
        {
            track.LogEvent(CreateEvent("a"));
            AdvanceTime(5);
            TrackClient.RejectBatch(isRetryable: true);
            AdvanceTime(5);
            TrackClient.RejectBatch(isRetryable: true);
            Assert.Equal(["flushed False", "a MaxRetriesReached", "flushed False"], TakeRaisedEvents());

            track.LogEvent(CreateEvent("b"));
            AdvanceTime(5);
            TrackClient.AcceptBatch();
            Assert.Equal(["a"], StoredEventNames);
        }

        using var next = StartService();
        AdvanceTime(5);
        Assert.Equal(["a"], TrackClient.SentEventNames);
    }

    [Fact]
    public void EventsThatExceedTheBatchSizeRemainStored()
    {
        TrackSettings.NormalPrioritySettings!.MaxBatchSize = 2;
        using var track = StartService();
        track.LogEvents([CreateEvent("a"), CreateEvent("b"), CreateEvent("c")]);
        AdvanceTime(0);
        TrackClient.AcceptBatch();
        Assert.Equal(["a,b"], TrackClient.SentEventNames);
        Assert.Equal(["c"], StoredEventNames);
    }

    [Fact]
    public void EventsAreSentEvenIfPreferencesCannotBeSaved()
    {
        Preferences = new ReadOnlyPreferences();
        using var track = StartService();
        foreach (var name in new[] { "a", "b" })
        {
            track.LogEvent(CreateEvent(name));
            AdvanceTime(5);
            TrackClient.AcceptBatch();
        }

        Assert.Equal(["a", "b"], TrackClient.SentEventNames);
        Assert.Contains(LoggedMessages, line => line.StartsWith("Error saving job to preferences", StringComparison.Ordinal));
    }

    [Fact]
    public void LimitsDropTheNewestEventsOfABatchAndThenWholeBatches()
    {
        TrackSettings.MaxCallsSentBeforeFlood = 4;
        TrackSettings.MaxBatchesSentBeforeFlood = 2;
        using var track = StartService();

        // The second batch exceeds the limit for events, and the third one exceeds the limit for batches.
        foreach (var batch in new[] { "abc", "def", "gh" })
        {
            track.LogEvents(batch.Select(name => CreateEvent(name.ToString())));
            track.SendImmediately();
            if (TrackClient.SentBatches.Count <= 2)
            {
                RaisedEvents.Remove("flushed True");
            }

            if (batch != "gh")
            {
                TrackClient.AcceptBatch();
            }
        }

        Assert.Equal(["abc", "d"], TrackClient.SentEventNames.Select(names => names.Replace(",", "")));
        Assert.Equal(
            ["e CallsSentMaxFloodControl", "f CallsSentMaxFloodControl", "g BatchesSentMaxFloodControl", "h BatchesSentMaxFloodControl"],
            RaisedEvents.Where(raisedEvent => raisedEvent.EndsWith("Control", StringComparison.Ordinal)).Order());
        Assert.Empty(StoredEventNames);

        track.LogEvent(CreateEvent("later"));
        AdvanceTime(61);
        Assert.Equal("later", TrackClient.SentEventNames[^1]);
    }

    [Fact]
    public void SubscribersCanCancelEventsAndTheirExceptionsAreLogged()
    {
        using var track = StartService();
        track.OnBeforeSend += (_, e) =>
        {
            foreach (var call in e.TrackCalls!)
            {
                call.IsCanceled = true;
                call.CancelReason = "no calls";
            }

            e.TrackEvents!.First().IsCanceled = true;
        };
        track.OnBeforeSend += (_, _) => throw new InvalidOperationException("boom");
        track.OnAfterSent += (_, _) => throw new InvalidOperationException("boom");
        track.OnBatchFlush += (_, _) => throw new InvalidOperationException("boom");
        track.LogCount("bread");
        track.LogEvents([CreateEvent("a"), CreateEvent("b")]);
        AdvanceTime(5);
        TrackClient.AcceptBatch();

        Assert.Equal(["b"], TrackClient.SentEventNames);
        Assert.Equal(["call count Canceled no calls", "a Canceled", "sent 1", "flushed True"], RaisedEvents);
        Assert.Equal(3, LoggedMessages.Length);
        Assert.Equal("OnBatchFlush() failed (boom)", LoggedMessages[^1]);
        Assert.Empty(StoredEventNames);
    }

    [Fact]
    public void DisabledEventsAreNotSentIfTheyWereCollectedAutomatically()
    {
        DisabledEvents.SetResult(new AutoCollectedEventsConfig
        {
            DisableSession = true,
            DisabledCountCounterDm1Set = ["level_up", ""],
            DisabledAutoCollectionDm2Set = ["plain", "space.semi"],
        });
        using var track = StartService();
        var factory = new JsonTrackCallFactory();
        foreach (var isAutoCollected in new[] { true, false })
        {
            track.LogBatch(
            [
                factory.FromString("\"counter\":\"Level_Up\"", "count", TrackCallTag.None, isAutoCollected)!,
                factory.FromString("\"counter\":\"bread\"", "count", TrackCallTag.None, isAutoCollected)!,
                factory.FromString("\"value\":1", "count", TrackCallTag.None, isAutoCollected)!,
                factory.FromString("", "session", TrackCallTag.None, isAutoCollected)!,
                factory.FromString("", "visit", TrackCallTag.None, isAutoCollected)!,
            ]);
            foreach (var (name, data) in new[] { ("Plain", ""), ("plainer", ""), ("Semi", "\\\"eventData\\\":{}") })
            {
                track.LogEvent(new TrackJobSerializer(factory).Deserialize(
                    $$"""{"eventNamespace":"Space","eventName":"{{name}}","trackEvent":"{{data}}","isAutoCollected":{{(isAutoCollected ? "true" : "false")}}}""",
                    "|v2"));
            }
        }

        AdvanceTime(5);
        Assert.Equal(["count,count,visit,plainer,count,count,count,visit,Plain,plainer", "session", "Semi"], TrackClient.SentEventNames);
        Assert.Equal(12, StoredEventNames.Length);
    }

    [Fact]
    public void APausedServiceSendsOnlyOnRequest()
    {
        using var track = StartService();
        track.PauseBatchers();
        LogToAllQueues(track);
        AdvanceTime(60);
        Assert.Empty(TrackClient.SentBatches);

        track.SendImmediately();
        Assert.Equal(["usual", "urgent", "free"], TrackClient.SentEventNames);
        Array.ForEach([0, 1, 2], _ => TrackClient.AcceptBatch());
        track.ResumeBatchers();
        LogToAllQueues(track);
        AdvanceTime(60);
        Assert.Equal(6, TrackClient.SentBatches.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TracedEventsWaitUntilTheServerHasAllowedThePlayer(bool isEnabledAtStart)
    {
        TrackSettings.EnableQtrackTrace = isEnabledAtStart;
        using var track = StartService();
        TrackSettings.EnableQtrackTrace = true;
        track.LogEvent(CreateEvent("a"));
        track.SendImmediately();
        Assert.Empty(TrackClient.SentBatches);
        Assert.EndsWith("addToAllowplayers", LastAttempt.Url);
        Assert.Equal("""{"keys":[{"qid":"5","gid":"77"}]}""", LastRequestBody);

        // The events are sent even if the server cannot add the player.
        Respond(500);
        track.SendImmediately();
        Assert.Single(TrackClient.SentBatches);
    }

    [Theory]
    [InlineData(true, "call count,a")]
    [InlineData(false, "count,a")]
    public void LoadedEventsAreReported(bool hasCallSubscriber, string expected)
    {
        using (var track = StartService(usesFiles: true))
        {
            track.LogCount("bread");
            track.LogEvent(CreateEvent("a"));
        }

        var loadedEvents = new List<string?>();
        using var next = StartService(usesFiles: true);
        next.OnTrackEventLoaded += (_, e) => loadedEvents.Add(e.TrackEvent!.EventName);
        if (hasCallSubscriber)
        {
            next.OnTrackCallLoaded += (_, e) => loadedEvents.Add($"call {e.TrackCall!.TrackType}");
        }

        RunUntil(() => loadedEvents.Count == 2);
        Assert.Equal(expected, string.Join(',', loadedEvents));
    }

    private static void LogToAllQueues(BatchedTrackServiceBase track) => track.LogEvents(
        [CreateEvent("usual"), CreateEvent("urgent", isHighPriority: true), CreateEvent("free", """{"eventData":{"a":1}}""")]);

    private sealed class ReadOnlyPreferences : InMemoryPreferences
    {
        public override void Save() => throw new IOException("read-only");
    }
}
