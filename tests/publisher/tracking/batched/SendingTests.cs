using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Batched;

public class SendingTests : BatchedTrackServiceTest
{
    [Theory]
    [InlineData("accepted", 0, 0, "sent 2,flushed True")]
    [InlineData("accepted in part", 0, 1, "sent 2,flushed True")]
    [InlineData("refused", 0, 1, "sent 2,flushed True")]
    [InlineData("not now", 2, 0, "flushed False")]
    [InlineData("no answer", 2, 0, "flushed False")]
    [InlineData("no server", 2, 0, "flushed False")]
    [InlineData("refused since the session has expired", 2, 0, "flushed False")]
    [InlineData("refused since somebody else signed in", 2, 0, "flushed False")]
    public void OnlyAnAnswerForGoodEndsABatch(string answer, int left, int logged, string told)
    {
        using var track = Start();
        track.LogEvents([Event("a"), Event("b")]);
        Wait(5);
        var stamps = Wire.Sent[0].Select(e => (e.BatchUuid, e.BatchIndex)).ToArray();
        switch (answer)
        {
            case "accepted":
                Wire.Accept();
                break;
            case "accepted in part":
                Wire.Accept(refused: 1);
                break;
            case "not now":
                Wire.Refuse(isRetryable: true);
                break;
            case "no answer":
                Wire.Fail();
                break;
            case "no server":
                Wire.Refuse(isRetryable: false, isUnanswered: true);
                break;
            case "refused since the session has expired":
                Services.RaiseSessionExpired();
                Wire.Refuse(isRetryable: false);
                Wait(5);
                Assert.Single(Wire.Sent);
                Told.RemoveAt(1);
                SignIn(5);
                break;
            case "refused since somebody else signed in":
                SignIn(6);
                Wire.Refuse(isRetryable: false);
                break;
            default:
                Wire.Refuse(isRetryable: false);
                break;
        }

        Assert.Equal(told, string.Join(",", TakeTold()));
        Assert.Equal(left, Stored.Length);
        Assert.Equal(logged, LoggedMessages.Length);

        // Events that are sent again keep their batch ID and index, so that the server recognises them.
        Wait(5);
        Assert.Equal(left > 0 ? stamps : [], Wire.Sent.Skip(1).SelectMany(batch => batch.Select(e => (e.BatchUuid, e.BatchIndex))));
    }

    [Theory]
    [InlineData("offline")]
    [InlineData("nobody signed in")]
    [InlineData("player unknown")]
    [InlineData("no word on unwanted events")]
    public void WhatCannotGoOutWaitsAndCountsForNoFlood(string obstacle)
    {
        Limits.NormalPrioritySettings!.MaxBatchSize = 2;
        Limits.MaxBatchesSentBeforeFlood = 2;
        Limits.MaxCallsSentBeforeFlood = 4;
        using var track = Start(signedIn: obstacle == "offline");
        if (obstacle == "offline")
        {
            NetStatus.Reachability = 0;
        }
        else if (obstacle == "player unknown")
        {
            Services.SetSession(CreateSession());
        }
        else if (obstacle == "no word on unwanted events")
        {
            SignIn(5);
        }

        track.LogEvents([Event("a"), Event("b"), Event("c")]);
        for (var frame = 0; frame < 1000; frame++)
        {
            Wait(0.01);
        }

        Assert.Equal(["flushed False", "flushed False"], TakeTold());
        Assert.Empty(Wire.Sent);

        NetStatus.Reachability = 2;
        SignIn(5);
        Config.TrySetException(new InvalidOperationException("boom"));
        Wait(5);
        Wire.Accept();
        Wait(5);
        Wire.Accept();
        Assert.Equal(3, Wire.Sent.Sum(batch => batch.Length));
        Assert.Empty(Stored);
    }

    [Fact]
    public void AnEventThatIsGivenUpComesAgainAfterTheNextStart()
    {
        Limits.NormalPrioritySettings!.MaxRetries = 1;
        using (var track = Start())
        {
            track.LogEvent(Event("a"));
            Wait(5);
            Wire.Refuse(isRetryable: true);
            Wait(5);
            Wire.Refuse(isRetryable: true);
            Assert.Equal(["flushed False", "a MaxRetriesReached", "flushed False"], TakeTold());

            track.LogEvent(Event("b"));
            Wait(5);
            Wire.Accept();
            Assert.Equal(["a"], Stored);
        }

        using var next = Start();
        Wait(5);
        Assert.Equal(["a"], Wire.SentNames);
    }

    [Fact]
    public void AnEventThatHadNoPlaceInTheBatchStaysOnTheDisk()
    {
        Limits.NormalPrioritySettings!.MaxBatchSize = 2;
        using var track = Start();
        track.LogEvents([Event("a"), Event("b"), Event("c")]);
        Wait(0);
        Wire.Accept();
        Assert.Equal(["a,b"], Wire.SentNames);
        Assert.Equal(["c"], Stored);
    }

