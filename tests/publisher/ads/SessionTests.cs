/*
 * Takes an ad session through its start, its consents and changes of player, with servers, plug-in
 * and consent platform that can be made to fail. A test first arranges refusals, records or a
 * platform, then calls Begin or Start, since much of this is read during the start. Finished
 * gathers one entry for each reported end of a start, the network's name and whether it succeeded.
 * Ads.Consent and Ads.IsSubjectToGdpr show what has reached the plug-in. The platforms at the end
 * of the class either answer nothing or know a single decision.
 */
using System.Text.Json.Nodes;
using Nexo;
using Outside;
using Outside.Advertising;
using Outside.Consent;
using Outside.Phone;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>A session with the ad plug-in, from its start to a new player.</summary>
public sealed class SessionTests : AdEngineTest
{
    /// <summary>
    /// Names the request to refuse, and also serves as the end of the address by which the request
    /// is found in the journal.
    /// </summary>
    private const string Config = "getInitConfig";
    private const string Expired = "zav.auth.expired";
    private const string Plugin = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    /// <summary>Whatever fails, everybody who waits for the start hears of its end, once. More attempts take some seconds.</summary>
    [Theory]
    [InlineData(false, null, null, "applovin True", 0)]
    [InlineData(false, "session", null, "applovin True", 0)]
    [InlineData(false, Config, null, "applovin True", 11)]
    [InlineData(true, null, null, "applovin True", 0)]
    [InlineData(true, "session", null, "unknown False", 0)]
    [InlineData(true, Config, null, "unknown False", 1)]
    [InlineData(true, Config, Expired, "unknown False", 3)]
    public void EachStartEndsOnce(bool asksFirst, string? refused, string? category, string expected, double seconds)
    {
        // Decides whether a refusal matters: if the servers are asked first, a refused session or
        // configuration ends the start with "unknown False"; otherwise the plug-in starts all the
        // same.
        QADEManager.IsInitializationFlowExperimentationEnabled = asksFirst;
        if (refused != null)
        {
            Refuse(refused, category ?? "");
        }

        Start();
        var taken = Await(() => Finished.Count > 0);
        // Await gives the seconds that passed, and one second of tolerance is allowed: 11 means
        // from 11 to 12.
        Assert.InRange(taken, seconds, seconds + 1);
        // Runs far past the end of the start, so that a second report would be caught.
        Host.Run(70);
        Assert.Equal([expected], Finished);
    }

    [Fact]
    public void APluginThatCannotStartSaysSo()
    {
        Behave(static manners => manners with { Start = AdOutcome.Failed });
        Begin();
        // The network's name is known here, because the plug-in itself failed. When the servers
        // prevent the start, the name is "unknown".
        Assert.Equal(["applovin False"], Finished);
    }

