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

/// <summary>What happens around a video that the player watches, and what the networks are told of him.</summary>
public sealed class AdRoadTests : IDisposable
{
    private const int Moment = 8;
    private readonly EventRecorder _events = new();
    private readonly PlayedGame _game;

    public AdRoadTests() => _game = new PlayedGame(prepare: _events.Install, hasAds: true);

    private static AdManager Ads => GameServices.GetAdManager();

    private static SimulatedConsentPlatform Platform => (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;

    public void Dispose() => _game.Dispose();

    /// <summary>The farm rests under the video and gets its time back before the reward, which would lose some of it otherwise.</summary>
    [Fact]
    public void EverythingAroundAVideoHasItsOrder()
    {
        LoadVideo();
        _events.Events.Clear();
        _game.Pool.ReplaceSeedBoost(300);
        var (rewards, boost) = (0, 0f);
        Ads.ShowRewardedVideo(() =>
        {
            rewards++;
            boost = _game.Pool.seedBoost.timer;
            Assert.False(GameServices.GetAdService().RewardedAd!.Exists());
            _events.TrackEvent("reward");
        });

        // A second tap comes before the video can be seen.
        Ads.ShowRewardedVideo(() => rewards++);
        _game.Host.RunFrames(4);
        Assert.True(GameLoop.IsPaused);
        var left = _game.Pool.seedBoost.timer;
        _game.Host.Run(9);
        Assert.Equal(left, _game.Pool.seedBoost.timer);

        _game.Host.PressKeys(Key.Back);
        _game.Host.RunFrames(Moment);
        Assert.Equal(1, rewards);
        Assert.InRange(left - boost, 8.9, 9.4);
        Assert.Equal("ad_request impression REWARDED_VID, endgame rewarded, start from_rewarded, reward", string.Join(", ", _events.Events.Select(Describe)));
        Assert.True(Ads.CanShowRewardedVideo());
    }

    /// <summary>The farm was saved when the video came up, and grows for all the time since then.</summary>
    [Fact]
    public void WhoClosesTheGameUnderAVideoLosesNoTime()
    {
        LoadVideo();
        _game.Pool.ReplaceSeedBoost(300);
        Ads.ShowRewardedVideo(static () => Assert.Fail("Nobody has watched it."));
        _game.Host.Run(7);
        Assert.True(GameLoop.IsPaused);
        _game.Restart(TimeSpan.FromMinutes(1));

        // Servers that are slow to answer hold the next start up a little.
        Assert.InRange(_game.Pool.seedBoost.timer, 220, 234);
    }

    [Theory]
    [InlineData(9, false, 987_654)]
    [InlineData(9, true, 987_654)]
    [InlineData(7, false, 0)]
    public void ClosingTheGameDuringAVideoKeepsTheRewardOnlyIfItWasEarned(int secondsWatched, bool closesVideoInTheLastFrame, int reward)
    {
        LoadVideo();
        Ads.ShowRewardedVideo(static () => PlayerUtils.EarnSoftCurrency(987_654));
        _game.Host.Run(secondsWatched);
        Assert.True(GameLoop.IsPaused);
        var gold = _game.Player.softCurrency;
        if (closesVideoInTheLastFrame)
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
            _game.Host.RunFrames();
        }

        _game.Restart();
        Assert.Equal(gold + reward, _game.Player.softCurrency);
    }

    /// <summary>Testers choose it in the console, and the next start follows them.</summary>
    [Fact]
    public void TheServersCanBeAskedBeforeThePlugInStarts()
    {
        _game.Restart(prepare: static () => Preferences.SetInt("QADE.IsInitializationFlowExperimentationEnabled", 1));
        Assert.Equal((true, true), (QADEManager.IsInitializationFlowExperimentationEnabled, GameServices.GetAdService().IsInitialized));
        LoadVideo();
    }