    [Fact]
    public void PreferencesThatCannotBeSavedDoNotEndTheSending()
    {
        Medium = new ReadOnlyPreferences();
        using var track = Start();
        foreach (var name in new[] { "a", "b" })
        {
            track.LogEvent(Event(name));
            Wait(5);
            Wire.Accept();
        }

        Assert.Equal(["a", "b"], Wire.SentNames);
        Assert.Contains(LoggedMessages, line => line.StartsWith("Error saving job to preferences", StringComparison.Ordinal));
    }

    [Fact]
    public void FloodsCutTheNewestEventsOfABatchAndThenWholeBatches()
    {
        Limits.MaxCallsSentBeforeFlood = 4;
        Limits.MaxBatchesSentBeforeFlood = 2;
        using var track = Start();
        foreach (var batch in new[] { "abc", "def", "gh" })
        {
            track.LogEvents(batch.Select(name => Event(name.ToString())));
            track.SendImmediately();
            if (Wire.Sent.Count <= 2)
            {
                Told.Remove("flushed True");
            }

            if (batch != "gh")
            {
                Wire.Accept();
            }
        }

        Assert.Equal(["abc", "d"], Wire.SentNames.Select(names => names.Replace(",", "")));
        Assert.Equal(
            ["e CallsSentMaxFloodControl", "f CallsSentMaxFloodControl", "g BatchesSentMaxFloodControl", "h BatchesSentMaxFloodControl"],
            Told.Where(told => told.EndsWith("Control", StringComparison.Ordinal)).Order());
        Assert.Empty(Stored);

        track.LogEvent(Event("later"));
        Wait(61);
        Assert.Equal("later", Wire.SentNames[^1]);
    }

    [Fact]
    public void SubscribersCancelCallsAndEventsAndDisturbNothingWhenTheyFail()
    {
        using var track = Start();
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
        track.LogEvents([Event("a"), Event("b")]);
        Wait(5);
        Wire.Accept();

        Assert.Equal(["b"], Wire.SentNames);
        Assert.Equal(["call count Canceled no calls", "a Canceled", "sent 1", "flushed True"], Told);
        Assert.Equal(3, LoggedMessages.Length);
        Assert.Equal("OnBatchFlush() failed (boom)", LoggedMessages[^1]);
        Assert.Empty(Stored);
    }

    [Fact]
    public void OfTheEventsThatTheSdkLogsByItselfTheUnwantedAreLeftOut()
    {
        Config.SetResult(new AutoCollectedEventsConfig
        {
            DisableSession = true,
            DisabledCountCounterDm1Set = ["level_up", ""],
            DisabledAutoCollectionDm2Set = ["plain", "space.semi"],
        });
        using var track = Start();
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

        Wait(5);
        Assert.Equal(["count,count,visit,plainer,count,count,count,visit,Plain,plainer", "session", "Semi"], Wire.SentNames);
        Assert.Equal(12, Stored.Length);
    }

    [Fact]
    public void APausedServiceSendsOnlyWhenItIsAsked()
    {
        using var track = Start();
        track.PauseBatchers();
        LogOnAllWays(track);
        Wait(60);
        Assert.Empty(Wire.Sent);

        track.SendImmediately();
        Assert.Equal(["usual", "urgent", "free"], Wire.SentNames);
        Array.ForEach([0, 1, 2], _ => Wire.Accept());
        track.ResumeBatchers();
        LogOnAllWays(track);
        Wait(60);
        Assert.Equal(6, Wire.Sent.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NobodyIsTracedBeforeTheServerHasAnswered(bool fromTheStart)
    {
        Limits.EnableQtrackTrace = fromTheStart;
        using var track = Start();
        Limits.EnableQtrackTrace = true;
        track.LogEvent(Event("a"));
        track.SendImmediately();
        Assert.Empty(Wire.Sent);
        Assert.EndsWith("addToAllowplayers", LastAttempt.Url);
        Assert.Equal("""{"keys":[{"qid":"5","gid":"77"}]}""", LastRequestBody);

        Respond(500);
        track.SendImmediately();
        Assert.Single(Wire.Sent);
    }

    [Theory]
    [InlineData(true, "call count,a")]
    [InlineData(false, "count,a")]
    public void WhatComesBackFromTheDiskIsTold(bool hearsOfCalls, string expected)
    {
        using (var track = Start(inFiles: true))
        {
            track.LogCount("bread");
            track.LogEvent(Event("a"));
        }

        var told = new List<string?>();
        using var next = Start(inFiles: true);
        next.OnTrackEventLoaded += (_, e) => told.Add(e.TrackEvent!.EventName);
        if (hearsOfCalls)
        {
            next.OnTrackCallLoaded += (_, e) => told.Add($"call {e.TrackCall!.TrackType}");
        }

        RunUntil(() => told.Count == 2);
        Assert.Equal(expected, string.Join(',', told));
    }

    private static void LogOnAllWays(BatchedTrackServiceBase track) => track.LogEvents(
        [Event("usual"), Event("urgent", highPriority: true), Event("free", """{"eventData":{"a":1}}""")]);

    private sealed class ReadOnlyPreferences : InMemoryPreferences
    {
        public override void Save() => throw new IOException("read-only");
    }
}