    [Fact]
    public void AnExpiredSessionIsRenewedBeforeThePluginStarts()
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = true;
        // The refusals run out after four, so the start can still succeed, unlike the case above
        // in which they do not end.
        Refuse(Config, Expired, times: 4);
        Begin();
        Assert.Equal(["applovin True"], Finished);
        // Three requests for a session mean that two followed the first one within a single start.
        Assert.Equal(3, Asked.Count(static path => path.EndsWith("/session", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheServersCanForbidTheWholePlugin()
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = true;
        // The configuration is fetched during the start, so the record must be there before Begin.
        World.Records<object>("ad configuration").Set("here", new { nativeLayerDisabled = true });
        Begin();
        Assert.Equal(["unknown False"], Finished);
        Assert.False(Facade.IsStarted());
    }

    [Theory]
    [InlineData(0, null, "", "Empty appID Empty appVersion Invalid clientId: 0")]
    [InlineData(1, "id", "1.0", "")]
    public void WhatMustBeKnownIsDemanded(int clientId, string? appId, string appVersion, string expected)
    {
        Assert.Equal(expected, Facade.ValidateInitializeSDKParameters(clientId, appId, appVersion));
        Facade.InitializeSDKWithQadeContext(clientId, appId, null, appVersion);
        // No frame runs in between: missing values are reported within the call itself, while a
        // valid start has not yet ended and leaves the list empty.
        Assert.Equal(expected.Length > 0 ? ["unknown False"] : [], Finished);
    }

    /// <summary>A second session beside the first would hear everything twice.</summary>
    [Fact]
    public void AnotherSessionBeginsOnlyAfterTheFirst()
    {
        Begin();
        // Serves as a mark: as long as this ad exists, no new session has replaced the old one.
        Facade.CreateRewardedAd("slot");
        Start();
        Host.Run(2);
        Assert.Single(Finished);
        Assert.True(Facade.IsRewardedAdExists("slot"));

        Facade.Dispose();
        // Dispose ends the session but leaves the ads. They go when the next session starts, as
        // checked below.
        Assert.True(Facade.IsRewardedAdExists("slot"));
        Assert.False(Facade.IsStarted());
        // Added after Dispose, because the listeners from before it no longer hear anything;
        // otherwise a second "applovin True" would stand in the list.
        Facade.OnSDKInitialized.AddListener((sdk, _) => Finished.Add($"again {sdk}"));
        Start();
        Assert.False(Facade.IsRewardedAdExists("slot"));
        Await(() => Finished.Count > 1);
        Assert.Equal(["applovin True", "again applovin"], Finished);
    }

    /// <summary>The owner of the consent platform decides when its decisions go to the networks.</summary>
    [Theory]
    [InlineData(false, "\"applovin\":false", true)]
    [InlineData(true, "\"applovin\":true", true)]
    [InlineData(null, "{}", false)]
    public void TheNetworksHearWhatThePlayerHasDecided(bool? isAllowed, string expected, bool isSubject)
    {
        // In passive mode, the decisions wait until the game calls ReadyToApplyConsent or signals
        // that the law does not apply.
        Begin(new QadeContext(null, "2.18.4", cmpPassiveMode: true));
        if (isAllowed == null)
        {
            Facade.SignalNotSubjectToGdpr();
        }
        else
        {
            PlatformServices.ConsentPlatform = new DecidedPlatform(isAllowed.Value);
            Facade.ReadyToApplyConsent();
            // This platform has no Data and so never calls back about advertisers. The time lets
            // the wait for that answer run out, after which the decision is passed on without it.
            Host.Run(11);
        }

        Assert.Contains(expected, Ads.Consent, StringComparison.Ordinal);
        Assert.Equal(isSubject, Ads.IsSubjectToGdpr);
    }

    /// <summary>The player may have agreed to a company, but not to its partners.</summary>
    [Fact]
    public void WhomThePlayerRefusesAmongAdvertisersGetsNothing()
    {
        // Two keys lead to the same network: the ID of the company on the platform, and its name
        // among the advertisers.
        World.Records<JsonObject>("ad configuration").Set("here", new JsonObject
        {
            ["cmp_ad_consent"] = new JsonObject { ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false },
            ["cmp_mapping_fHczTMzX8"] = "applovin",
            ["cmp_mapping_AppLovin Ltd"] = "applovin",
        });
        Begin(new QadeContext(null, "2.18.4", cmpPassiveMode: true));
        PlatformServices.ConsentPlatform = new DecidedPlatform(isAllowed: true)
        {
            Data = new TCFData(new Dictionary<int, bool>(), "") { VendorsByName = new Dictionary<string, bool> { ["AppLovin Ltd"] = false } },
        };
        Facade.ReadyToApplyConsent();
        // No time needs to pass, since GetTCFData answers at once if there is Data.
        Assert.Equal("""{"applovin":false}""", Ads.Consent);
    }

    /// <summary>Whatever the platform supposes until he has answered.</summary>
    [Fact]
    public void WhoIsStillToBeAskedHasAllowedNothing()
    {
        // Set before Begin, which initializes the platform. It claims consent but also says that
        // the player must still be asked, and the latter wins.
        PlatformServices.ConsentPlatform = new DecidedPlatform(isAllowed: true) { Data = new TCFData(new Dictionary<int, bool>(), "") };
        Begin();
        Assert.Contains("\"applovin\":false", Ads.Consent, StringComparison.Ordinal);
        Assert.True(Ads.IsSubjectToGdpr);
    }

    [Fact]
    public void TheNextPlayerInheritsNoDecisions()
    {
        var players = new List<string?>();
        Facade.SetUserPlayerId("123");
        Begin();
        ConsentManager.Instance.ReadyToCollectConsent();
        // Gives the dialog time to open before its button is tapped, and the next wait lets the
        // decision arrive.
        Host.Run(0.5);
        Host.Tap(SceneObject.Find("Allow all")!);
        Host.Run(0.5);
        Assert.Contains("\"applovin\":true", Ads.Consent, StringComparison.Ordinal);

        // Added only now, so that the list holds nothing but the change to the second player.
        Facade.OnSetPlayerIdCompleted.AddListener((user, _) => players.Add(user.PlayerId));
        Facade.SetUserPlayerId("456");
        Await(() => players.Count > 0);
        // Null means that the plug-in holds no decision at all, which differs from an empty set of
        // decisions, "{}".
        Assert.Null(Ads.Consent);
        // Essential companies may keep their consent, as they do not depend on the player's
        // choice.
        Assert.DoesNotContain(PlatformServices.ConsentPlatform.GetConsents()!, static company => company is { Status: true, IsEssential: false });
    }

    [Theory]
    [InlineData(false, true, 1)]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 0)]
    public void TheConsentSettingsHaveACrossWhenTheGameWantsOne(bool hasAnswered, bool isWanted, int ends)
    {
        var ended = 0;
        Begin();
        if (hasAnswered)
        {
            ConsentManager.Instance.ReadyToCollectConsent();
            Host.Run(0.5);
            Host.Tap(SceneObject.Find("Allow all")!);
        }

        Facade.ShowConsentSettingsDialog(isWanted, _ => ended++);
        Host.Run(0.5);
        // The back key closes the dialog only if it has a cross, and closing is what calls the
        // callback. An earlier answer makes no difference to that.
        Host.PressKeys(Key.Back);
        Assert.Equal(ends, ended);
    }

