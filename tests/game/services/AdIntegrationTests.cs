using System.Text.Json.Nodes;
using Backend;
using Game.Tests.Menus;
using Nexo;
using Outside;
using Outside.Advertising;
using Outside.Consent;
using Outside.Social;
using Quenza.Ads;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the events around a rewarded video, and which data advertising networks receive.</summary>
public sealed class AdIntegrationTests : IDisposable
{
    private const int FramesToSettle = 8;
    private readonly EventRecorder _events = new();
    private readonly HeadlessGame _game;

    public AdIntegrationTests() => _game = new HeadlessGame(configure: _events.Install, hasAds: true);

    private static AdManager Ads => GameServices.GetAdManager();

    private static SimulatedConsentPlatform ConsentPlatform => (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The farm is paused during the video. It catches up before the reward is granted. Otherwise, a rewarded boost would lose that time.
    /// </summary>
    [Fact]
    public void EventsOfARewardedVideoHaveTheRightOrder()
    {
        LoadVideo();
        _events.Events.Clear();
        _game.Pool.ReplaceSeedBoost(300);
        var rewardCount = 0;
        var boostTimeAtReward = 0f;
        Ads.ShowRewardedVideo(() =>
        {
            rewardCount++;
            boostTimeAtReward = _game.Pool.seedBoost.timer;
            Assert.False(GameServices.GetAdService().RewardedAd!.Exists());

            _events.TrackEvent("reward");
        });

        // The player taps again before the video is visible.
        Ads.ShowRewardedVideo(() => rewardCount++);
        _game.Host.RunFrames(4);
        Assert.True(GameLoop.IsPaused);

        var remainingBoostTime = _game.Pool.seedBoost.timer;

        // The video takes eight seconds. The farm stands still until the player closes it.
        _game.Host.Run(9);
        Assert.Equal(remainingBoostTime, _game.Pool.seedBoost.timer);

        _game.Host.PressKeys(Key.Escape);
        _game.Host.RunFrames(FramesToSettle);
        Assert.Equal(1, rewardCount);
        Assert.InRange(remainingBoostTime - boostTimeAtReward, 8.9, 9.4);
        Assert.Equal(
            "ad_request impression REWARDED_VID, endgame rewarded, start from_rewarded, reward",
            string.Join(", ", _events.Events.Select(FormatEvent)));
        Assert.True(Ads.CanShowRewardedVideo());
    }

    /// <summary>The farm is saved when the video starts, and the time since then counts at the next start.</summary>
    [Fact]
    public void ClosingTheGameDuringAVideoLosesNoTime()
    {
        LoadVideo();
        _game.Pool.ReplaceSeedBoost(300);
        Ads.ShowRewardedVideo(static () => Assert.Fail("Nobody has watched it."));
        _game.Host.Run(7);
        Assert.True(GameLoop.IsPaused);

        _game.Restart(TimeSpan.FromMinutes(1));

        // Of the 300 seconds, 7 have passed before the restart and 60 afterwards. A slow backend delays the start a little.
        Assert.InRange(_game.Pool.seedBoost.timer, 220, 234);
    }

    /// <summary>The player has earned the reward after eight seconds.</summary>
    [Theory]
    [InlineData(9, false, 987_654)]
    [InlineData(9, true, 987_654)]
    [InlineData(7, false, 0)]
    public void ClosingTheGameDuringAVideoKeepsTheRewardOnlyIfItWasEarned(
        int secondsWatched, bool closesVideoInTheLastFrame, int expectedReward)
    {
        LoadVideo();
        Ads.ShowRewardedVideo(static () => PlayerUtils.EarnSoftCurrency(987_654));
        _game.Host.Run(secondsWatched);
        Assert.True(GameLoop.IsPaused);

        var goldBefore = _game.Player.softCurrency;
        if (closesVideoInTheLastFrame)
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Escape));
            _game.Host.RunFrames();
        }

        _game.Restart();
        Assert.Equal(goldBefore + expectedReward, _game.Player.softCurrency);
    }

    [Fact]
    public void ClosingTheGameDuringAVideoReportsTheReward()
    {
        // This run sends its events to the studio. The first run only records them.
        _game.Restart();
        LoadVideo();
        Ads.ShowRewardedVideo(static () => GameServices.GetAnalytics().TrackEvent("reward"));
        _game.Host.Run(9);
        _game.Restart();
        _game.WaitForBackend(() =>
            _game.Backend.Records<JsonObject>("game-events").All().Exists(static record => $"{record["d"]!["ev"]}" == "reward"));
    }

    /// <summary>Testers choose this order in the test console. It takes effect at the next start of the game.</summary>
    [Fact]
    public void TheConfigurationCanBeLoadedBeforeThePluginStarts()
    {
        _game.Restart(configure: static () => Preferences.SetInt("QADE.IsInitializationFlowExperimentationEnabled", 1));
        Assert.True(QADEManager.IsInitializationFlowExperimentationEnabled);
        Assert.True(GameServices.GetAdService().IsInitialized);

        LoadVideo();
    }

    [Fact]
    public void InvalidAdSettingsOnlyDisableAdvertisements()
    {
        _game.Restart(configure: static () =>
        {
            Context.GetInstance().CreateContext(AdsConsts.Context.Name);
            Context.GetInstance().PutData(AdsConsts.Context.Name, AdsConsts.Context.KeyAdSlotPickBehavior, "by the moon");
            PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Start = AdOutcome.NoResponse };
        });
        Ads.ShowBanner();
        Ads.ShowInterstitialFromOrder();
        Ads.ShowRewardedVideo(static () => Assert.Fail("A reward for nothing."));
        _game.Host.Run(1);
        Assert.False(Ads.CanShowRewardedVideo());
        Assert.False(Ads.CanShowInterstitial());
        Assert.True(SavedGame.HasFarm);
    }

    /// <summary>The consent platform stores the player's decision. Later changes take effect immediately.</summary>
    [Fact]
    public void AdNetworksReceiveTheConsentOfEuropeanPlayers()
    {
        // At first, the player is not in the European Union.
        Assert.Equal("{}", PlatformServices.Ads.Consent);
        Assert.False(PlatformServices.Ads.IsSubjectToGdpr);

        AnswerConsentDialog("Refuse all");
        SimulateEuropeanPlayer();
        _game.Restart();
        _game.Host.Run(12);
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);

        // Firebase remains allowed afterwards, so the second change affects only AppLovin.
        ToggleConsents("Firebase", "AppLovin");
        Assert.Contains("\"applovin\":true", PlatformServices.Ads.Consent, StringComparison.Ordinal);

        ToggleConsents("AppLovin");
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
    }

    /// <summary>
    /// The player has agreed before, but the consent platform does not start. Their decisions apply again as soon as it does.
    /// </summary>
    [Fact]
    public void EuropeanPlayersWithoutAConsentPlatformCountAsRefusing()
    {
        AnswerConsentDialog("Allow all");
        SimulateEuropeanPlayer();
        ConsentPlatform.Outcome = ConsentPlatformOutcome.Failed;
        _game.Restart();
        WaitForConsents();
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);

        ConsentPlatform.Outcome = ConsentPlatformOutcome.Ready;
        ServiceLocator.Instance.GetService<ICMPService>().Initialize(null);
        _game.Host.Run(1);
        Assert.Contains("\"applovin\":true", PlatformServices.Ads.Consent, StringComparison.Ordinal);
    }

    /// <summary>
    /// The ad engine loads its configuration again when the player's ID changes. If that fails, it resets the consent in the ad plug-in.
    /// </summary>
    [Fact]
    public void ARefusalStillAppliesAfterThePlayerIdChanges()
    {
        AnswerConsentDialog("Refuse all");
        SimulateEuropeanPlayer();

        // This start stores that the GDPR applies. With backend faults, the next start may not wait for the response.
        _game.Restart();
        var failingRequest = new Fault(FaultKind.Refusing) { Address = "getInitConfig" };
        _game.Backend.Faults.Add(failingRequest);
        _game.Restart();
        RunUntilWithBackend(static () => PlatformServices.Ads.Consent != null);

        // The names of the ad networks are part of the configuration.
        Assert.Equal("{}", PlatformServices.Ads.Consent);
        _game.Backend.Faults.Clear();
        ChangePlayerId("1");
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);

        _game.Backend.Faults.Add(failingRequest);
        ChangePlayerId("2");
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
    }

    /// <summary>The names of the companies are also loaded from a server. They are unknown if no server can be reached.</summary>
    /// <param name="unreachableService">A part of the addresses that cannot be reached. An empty string stands for all servers.</param>
    [Theory]
    [InlineData("optimize", "\"applovin\":false")]
    [InlineData("", "{}")]
    public void PlayersCountAsRefusingIfTheApplicableLawIsUnknown(string unreachableService, string expectedConsent)
    {
        _game.Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = unreachableService });
        string[] cachedResponses = ["us_consent_applicable", "data_assignments_cache"];
        _game.Restart(configure: () => Array.ForEach(cachedResponses, Preferences.Delete));
        WaitForConsents();
        Assert.Contains(expectedConsent, PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);

        _game.Backend.Faults.Clear();
        _game.Restart();
        Assert.False(PlatformServices.Ads.IsSubjectToGdpr);
    }

    [Fact]
    public void SigningOutRemovesSocialNetworkDataFromAdRequests()
    {
        ((SimulatedNetwork)PlatformServices.SocialNetwork).LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        var network = ServiceLocator.Instance.GetService<IFacebookService>();
        network.Login(success: null, failure: null);
        _game.WaitFor(network.IsLoggedIn);
        Assert.Contains("facebookId", AdRequestBody, StringComparison.Ordinal);
        Assert.Contains("facebookToken", AdRequestBody, StringComparison.Ordinal);

        network.Logout();
        Assert.DoesNotContain("facebook", AdRequestBody, StringComparison.Ordinal);
    }

    /// <summary>The crash is reported only once.</summary>
    [Fact]
    public void ACrashIsReportedAtTheNextStart()
    {
        // The ad plug-in stores the time of a crash under this key.
        _game.Restart(configure: static () => Preferences.SetText("practice_ads_crash", "1"));
        Assert.Contains("\"custom.qade_crashData.didCrashLastSession\":true", ConfigurationRequest, StringComparison.Ordinal);
        _game.Restart();
        Assert.Contains("\"custom.qade_crashData.didCrashLastSession\":false", ConfigurationRequest, StringComparison.Ordinal);
    }

    /// <summary>The latest request for the configuration of advertisements.</summary>
    private static string ConfigurationRequest =>
        WebJournal.Read().Last(static entry => entry.Address.EndsWith("getInitConfig", StringComparison.Ordinal)).Request;

    /// <summary>The body that the next request to the ad servers would have. It contains data about the player.</summary>
    private static string AdRequestBody => new BaseAdEngineRequest(new AdEngineRequestParameters()).GetRequestBody();

    private static string FormatEvent((string Name, IDictionary<string, string?> Values) reportedEvent)
    {
        var values = reportedEvent.Values.Where(static pair => pair.Key is "type" or "ad_unit_id").Select(static pair => pair.Value);
        return string.Join(' ', values.Prepend(reportedEvent.Name));
    }

    /// <summary>
    /// Waits until the consents are known. Simulated time passes slowly in the meantime, or the game would treat a busy backend as
    /// unavailable.
    /// </summary>
    private void WaitForConsents() => _game.WaitForBackend(static () => PlatformServices.Ads.Consent != null);

    private void SimulateEuropeanPlayer()
    {
        var kinds = JsonNode.Parse(Resources.ReadText("Data/playerkinds")!)!;
        foreach (var (name, variant) in kinds["European Union, asked by the consent platform"]!.AsObject())
        {
            var onlyVariant = new JsonObject { ["variants"] = new JsonArray(variant!.DeepClone()) };
            _game.Backend.Records<JsonObject>("experiments").Set(name, onlyVariant);
        }
    }

    /// <summary>Notifies the ad engine of a new player ID, and waits until it has switched to this ID.</summary>
    private void ChangePlayerId(string playerId)
    {
        var isChanged = false;
        QADEManager.Instance!.OnSetPlayerIdCompleted.AddListener((_, _) => isChanged = true);
        QADEManager.Instance.SetUserPlayerId(playerId);
        RunUntilWithBackend(() => isChanged);
        _game.Host.RunFrames(FramesToSettle);
    }

    /// <summary>
    /// Runs frames until the condition is met. Game time stands still while the backend is working, because requests would otherwise time
    /// out on a busy computer.
    /// </summary>
    private void RunUntilWithBackend(Func<bool> condition)
    {
        _game.RunUntil(WaitAndCheck, timeoutSeconds: 90);

        bool WaitAndCheck()
        {
            _game.WaitFor(() => !_game.HasPendingRequests);
            return condition();
        }
    }

    private void AnswerConsentDialog(string answer)
    {
        PlatformServices.ConsentPlatform.ShowFirstLayer(static _ => { });
        _game.Host.Run(0.5);
        TapAndWait(answer);
    }

    /// <summary>Toggles the consent for companies, as the player does in the privacy settings.</summary>
    private void ToggleConsents(params string[] companies)
    {
        ServiceLocator.Instance.GetService<ICMPService>().ShowSettingsDialog(onDismiss: null, onFailToShow: null);
        _game.Host.Run(0.5);
        foreach (var name in companies.Append("Save my choice"))
        {
            TapAndWait(name);
        }
    }

    private void TapAndWait(string name)
    {
        _game.Host.Tap(SceneObject.Find(name)!);
        _game.Host.Run(0.5);
    }

    private void LoadVideo()
    {
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(FramesToSettle);
        Assert.True(Ads.CanShowRewardedVideo());

        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewerBehavior.Player };
    }
}
