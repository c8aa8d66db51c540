using Nexo;
using Outside.Advertising;
using Outside.Phone;
using Xunit;

namespace Outside.Tests;

/// <summary>What a player sees of the neighbours' ads, and what the program hears of it.</summary>
public sealed class HouseAdTests : IDisposable
{
    private const string Rewarded = "Rewarded";
    private readonly HeadlessHost _host = new();
    private readonly List<string> _complaints = [];
    private readonly Listener _heard = new();
    private readonly JavaClass _plugin = PlatformServices.Java.GetClass("com.quenza.sdk.mobileads.nexo.NexoHelper");
    private readonly JavaObject _activity = PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public HouseAdTests()
    {
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind != MessageKind.Log)
            {
                _complaints.Add(message);
            }
        };
        SceneObject.Create("QuenzaMobileAdsObject").Add(_heard);
    }

    public static TheoryData<string> Titles => new(SimulatedAds.HouseAdTitles);

    public void Dispose() => _host.Dispose();

    /// <summary>Three pictures of each advertisement are left beside the tests, for those who draw them.</summary>
    [Theory]
    [MemberData(nameof(Titles))]
    public void EachAdIsASceneThatMoves(string title)
    {
        Behave(manners => manners with { Next = title });
        Show(Rewarded);
        _host.Run(0.5);
        var pictures = new List<byte[]>();
        for (var i = 0; i < 3; i++)
        {
            _host.Run(2.2);
            pictures.Add(_host.RenderImage(540, 960).ToPng());
            File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, $"ad {title} {i}.png"), pictures[i]);
        }

        Assert.Equal(3, pictures.DistinctBy(static picture => picture.Length).Count());
        Assert.Empty(_complaints);
    }

    /// <summary>Whoever wants the reward waits, whoever leaves is told what he loses, and nobody is held back for long.</summary>
    [Theory]
    [InlineData(Rewarded, 4, "Leave", "OnRewardedAdDismissed 0")]
    [InlineData(Rewarded, 4, "Keep watching", "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData(Rewarded, 9, null, "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData("Interstitial", 4, null, "OnInterstitialAdSkipped, OnInterstitialAdDismissed")]
    [InlineData("Interstitial", 9, null, "OnInterstitialAdDismissed")]
    public void TheCrossDoesWhatItPromises(string kind, float seconds, string? answer, string expected)
    {
        Show(kind);
        Assert.Contains($"On{kind}AdDisplayed", _heard.Messages);
        _host.PressKeys(Key.Back);
        Assert.True(GameLoop.IsPaused);

        _heard.Messages.Clear();
        _host.Run(seconds);
        _host.PressKeys(Key.Back);
        if (answer != null)
        {
            _host.Run(0.3);
            _host.Tap(Scene.FindAll<Button>().First(button => button.Object.GetInChildren<Label>()?.Text == answer).Object);
        }

        if (answer == "Keep watching")
        {
            _host.Run(60);
            Assert.True(GameLoop.IsPaused);
            _host.PressKeys(Key.Back);
        }

        _host.RunFrames(3);
        Assert.False(GameLoop.IsPaused);
        Assert.Equal(expected, string.Join(", ", _heard.Messages));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 800)]
    public void TheCrossIsInTheCornerOfTheWindow(int width, int height)
    {
        Drawing.SetWindow(width, height);
        Show("Interstitial");
        _host.Run(4);
        var cross = Scene.FindAll<Button>().First(static button => button.Object.Name == "ui/close").Object.Get<Rectangle>()!;
        Assert.Equal(30, Drawing.Window.Right - cross.ToScreen(cross.Area).Right, 1f);
    }

    /// <summary>An advertisement may come under a hand that is at work on the farm.</summary>
    [Fact]
    public void ATouchInTheFirstSecondIsNotForTheAd()
    {
        Show("Interstitial");
        var hello = Scene.FindAll<Button>().First(static button => button.Object.GetInChildren<Label>()?.Text == "Say hello").Object;
        var part = hello.Get<Rectangle>()!;
        var place = part.ToScreen(part.Area).Center;
        _host.Press(place);
        _host.Run(1.5);
        _host.Release(place);
        _host.RunFrames();
        Assert.DoesNotContain(Scene.FindAll<Label>(), static label => label.Text.StartsWith('“'));
        _host.Tap(hello);
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.StartsWith('“'));
    }

    /// <summary>Also when the player closes the program in between.</summary>
    [Fact]
    public void NobodySeesTheSameAdTwiceInARow()
    {
        Behave(static manners => manners with { Viewer = AdViewer.WatchesToEnd, LoadSeconds = 0 });
        var titles = new List<string>();
        for (var i = 0; i < 30; i++)
        {
            Show(Rewarded);
            _host.RunFrames(6);
            titles.Add(Preferences.GetText("practice_ads_last")!);
        }

        Assert.DoesNotContain(titles.Zip(titles.Skip(1)), static pair => pair.First == pair.Second);
        Assert.True(titles.Distinct().Count() > 4);
    }

    /// <summary>What a program asks at the wrong moment changes nothing, and equal codes would mix up the messages.</summary>
    [Fact]
    public void AnAdIsLoadedOnceAndShownOnce()
    {
        var ads = Enumerable.Range(0, 50).Select(_ => Create(Rewarded)).ToArray();
        Assert.Equal(50, ads.Select(static ad => ad.Call<int>("hashCode")).Where(static code => code != 0).Distinct().Count());

        _plugin.CallStatic("precacheRewardedAd", ads[0]);
        _plugin.CallStatic("precacheRewardedAd", ads[0]);
        Assert.False(_plugin.CallStatic<bool>("isRewardedAdAvailable", ads[0]));
        _host.Run(3);
        Assert.True(_plugin.CallStatic<bool>("isRewardedAdAvailable", ads[0]));
        _plugin.CallStatic("showRewardedAd", ads[0], _activity, null);
        _plugin.CallStatic("showRewardedAd", ads[0], _activity, null);
        _plugin.CallStatic("precacheRewardedAd", ads[0]);
        Assert.False(_plugin.CallStatic<bool>("isRewardedAdAvailable", ads[0]));
        _host.Run(10);
        _host.PressKeys(Key.Back);
        _host.RunFrames(3);
        Assert.Equal(
            ["OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnDidTrackImpressionData", "OnRewardedAdDismissed 1", "OnCreditAvailable"], _heard.Messages);
    }

    private static void Behave(Func<AdSimulationSettings, AdSimulationSettings> change) => PlatformServices.Ads.Settings = change(PlatformServices.Ads.Settings);

    private JavaObject Create(string kind) => _plugin.CallStatic<JavaObject>($"create{kind}Ad", _activity, "slot")!;

    /// <summary>Loads an ad and runs on until it covers the game.</summary>
    private void Show(string kind)
    {
        var ad = Create(kind);
        _plugin.CallStatic($"precache{kind}Ad", ad);
        _host.Run(2);
        if (kind == Rewarded)
        {
            _plugin.CallStatic("showRewardedAd", ad, _activity, "gate");
        }
        else
        {
            _plugin.CallStatic("showInterstitialAd", ad, "gate");
        }

        _host.RunFrames(3);
    }

    private sealed class Listener : Component, INativeMessageReceiver
    {
        public List<string> Messages { get; } = [];

        public bool TryHandleMessage(string method, string text)
        {
            Messages.Add(method == "OnRewardedAdDismissed" ? $"{method} {text.Split(':')[1]}" : method);
            return true;
        }
    }
}