    /// <summary>An old decision must never take the place of a newer one.</summary>
    [Fact]
    public void OnlyTheLastDecisionWaitsForThePlugin()
    {
        _ = new AdsRunner();
        AdsRunnerBase.ApplyConsent("""{"applovin":true}""", true);
        AdsRunnerBase.ApplyConsent("""{"applovin":false}""", true);
        // Without a session, nothing reaches the plug-in. The decision is kept, and the second one
        // replaces the first.
        Assert.Null(Ads.Consent);
        Begin(new QadeContext(null, "2.18.4", cmpPassiveMode: true));
        Assert.Equal("""{"applovin":false}""", Ads.Consent);
        // Once the plug-in runs, a decision goes straight through without waiting.
        AdsRunnerBase.ApplyConsent("{}", false);
        Assert.Equal("{}", Ads.Consent);
    }

    /// <summary>A platform that is silent must not hold back the start for ever, nor answer questions that came after.</summary>
    [Fact]
    public void ASilentConsentPlatformRefusesForAll()
    {
        // Never calls back, neither with success nor with an error, so the start has to go on by
        // itself and treats the silence as a refusal.
        PlatformServices.ConsentPlatform = new SilentPlatform();
        Begin();
        Assert.Equal(["applovin True"], Finished);
        Assert.Contains("\"applovin\":false", Ads.Consent, StringComparison.Ordinal);
        Assert.True(Ads.IsSubjectToGdpr);
    }

    /// <summary>The plug-in then asks in its own way.</summary>
    [Fact]
    public void WhoCannotAskTheServersLeavesConsentsToThePlugin()
    {
        var errors = new List<string>();
        EngineConsole.MessageLogged += (text, _, kind) => errors.AddRange(kind == MessageKind.Error ? [text] : []);
        // Passes on everything but the question about the device. The wrapper must be registered
        // before the start, which asks it.
        PlatformServices.Java.Register(Plugin, new SpeechlessPlugin(PlatformServices.Java.GetClass(Plugin)));
        Begin();
        Assert.Equal(["applovin True"], Finished);
        // The text of the exception appears in the message, so it was caught while the request was
        // being made, and the start went on.
        Assert.Equal(["Error occured while making a /getInitConfig call \"Nobody knows.\""], errors);
        Assert.Contains("setGDPRConsent", Ads.Events);
    }

    /// <summary>The platform then forgets the player, but nobody has allowed anything.</summary>
    [Fact]
    public void DecisionsThatCannotBeRestoredRefuseForAll()
    {
        World.Records<JsonObject>("ad configuration").Set("here", new JsonObject
        {
            ["cmp_ad_consent"] = new JsonObject
            {
                ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false, ["cmp_controller_id"] = "of nobody",
            },
            ["cmp_mapping_fHczTMzX8"] = "applovin",
        });
        Begin();
        Assert.Equal(("""{"applovin":false}""", true), (Ads.Consent, Ads.IsSubjectToGdpr));
    }

