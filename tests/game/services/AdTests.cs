using Outside;
using Outside.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>When the player sees advertisements.</summary>
public sealed class AdTests : IDisposable
{
    private const string Interstitial = "MOB_GROWLOOP_I12";
    private const string Video = "MOB_GROWLOOP_RWD";
    private readonly TestAdNetwork _network = new();
    private readonly EventRecorder _events = new();
    private readonly PlayedGame _game;
    private readonly AdManager _ads;

    public AdTests()
    {
        _game = new PlayedGame(prepare: () =>
        {
            Surroundings.AdNetwork = _network;
            _events.Install();
        });
        _ads = GameServices.GetAdManager();
        _game.Config.ads = new AdsConfigData
        {
            initialCompletedOrderLimit = 5,
            adRules =
            [
                new AdRule { completedOrdersThreshold = 50, orderThreshold = 2, storeThreshold = 3, timeLimit = 60 },
                new AdRule { completedOrdersThreshold = 0, orderThreshold = 3, storeThreshold = 4, timeLimit = 300 },
            ],
        };
        _game.Host.Run(301);
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(5, 9, 0)]
    [InlineData(6, 2, 0)]
    [InlineData(6, 3, 1)]
    [InlineData(6, 9, 1)]
    [InlineData(50, 2, 1)]
    public void OrdersAreInterruptedAfterSome(int completedBefore, int orders, int expected)
    {
        _game.Player.orders.completedOrders = completedBefore;
        for (var i = 0; i < orders; i++)
        {
            _ads.ShowInterstitialFromOrder();
            _game.Host.Run(11);
        }

        Assert.Equal(expected, _network.Shown.Count(static place => place == Interstitial));
    }

    [Fact]
    public void OrdersAndVisitsToTheShopShareTheirPause()
    {
        _game.Player.orders.completedOrders = 50;
        Repeat(_ads.ShowInterstitialFromOrder, 2);
        _ads.PrepareInterstitial();
        _game.Host.Run(30);
        Repeat(_ads.ShowInterstitialFromStore, 5);
        Assert.Equal([Interstitial], _network.Shown);
        _game.Host.Run(31);
        Repeat(_ads.ShowInterstitialFromStore, 1);
        Assert.Equal([Interstitial, Interstitial], _network.Shown);
    }

    [Fact]
    public void NobodyIsInterruptedWhoHasBoughtThat()
    {
        _game.Player.orders.completedOrders = 50;
        _ads.ShowBanner();
        Assert.Equal("MOB_GROWLOOP_BAN at 1", _network.Banner);
        GameServices.GetStoreManager().BuyProduct(StoreConfig.RemoveAds);
        Assert.Null(_network.Banner);

        _ads.ShowBanner();
        Repeat(_ads.ShowInterstitialFromOrder, 9);
        Repeat(_ads.ShowInterstitialFromStore, 9);
        Assert.Null(_network.Banner);
        Assert.Empty(_network.Shown);
        Assert.True(_ads.CanShowRewardedVideo());
    }

    [Fact]
    public void TheBannerIsThereAgainAfterARestart()
    {
        var network = new TestAdNetwork();
        _game.Restart(prepare: () => Surroundings.AdNetwork = network);
        _game.Host.Run(1);
        Assert.Equal("MOB_GROWLOOP_BAN at 1", network.Banner);
    }

    [Theory]
    [InlineData(AdEnd.Watched, 1)]
    [InlineData(AdEnd.ClosedEarly, 0)]
    [InlineData(AdEnd.NotShown, 0)]
    public void AVideoPaysWhenItWasWatched(AdEnd end, int expected)
    {
        var rewards = 0;
        _network.End = end;
        _ads.ShowRewardedVideo(() => rewards++, RewardedSurfaces.NewOrders);
        _game.Host.Frame(3);
        Assert.Equal(expected, rewards);
        Assert.Equal(end == AdEnd.NotShown ? "endg" : "rewarded", SessionUtils.sessionData!.endGameType);
        Assert.Equal([Video], _network.Shown);
        Assert.True(_ads.CanShowRewardedVideo());

        _ads.ShowRewardedVideo(() => rewards++, RewardedSurfaces.NewOrders);
        _game.Host.Frame(3);
        Assert.Equal(2 * expected, rewards);
    }

    /// <summary>An advertisement covers the game, which then goes to the background and comes back.</summary>
    [Theory]
    [InlineData(true, "endgame rewarded, start from_rewarded, endgame endg, start newg")]
    [InlineData(false, "endgame interstitial, start from_interstitial, endgame endg, start newg")]
    public void AnAdvertisementIsReportedAsABreak(bool isVideo, string expected)
    {
        _events.Events.Clear();
        _game.Player.orders.completedOrders = 50;
        Action show = isVideo ? () => _ads.ShowRewardedVideo(static () => { }) : () => Repeat(_ads.ShowInterstitialFromOrder, 2);
        show();
        _game.Host.Sleep(TimeSpan.FromSeconds(30));
        _game.Host.Frame(2);
        _game.Host.Sleep(TimeSpan.FromSeconds(30));
        _game.Host.Frame(2);
        Assert.Equal(
            expected,
            string.Join(", ", _events.Events.Where(static told => told.Name is "start" or "endgame").Select(static told => $"{told.Name} {told.Values["type"]}")));
    }

    /// <summary>Otherwise every video that the player asked for meanwhile would come at once.</summary>
    [Fact]
    public void NothingWaitsForEverForASilentNetwork()
    {
        var answer = static () => { };
        var network = new TestAdNetwork { WhenStarted = start => answer = start };
        _game.Restart(prepare: () => Surroundings.AdNetwork = network);
        GameServices.GetAdManager().ShowRewardedVideo(static () => { });
        _game.Host.Run(16);
        answer();
        _game.Host.Frame(2);
        Assert.False(network.IsLoaded(Video));

        GameServices.GetAdManager().PrepareRewardedVideo();
        _game.Host.Frame(2);
        Assert.True(GameServices.GetAdManager().CanShowRewardedVideo());
    }

    [Fact]
    public void TheFarmIsPlayedWithoutAdvertisements()
    {
        _game.Restart();
        _game.Host.Run(11);
        var ads = GameServices.GetAdManager();
        Assert.False(ads.CanShowRewardedVideo());
        ads.ShowRewardedVideo(static () => Assert.Fail("A reward for nothing."));
        ads.ShowBanner();
        ads.ShowInterstitialFromOrder();
        _game.Host.Frame(2);
        Assert.Equal([], _game.Errors);
    }

    private static void Repeat(Action action, int count)
    {
        for (var i = 0; i < count; i++)
        {
            action();
        }
    }
}