    [Fact]
    public void BrokenSettingsOfAdvertisingCostOnlyTheAdvertisements()
    {
        _game.Restart(prepare: static () =>
        {
            Context.GetInstance().CreateContext(AdsConsts.Context.Name);
            Context.GetInstance().PutData(AdsConsts.Context.Name, AdsConsts.Context.KeyAdSlotPickBehavior, "by the moon");
            PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Start = AdOutcome.NoResponse };
        });
        Ads.ShowBanner();
        Ads.ShowInterstitialFromOrder();
        Ads.ShowRewardedVideo(static () => Assert.Fail("A reward for nothing."));
        _game.Host.Run(1);
        Assert.Equal((false, false), (Ads.CanShowRewardedVideo(), Ads.CanShowInterstitial()));
        Assert.True(SavedGame.HasFarm);
    }

    /// <summary>The platform has the player's answer. What he says there later holds at once.</summary>
    [Fact]
    public void TheNetworksLearnWhatAEuropeanHasDecided()
    {
        Assert.Equal(("{}", false), (PlatformServices.Ads.Consent, PlatformServices.Ads.IsSubjectToGdpr));
        Answer("Refuse all");
        MoveToEurope();
        _game.Restart();
        _game.Host.Run(12);
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);

        // Some companies are allowed before and after the second change.
        Change("Firebase", "AppLovin");
        Assert.Contains("\"applovin\":true", PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Change("AppLovin");
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
    }

    /// <summary>The player has agreed before, but the platform does not start. His answers count again as soon as it does.</summary>
    [Fact]
    public void AEuropeanWhoCannotBeAskedRefuses()
    {
        Answer("Allow all");
        MoveToEurope();
        Platform.Outcome = ConsentPlatformOutcome.Failed;
        _game.Restart();
        AwaitConsents();
        Assert.Contains("\"applovin\":false", PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);

        Platform.Outcome = ConsentPlatformOutcome.Ready;
        ServiceLocator.Instance.GetService<ICMPService>().Initialize(null);
        _game.Host.Run(1);
        Assert.Contains("\"applovin\":true", PlatformServices.Ads.Consent, StringComparison.Ordinal);
    }

    /// <summary>Without any server, no company is known by name.</summary>
    [Theory]
    [InlineData("optimize", "\"applovin\":false")]
    [InlineData("", "{}")]
    public void NobodyHasAgreedOfWhomItIsUnknownWhetherHeIsAsked(string lost, string told)
    {
        _game.World.Faults.Add(new Fault(FaultKind.Lost) { Address = lost });
        _game.Restart(prepare: static () => Array.ForEach(["us_consent_applicable", "data_assignments_cache"], Preferences.Delete));
        AwaitConsents();
        Assert.Contains(told, PlatformServices.Ads.Consent, StringComparison.Ordinal);
        Assert.True(PlatformServices.Ads.IsSubjectToGdpr);
        _game.World.Faults.Clear();
        _game.Restart();
        Assert.False(PlatformServices.Ads.IsSubjectToGdpr);
    }

    [Fact]
    public void AdvertisersForgetWhoHasSignedOutOfTheSocialNetwork()
    {
        ((SimulatedNetwork)PlatformServices.SocialNetwork).LoginOutcome = SimulatedLoginOutcome.SignInLastPlayer;
        var network = ServiceLocator.Instance.GetService<IFacebookService>();
        network.Login(null, null);
        _game.Await(network.IsLoggedIn);
        Assert.Contains("facebookId", Described, StringComparison.Ordinal);
        Assert.Contains("facebookToken", Described, StringComparison.Ordinal);
        network.Logout();
        Assert.DoesNotContain("facebook", Described, StringComparison.Ordinal);
    }

    /// <summary>The servers hear of it once.</summary>
    [Fact]
    public void ACrashIsToldAtTheNextStart()
    {
        _game.Restart(prepare: static () => Preferences.SetText("practice_ads_crash", "1"));
        Assert.Contains("\"custom.qade_crashData.didCrashLastSession\":true", Configuration, StringComparison.Ordinal);
        _game.Restart();
        Assert.Contains("\"custom.qade_crashData.didCrashLastSession\":false", Configuration, StringComparison.Ordinal);
    }

    /// <summary>What was asked when the ads started.</summary>
    private static string Configuration => WebJournal.Read().Last(static record => record.Address.EndsWith("getInitConfig", StringComparison.Ordinal)).Request;

    /// <summary>What the ad servers are told of the player from now on.</summary>
    private static string Described => new BaseAdEngineRequest(new AdEngineRequestParameters()).GetRequestBody();

    private static string Describe((string Name, IDictionary<string, string?> Values) told) =>
        string.Join(' ', told.Values.Where(static pair => pair.Key is "type" or "ad_unit_id").Select(static pair => pair.Value).Prepend(told.Name));

    /// <summary>Both the game and the servers take their time. Were the game much faster, it would give up servers that only are busy.</summary>
    private void AwaitConsents() => _game.AwaitServers(static () => PlatformServices.Ads.Consent != null);

    private void MoveToEurope()
    {
        var kinds = JsonNode.Parse(Resources.ReadText("Data/playerkinds")!)!;
        foreach (var (name, variant) in kinds["European Union, asked by the consent platform"]!.AsObject())
        {
            _game.World.Records<JsonObject>("experiments").Set(name, new JsonObject { ["variants"] = new JsonArray(variant!.DeepClone()) });
        }
    }

    private void Answer(string answer)
    {
        PlatformServices.ConsentPlatform.ShowFirstLayer(static _ => { });
        _game.Host.Run(0.5);
        Touch(answer);
    }

    /// <summary>As in the privacy settings.</summary>
    private void Change(params string[] companies)
    {
        ServiceLocator.Instance.GetService<ICMPService>().ShowSettingsDialog(null, null);
        _game.Host.Run(0.5);
        foreach (var name in companies.Append("Save my choice"))
        {
            Touch(name);
        }
    }

    private void Touch(string name)
    {
        _game.Host.Tap(SceneObject.Find(name)!);
        _game.Host.Run(0.5);
    }

    private void LoadVideo()
    {
        Ads.PrepareRewardedVideo();
        _game.Host.RunFrames(Moment);
        Assert.True(Ads.CanShowRewardedVideo());
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewer.Player };
    }
}