    /// <summary>What advertisers are told may come late, or never. What the player has decided since then holds all the same.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALateAnswerBringsNoOldDecisionBack(bool isSubjectStill)
    {
        Begin(new QadeContext(null, "2.18.4", cmpPassiveMode: true));
        PlatformServices.ConsentPlatform = new DecidedPlatform(isAllowed: true);
        Facade.ReadyToApplyConsent();
        // Short enough that the first decision is still waiting for the advertisers' answer, which
        // never comes.
        Host.Run(5);
        if (isSubjectStill)
        {
            // This platform has Data and answers at once, so its refusal overtakes the decision
            // that is still waiting.
            PlatformServices.ConsentPlatform = new DecidedPlatform(isAllowed: false) { Data = new TCFData(new Dictionary<int, bool>(), "") };
            Facade.ReadyToApplyConsent();
        }
        else
        {
            Facade.SignalNotSubjectToGdpr();
        }

        var decided = Ads.Consent;
        // Lasts beyond the wait of the first decision. If that were still applied, the values
        // would differ from those remembered.
        Host.Run(11);
        Assert.Equal((decided, isSubjectStill), (Ads.Consent, Ads.IsSubjectToGdpr));
    }

    /// <summary>The platform's owner alone may have it forget the player.</summary>
    [Fact]
    public void AForeignConsentPlatformForgetsNothing()
    {
        var answers = new List<string?>();
        ConsentManager.Instance.EnablePassiveMode = true;
        ConsentManager.Instance.ClearUserSession(answers.Add, shouldHardReset: false);
        // The refusal comes through the callback within the call, so no frame has to run before
        // the check.
        Assert.Equal(["ConsentManager: ClearUserSession cannot be invoked when Passive Mode is enabled"], answers);
    }

