/*
 * Checks when a batched track service sends logged events and when these leave its storage,
 * depending on how the server answers. A typical test prepares settings, preferences or disabled
 * events, starts a service, logs events, and then lets time pass or asks for immediate sending. It
 * plays the server itself by telling TrackClient to accept, reject or fail a batch that has been
 * sent. The outcome is read from state inherited from the base class: sent batches, names of
 * stored events, raised events and logged messages.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

/// <summary>
/// Raised events are compared as short texts: "sent 2" carries the number of events, "flushed True"
/// the success of an attempt, and "a Canceled" the name of a dropped event with its reason.
/// SentEventNames has one text for each batch, with the names joined by commas, as in "a,b".
/// </summary>
public class SendingTests : BatchedTrackServiceTestBase
{
    /// <summary>
    /// Answers that settle a batch, so that its events are not sent a second time.
    /// </summary>
    public enum FinalResponse
    {
        Accepted,
        OneEventRejected,
        BatchRejected,
    }

    /// <summary>
    /// Outcomes that say nothing about the events themselves, so the events stay stored and are
    /// sent again.
    /// </summary>
    public enum TemporaryFailure
    {
        RetryableError,
        FailedRequest,
        MissingResponse,
        /// <summary>
        /// The same final rejection as BatchRejected, except that another player has signed in
        /// before it arrives.
        /// </summary>
        RejectedAfterPlayerChanged,
    }

    /// <summary>
    /// Conditions under which an attempt to send fails before any batch reaches the client.
    /// </summary>
    public enum Obstacle
    {
        Offline,
        NotSignedIn,
        UnknownPlayerId,
        DisabledEventsNotLoaded,
    }

    /// <summary>
    /// All three answers empty the storage. They differ only in the log: acceptance writes nothing,
    /// while a single rejected event and a rejected batch each write one message.
    /// </summary>
    [Theory]
    [InlineData(FinalResponse.Accepted, 0)]
    [InlineData(FinalResponse.OneEventRejected, 1)]
    [InlineData(FinalResponse.BatchRejected, 1)]
    public void EventsAreRemovedFromStorageWhenTheServerHasAcceptedOrRejectedThem(
        FinalResponse response, int expectedLoggedMessageCount)
    {
        using var trackService = StartService();
        LogAndSend(trackService, "a", "b");
        switch (response)
        {
            case FinalResponse.Accepted:
                TrackClient.AcceptBatch();
                break;
            case FinalResponse.OneEventRejected:
                TrackClient.AcceptBatch(rejectedEventCount: 1);
                break;
            case FinalResponse.BatchRejected:
                TrackClient.RejectBatch(isRetryable: false);
                break;
        }

        // Rejection gives the same result as acceptance, even "sent 2" when one of the two events
        // was refused. These texts therefore mean that the batch is settled, not that the server
        // kept its events.
        Assert.Equal(["sent 2", "flushed True"], TakeRaisedEvents());
        Assert.Empty(StoredEventNames);
        Assert.Equal(expectedLoggedMessageCount, LoggedMessages.Length);

        // Events left in the queue would go out again after this interval, so a count of one
        // proves that nothing is repeated.
        AdvanceTime(BatchInterval);
        Assert.Single(TrackClient.SentBatches);
    }

    /// <summary>
    /// Each failure raises only "flushed False", without a "sent" text, and logs nothing. The next
    /// interval then repeats the batch.
    /// </summary>
    [Theory]
    [InlineData(TemporaryFailure.RetryableError)]
    [InlineData(TemporaryFailure.FailedRequest)]
    [InlineData(TemporaryFailure.MissingResponse)]
    [InlineData(TemporaryFailure.RejectedAfterPlayerChanged)]
    public void EventsAreSentAgainAfterAnErrorThatDoesNotConcernThem(TemporaryFailure failure)
    {
        using var trackService = StartService();
        LogAndSend(trackService, "a", "b");
        switch (failure)
        {
            case TemporaryFailure.RetryableError:
                TrackClient.RejectBatch(isRetryable: true);
                break;
            case TemporaryFailure.FailedRequest:
                TrackClient.FailRequest();
                break;
            case TemporaryFailure.MissingResponse:
                // The missing response outweighs isRetryable: the flag is false, as for a final
                // rejection, yet the events are kept.
                TrackClient.RejectBatch(isRetryable: false, isResponseMissing: true);
                break;
            case TemporaryFailure.RejectedAfterPlayerChanged:
                // The sign-in has to come before the rejection. In the reverse order, this would
                // be the final rejection that removes the events.
                SignIn(OtherPlayerId);
                TrackClient.RejectBatch(isRetryable: false);
                break;
        }

        Assert.Equal(["flushed False"], TakeRaisedEvents());
        Assert.Equal(["a", "b"], StoredEventNames);
        Assert.Empty(LoggedMessages);

        AdvanceTime(BatchInterval);
        AssertFirstBatchIsRepeated();
    }

    /// <summary>
    /// An expired session turns a final rejection into a temporary one and also stops further
    /// sending. The events wait in storage until a player signs in.
    /// </summary>
    [Fact]
    public void EventsRejectedDueToAnExpiredSessionAreSentAgainAfterTheNextSignIn()
    {
        using var trackService = StartService();
        LogAndSend(trackService, "a", "b");
        Services.RaiseSessionExpired();
        TrackClient.RejectBatch(isRetryable: false);
        AdvanceTime(BatchInterval);
        Assert.Single(TrackClient.SentBatches);
        // The first failed flush belongs to the rejected batch. The second is the attempt after
        // the interval, which sends nothing because nobody is signed in, so the number of batches
        // remains one.
        Assert.Equal(["flushed False", "flushed False"], TakeRaisedEvents());
        Assert.Equal(["a", "b"], StoredEventNames);
        Assert.Empty(LoggedMessages);

        SignIn(PlayerId);
        AdvanceTime(BatchInterval);
        AssertFirstBatchIsRepeated();
    }

    /// <summary>
    /// The limits are chosen so that counting failed attempts would break the test. Two attempts
    /// with two events each would use up both limits, 2 batches and 2 x 2 = 4 events, and nothing
    /// could be sent later. If they do not count, the three events fit into two batches.
    /// </summary>
    [Theory]
    [InlineData(Obstacle.Offline)]
    [InlineData(Obstacle.NotSignedIn)]
    [InlineData(Obstacle.UnknownPlayerId)]
    [InlineData(Obstacle.DisabledEventsNotLoaded)]
    public void EventsThatCannotBeSentWaitAndDoNotCountTowardsTheLimits(Obstacle obstacle)
    {
        TrackSettings.NormalPrioritySettings!.MaxBatchSize = 2;
        TrackSettings.MaxBatchesSentBeforeFlood = 2;
        TrackSettings.MaxCallsSentBeforeFlood = 4;
        // Only the offline case starts with a signed-in player, so that the network is its sole
        // obstacle. NotSignedIn needs no branch below, since the service simply stays in this
        // state.
        using var trackService = StartService(isSignedIn: obstacle == Obstacle.Offline);
        if (obstacle == Obstacle.Offline)
        {
            NetStatus.Reachability = NoNetwork;
        }
        else if (obstacle == Obstacle.UnknownPlayerId)
        {
            // The session is created without passing a player ID, so there is a session but no
            // known player.
            Services.SetSession(CreateSession());
        }
        else if (obstacle == Obstacle.DisabledEventsNotLoaded)
        {
            // The player is complete here, but the result of DisabledEvents is still pending.
            SignIn(PlayerId);
        }

        trackService.LogEvents([CreateEvent("a"), CreateEvent("b"), CreateEvent("c")]);

        // The service tries to send a batch only every 5 seconds, not in every frame.
        const int FramesIn10Seconds = 1000;
        // Ten seconds pass in 1000 steps of 0.01 seconds. An attempt in every frame would raise
        // about a thousand failed flushes instead of the two expected below.
        for (var frame = 0; frame < FramesIn10Seconds; frame++)
        {
            AdvanceTime(10.0 / FramesIn10Seconds);
        }

        Assert.Equal(["flushed False", "flushed False"], TakeRaisedEvents());
        Assert.Empty(TrackClient.SentBatches);

        // All obstacles are removed. Loading the list of disabled events fails, so all events are sent.
        NetStatus.Reachability = LocalNetwork;
        SignIn(PlayerId);
        DisabledEvents.TrySetException(new InvalidOperationException("boom"));
        // At most two events fit into a batch, so three events need two rounds, 2 + 1, with an
        // answer after each.
        AdvanceTime(BatchInterval);
        TrackClient.AcceptBatch();
        AdvanceTime(BatchInterval);
        TrackClient.AcceptBatch();
        Assert.Equal(3, TrackClient.SentBatches.Sum(static batch => batch.Length));
        Assert.Empty(StoredEventNames);
    }

    /// <summary>
    /// Running out of retries ends the attempts of the running service but does not delete the
    /// event. A new service reads it from storage and tries again.
    /// </summary>
    [Fact]
    public void AnEventWithoutRetriesLeftIsSentAfterTheNextStart()
    {
        TrackSettings.NormalPrioritySettings!.MaxRetries = 1;
        // The block disposes the first service before the second one starts on the same storage.
        using (var trackService = StartService())
        {
            LogAndSend(trackService, "a");
            TrackClient.RejectBatch(isRetryable: true);
            AdvanceTime(BatchInterval);
            TrackClient.RejectBatch(isRetryable: true);
            // One retry means two attempts. The first rejection only fails the flush, and the
            // second also reports that "a" has reached its limit.
            Assert.Equal(["flushed False", "a MaxRetriesReached", "flushed False"], TakeRaisedEvents());

            LogAndSend(trackService, "b");
            TrackClient.AcceptBatch();
            // Accepting the batch removes its events, so "a" can remain only because it was not
            // sent together with "b".
            Assert.Equal(["a"], StoredEventNames);
        }

        using var restartedService = StartService();
        AdvanceTime(BatchInterval);
        Assert.Equal(["a"], TrackClient.SentEventNames);
    }

    [Fact]
    public void EventsThatExceedTheBatchSizeRemainStored()
    {
        TrackSettings.NormalPrioritySettings!.MaxBatchSize = 2;
        using var trackService = StartService();
        trackService.LogEvents([CreateEvent("a"), CreateEvent("b"), CreateEvent("c")]);

        // A full batch is sent without waiting for the end of the interval.
        AdvanceTime(0);
        TrackClient.AcceptBatch();
        Assert.Equal(["a,b"], TrackClient.SentEventNames);
        Assert.Equal(["c"], StoredEventNames);
    }

    /// <summary>
    /// A failure to save is logged and does not reach the caller. Two events are sent one after the
    /// other to show that the service keeps working after the first failure.
    /// </summary>
    [Fact]
    public void EventsAreSentEvenIfPreferencesCannotBeSaved()
    {
        // Must be replaced before the service starts, so that the service works with these
        // preferences from the beginning.
        Preferences = new ReadOnlyPreferences();
        using var trackService = StartService();
        foreach (var name in new[] { "a", "b" })
        {
            LogAndSend(trackService, name);
            TrackClient.AcceptBatch();
        }

        Assert.Equal(["a", "b"], TrackClient.SentEventNames);
        Assert.Contains(LoggedMessages, static message => message.StartsWith("Error saving job to preferences", StringComparison.Ordinal));
    }

    /// <summary>
    /// With limits of 4 events and 2 batches, the first batch uses 3 events and the second has room
    /// for one, so "d" is sent while "e" and "f" are dropped. The third batch is dropped whole,
    /// because two batches have been sent.
    /// </summary>
    [Fact]
    public void LimitsDropTheNewestEventsOfABatchAndThenWholeBatches()
    {
        TrackSettings.MaxCallsSentBeforeFlood = 4;
        TrackSettings.MaxBatchesSentBeforeFlood = 2;
        using var trackService = StartService();

        // The second batch exceeds the limit for events, and the third one exceeds the limit for batches.
        LogAndSend(trackService, "a", "b", "c");
        TrackClient.AcceptBatch();
        LogAndSend(trackService, "d", "e", "f");
        TrackClient.AcceptBatch();
        LogAndSend(trackService, "g", "h");

        Assert.Equal(["a,b,c", "d"], TrackClient.SentEventNames);
        // Sorting makes the check independent of the order in which the dropped events are
        // reported.
        Assert.Equal(
            ["e CallsSentMaxFloodControl", "f CallsSentMaxFloodControl", "g BatchesSentMaxFloodControl", "h BatchesSentMaxFloodControl"],
            RaisedEvents.Where(static raisedEvent => raisedEvent.EndsWith("FloodControl", StringComparison.Ordinal)).Order());
        // Dropped events are deleted, not kept for a time when the limits allow them again.
        Assert.Empty(StoredEventNames);

        trackService.LogEvent(CreateEvent("later"));
        // One second more than the flood time has passed, so the counts no longer block the new
        // event.
        AdvanceTime(TrackSettings.FloodTime.TotalSeconds + 1);
        Assert.Equal("later", TrackClient.SentEventNames[^1]);
    }

    /// <summary>
    /// The batch holds a count, "a" and "b". The subscriber cancels the first two, which leaves one
    /// event to send, hence "sent 1". Cancelled entries also disappear from storage.
    /// </summary>
    [Fact]
    public void SubscribersCanCancelEvents()
    {
        using var trackService = StartService();
        trackService.OnBeforeSend += static (_, args) =>
        {
            // Calls and events arrive in separate lists, so the count is the only call, and "a" is
            // the first event. An exception thrown here would only be logged, and the raised
            // events checked below would then differ.
            var call = args.TrackCalls!.Single();
            call.IsCanceled = true;
            call.CancelReason = "no calls";
            args.TrackEvents!.First().IsCanceled = true;
        };
        trackService.LogCount("bread");
        LogAndSend(trackService, "a", "b");
        TrackClient.AcceptBatch();

        Assert.Equal(["b"], TrackClient.SentEventNames);
        Assert.Equal(["call count Canceled no calls", "a Canceled", "sent 1", "flushed True"], RaisedEvents);
        Assert.Empty(StoredEventNames);
    }

    /// <summary>
    /// Each of the three handlers throws once, which gives three messages. The batch is still sent
    /// and its event removed.
    /// </summary>
    [Fact]
    public void ExceptionsOfSubscribersAreLoggedAndDoNotPreventSending()
    {
        using var trackService = StartService();
        trackService.OnBeforeSend += static (_, _) => throw new InvalidOperationException("boom");
        trackService.OnAfterSent += static (_, _) => throw new InvalidOperationException("boom");
        trackService.OnBatchFlush += static (_, _) => throw new InvalidOperationException("boom");
        LogAndSend(trackService, "a");
        TrackClient.AcceptBatch();

        Assert.Equal(["a"], TrackClient.SentEventNames);
        Assert.Equal(3, LoggedMessages.Length);
        Assert.Equal("OnBatchFlush() failed (boom)", LoggedMessages[^1]);
        Assert.Empty(StoredEventNames);
    }

    /// <summary>
    /// Of the eight logged entries, one count, the session, "Plain" and "Semi" are neither sent nor
    /// stored. The other four are still stored because no answer has come.
    /// </summary>
    [Fact]
    public void DisabledEventsAreNotSentIfTheyWereCollectedAutomatically()
    {
        DisableSomeEvents();
        using var trackService = StartService();
        LogDisabledAndEnabledEvents(trackService, isAutoCollected: true);
        AdvanceTime(BatchInterval);
        // Names match regardless of case, as "plain" disables "Plain" and "space.semi" disables
        // "Semi" in "Space". The whole name must match, so "plainer" is sent.
        Assert.Equal(["count,count,visit,plainer"], TrackClient.SentEventNames);
        Assert.Equal(["count", "count", "plainer", "visit"], StoredEventNames);
    }

    [Fact]
    public void DisabledEventsAreSentIfTheGameHasLoggedThem()
    {
        DisableSomeEvents();
        using var trackService = StartService();
        LogDisabledAndEnabledEvents(trackService, isAutoCollected: false);
        AdvanceTime(BatchInterval);
        // The same configuration has no effect on events that were not collected automatically.
        // The session and "Semi" leave in batches of their own, after the six others.
        Assert.Equal(["count,count,count,visit,Plain,plainer", "session", "Semi"], TrackClient.SentEventNames);

        // All eight events stay stored until the server responds.
        Assert.Equal(8, StoredEventNames.Length);
    }

    /// <summary>
    /// Pausing stops the sending by time but not SendImmediately, which sends one batch from each
    /// of the three queues.
    /// </summary>
    [Fact]
    public void APausedServiceSendsOnlyOnRequestUntilItIsResumed()
    {
        using var trackService = StartService();
        trackService.PauseBatchers();
        LogToAllQueues(trackService);
        // Sixty seconds are twelve times the 5 seconds between attempts, so a service that was not
        // paused would have sent long before.
        AdvanceTime(60);
        Assert.Empty(TrackClient.SentBatches);

        trackService.SendImmediately();
        Assert.Equal(["normal", "urgent", "semi-structured"], TrackClient.SentEventNames);
        TrackClient.AcceptBatch();
        TrackClient.AcceptBatch();
        TrackClient.AcceptBatch();

        trackService.ResumeBatchers();
        LogToAllQueues(trackService);
        AdvanceTime(60);
        // The last three batches get no answer, and the 60 seconds do not repeat them.
        Assert.Equal(
            ["normal", "urgent", "semi-structured", "normal", "urgent", "semi-structured"], TrackClient.SentEventNames);
    }

    /// <summary>
    /// The flag is set to true after the start in both cases, so the test also covers tracing that
    /// is switched on while the service is running.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TracedEventsWaitUntilTheServerHasBeenAskedToTraceThePlayer(bool isEnabledAtStart)
    {
        TrackSettings.EnableQtrackTrace = isEnabledAtStart;
        using var trackService = StartService();
        TrackSettings.EnableQtrackTrace = true;
        trackService.LogEvent(CreateEvent("a"));
        trackService.SendImmediately();
        Assert.Empty(TrackClient.SentBatches);
        Assert.EndsWith("addToAllowplayers", LastAttempt.Url);
        Assert.Equal($$"""{"keys":[{"qid":"{{PlayerId}}","gid":"77"}]}""", LastRequestBody);

        // The events are sent even if the server cannot add the player.
        Respond(500);
        // The first request to send produced no batch, so it is made again once the server has
        // answered.
        trackService.SendImmediately();
        Assert.Single(TrackClient.SentBatches);
    }

    /// <summary>
    /// A loaded call goes to the call subscribers if there are any. Otherwise it is reported as an
    /// event named after its type, so "call count" becomes "count". It is not reported in both
    /// ways.
    /// </summary>
    [Theory]
    [InlineData(true, new[] { "call count", "a" })]
    [InlineData(false, new[] { "count", "a" })]
    public void LoadedCallsAreReportedAsEventsIfNobodySubscribesToCalls(bool hasCallSubscriber, string[] expectedReports)
    {
        using (var trackService = StartService(usesFiles: true))
        {
            trackService.LogCount("bread");
            trackService.LogEvent(CreateEvent("a"));
        }

        var reports = new List<string?>();
        using var restartedService = StartService(usesFiles: true);
        // Handlers can only be added once the service exists, so the test relies on loaded entries
        // being reported after StartService has returned. RunUntil then waits for both reports.
        restartedService.OnTrackEventLoaded += (_, args) => reports.Add(args.TrackEvent!.EventName);
        if (hasCallSubscriber)
        {
            restartedService.OnTrackCallLoaded += (_, args) => reports.Add($"call {args.TrackCall!.TrackType}");
        }

        RunUntil(() => reports.Count == 2);
        Assert.Equal(expectedReports, reports);
    }

    /// <summary>Logs an event for each of the three queues.</summary>
    private static void LogToAllQueues(BatchedTrackServiceBase trackService) => trackService.LogEvents(
    [
        CreateEvent("normal"),
        CreateEvent("urgent", isHighPriority: true),
        CreateEvent("semi-structured", """{"eventData":{"a":1}}"""),
    ]);

    /// <summary>
    /// Logs all names in one call, so that they can share a batch, and sends without waiting for
    /// the interval. The caller must still answer through TrackClient.
    /// </summary>
    private static void LogAndSend(BatchedTrackServiceBase trackService, params string[] eventNames)
    {
        trackService.LogEvents(Array.ConvertAll(eventNames, static name => CreateEvent(name)));
        trackService.SendImmediately();
    }

    /// <summary>
    /// Logs events of several kinds. <see cref="DisableSomeEvents"/> disables a counter, the session, "Plain" and "Semi".
    /// </summary>
    private static void LogDisabledAndEnabledEvents(BatchedTrackServiceBase trackService, bool isAutoCollected)
    {
        var factory = new JsonTrackCallFactory();
        trackService.LogBatch(
        [
            factory.FromString("\"counter\":\"Level_Up\"", "count", TrackCallTag.None, isAutoCollected)!,
            factory.FromString("\"counter\":\"bread\"", "count", TrackCallTag.None, isAutoCollected)!,
            factory.FromString("\"value\":1", "count", TrackCallTag.None, isAutoCollected)!,
            factory.FromString("", "session", TrackCallTag.None, isAutoCollected)!,
            factory.FromString("", "visit", TrackCallTag.None, isAutoCollected)!,
        ]);

        // Only the SDK can create automatically collected events, so these are read from their stored form.
        var serializer = new TrackJobSerializer(factory);
        // Formatting a bool directly would give "True" or "False", which are not valid in JSON.
        var isAutoCollectedJson = isAutoCollected ? "true" : "false";
        // The data of "Semi" is escaped for C# and again for JSON, because it is placed inside a
        // JSON string. After reading, it is "eventData":{}.
        foreach (var (name, data) in new[] { ("Plain", ""), ("plainer", ""), ("Semi", "\\\"eventData\\\":{}") })
        {
            var json = $$"""
                {"eventNamespace":"Space","eventName":"{{name}}","trackEvent":"{{data}}","isAutoCollected":{{isAutoCollectedJson}}}
                """;
            trackService.LogEvent(serializer.Deserialize(json, "|v2"));
        }
    }

    /// <summary>Disables some automatically collected events. Must be called before the service is started.</summary>
    private void DisableSomeEvents() => DisabledEvents.SetResult(new AutoCollectedEventsConfig
    {
        DisableSession = true,
        DisabledCountCounterDm1Set = ["level_up", ""],
        DisabledAutoCollectionDm2Set = ["plain", "space.semi"],
    });

    /// <summary>
    /// Asserts that the first batch was sent again, and that its events have kept the batch IDs and indices by which the server recognises
    /// them.
    /// </summary>
    private void AssertFirstBatchIsRepeated()
    {
        // Exactly two batches also rules out any other sending between the failure and the
        // repetition.
        Assert.Equal(2, TrackClient.SentBatches.Count);
        Assert.Equal(GetIds(TrackClient.SentBatches[0]), GetIds(TrackClient.SentBatches[1]));

        static IEnumerable<(string? BatchId, int Index)> GetIds(TrackEventBase[] batch) =>
            batch.Select(static trackEvent => (trackEvent.BatchUuid, trackEvent.BatchIndex));
    }

    /// <summary>
    /// Values can still be read and changed in memory as in the base class, but saving them fails
    /// as on a disk that cannot be written.
    /// </summary>
    private sealed class ReadOnlyPreferences : InMemoryPreferences
    {
        public override void Save() => throw new IOException("read-only");
    }
}