    /// <summary>What cannot be read is noted, and nobody hears of an impression that was none.</summary>
    [Theory]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{}"}""", 1, 0)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":{},"revenueDetails":{}}""", 0, 1)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{","revenueDetails":"{}"}""", 0, 1)]
    [InlineData("OnSessionStartFailure", "{", 0, 1)]
    public void MessagesAreReadWithCare(string message, string text, int impressions, int warnings)
    {
        // The details are JSON texts within JSON. The text "{}" can be read and missing revenue is
        // accepted, but a bare object or the broken text "{" brings a warning and no event.
        Begin();
        var (seen, warned) = (0, 0);
        Facade.OnDidTrackImpressionData.AddListener(_ => seen++);
        // Subscribed after the start, so that only warnings about this message are counted.
        EngineConsole.MessageLogged += (_, _, kind) => warned += kind == MessageKind.Warning ? 1 : 0;
        NativeMessages.Send("QuenzaMobileAdsObject", message, text);
        Host.RunFrames(2);
        Assert.Equal((impressions, warnings), (seen, warned));
    }

    [Fact]
    public void ANewPlayerIsTakenOverWithoutAnotherStart()
    {
        var players = new List<string?>();
        Facade.OnSetPlayerIdCompleted.AddListener((user, _) => players.Add(user.PlayerId));
        Begin();
        Facade.SetUserPlayerId("123");
        Await(() => players.Count > 0);
        // The same player again raises no event, so "123" stands only once in the list below.
        Facade.SetUserPlayerId("123");
        // Even if the servers refuse a session for the new player, the change is completed and no
        // further start is reported.
        Refuse("session");
        Facade.SetUserPlayerId("456");
        Await(() => players.Count > 1);
        Assert.Equal(["123", "456"], players);
        Assert.Single(Finished);
        // A new context takes the ID from what was stored, so this shows that the change was saved
        // too.
        Assert.Equal("456", new UserContext().PlayerId);
    }

    [Fact]
    public void ANewPlayerDuringTheStartDoesNotHoldItBack()
    {
        // Keeps the servers from granting a session, so the change of player falls into a start
        // that gets no help from them.
        Refuse("session");
        Start();
        // Waits for the start to be under way, so that the change comes neither before it nor
        // after its end.
        Await(static () => Ads.Events.Any(static text => text.StartsWith("initializedConfig", StringComparison.Ordinal)));
        Facade.SetUserPlayerId("123");
        Await(() => Finished.Count > 0);
        // Leaves time for a second report, which the change of player might cause.
        Host.Run(2);
        Assert.Equal(["applovin True"], Finished);
    }

    /// <summary>By then the servers want a new session. Without their answer the plug-in would forget the decision.</summary>
    [Fact]
    public void APlayerWhoComesHoursLaterTakesNoDecisionAway()
    {
        var players = 0;
        Facade.OnSetPlayerIdCompleted.AddListener((_, _) => players++);
        Begin(new QadeContext(null, "2.18.4", cmpPassiveMode: true));
        Facade.SignalNotSubjectToGdpr();
        // Moves only the clock, without running the frames in between.
        Host.Now += TimeSpan.FromHours(2);
        Facade.SetUserPlayerId("123");
        Await(() => players > 0);
        // A lost decision would be null here. In passive mode, the decision stays even though the
        // player changes.
        Assert.Equal("{}", Ads.Consent);
    }

    /// <summary>The servers learn who the player is, and the developers' page does not show what proves it.</summary>
    [Fact]
    public void TheConfigurationIsAskedForThePlayer()
    {
        // What is known of the player must be set before the start, as the request for the
        // configuration is sent during it.
        Facade.SetUserFacebook("ada", "facebook secret");
        Facade.AddCustomTargetingParameter("farm", "green");
        var user = new UserContext();
        user.UserAuthInfo("47", "123", "session secret", null);
        Begin(new QadeContext(user, "2.18.4", cmpPassiveMode: true));
        // Single also demands that the configuration was asked for exactly once.
        var request = WebJournal.Read().Single(static record => record.Address.EndsWith(Config, StringComparison.Ordinal)).Request;
        Assert.Contains("\"alternateUserId.facebookId\":\"ada\"", request, StringComparison.Ordinal);
        Assert.Contains("\"farm\":\"green\"", request, StringComparison.Ordinal);
        Assert.Contains("\"user.authInfo\":", request, StringComparison.Ordinal);
        Assert.Contains("\"client.nexoVersion\":\"13.5.0\"", request, StringComparison.Ordinal);
        // Both secrets given above contain this word, so one check covers the two. The key
        // user.authInfo must remain, only without what proves the player.
        Assert.DoesNotContain("secret", request, StringComparison.Ordinal);
    }

    /// <summary>Does everything but tell of the device.</summary>
    private sealed class SpeechlessPlugin(JavaClass plugin) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method == "getDeviceInfo" ? throw new InvalidOperationException("Nobody knows.") : plugin.Invoke(method, arguments);
    }

    /// <summary>
    /// Accepts each call and never calls back, which forces the callers to rely on their own time
    /// limits. The virtual members are those that the platform below answers.
    /// </summary>
    private class SilentPlatform : IConsentPlatform
    {
        public virtual bool IsInitialized => false;

        public virtual void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError)
        {
        }

        public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError)
        {
        }

        public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError)
        {
        }

        public void ShowFirstLayer(Action<ConsentResponse> onDismiss)
        {
        }

        public void ShowSecondLayer(Action<ConsentResponse> onDismiss)
        {
        }

        public virtual IReadOnlyList<ServiceConsent>? GetConsents() => null;

        public virtual void GetTCFData(Action<TCFData> callback)
        {
        }
    }

    /// <summary>Knows the player's decision about one company, but never says what advertisers share.</summary>
    private sealed class DecidedPlatform(bool isAllowed) : SilentPlatform
    {
        /// <summary>
        /// Null stands for a platform that leaves the question about advertisers unanswered;
        /// otherwise the callback runs within GetTCFData.
        /// </summary>
        public TCFData? Data { get; init; }

        public override bool IsInitialized => true;

        /// <summary>The player is still to be asked.</summary>
        public override void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError) =>
            onSuccess(new ConsentReadyStatus(ShouldCollectConsent: true, GetConsents()));

        public override void GetTCFData(Action<TCFData> callback)
        {
            if (Data != null)
            {
                callback(Data);
            }
        }

        /// <summary>
        /// The ID is the one that the records above map to applovin, so this single decision
        /// becomes the network's.
        /// </summary>
        public override IReadOnlyList<ServiceConsent> GetConsents() => [new("fHczTMzX8", isAllowed, "AppLovin", false)];
    }
}
