using Nexo;
using Outside.Advertising;
using Outside.Phone;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated advertisements and the messages that the game receives from them.</summary>
public sealed class HouseAdTests : IDisposable
{
    private const string Rewarded = "Rewarded";
    private readonly HeadlessHost _host = new();
    private readonly List<string> _warnings = [];
    private readonly MessageRecorder _messageRecorder = new();
    private readonly JavaClass _plugin = PlatformServices.Java.GetClass("com.quenza.sdk.mobileads.nexo.NexoHelper");
    private readonly JavaObject _activity =
        PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public HouseAdTests()
    {
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind != MessageKind.Log)
            {
                _warnings.Add(message);
            }
        };
        SceneObject.Create("QuenzaMobileAdsObject").Add(_messageRecorder);
    }

    public static TheoryData<string> Titles => new(SimulatedAds.HouseAdTitles);

    public void Dispose() => _host.Dispose();

    /// <summary>Saves three images of each advertisement next to the tests, for the artists.</summary>
    [Theory]
    [MemberData(nameof(Titles))]
    public void EachAdIsAnimated(string title)
    {
        ChangeSettings(settings => settings with { Next = title });
        ShowAd(Rewarded);
        _host.Run(0.5);
        var images = new List<byte[]>();
        for (var i = 0; i < 3; i++)
        {
            _host.Run(2.2);
            images.Add(_host.RenderImage(540, 960).ToPng());
            File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, $"ad {title} {i}.png"), images[i]);
        }

        Assert.Equal(3, images.DistinctBy(static image => image.Length).Count());
        Assert.Empty(_warnings);
    }

    /// <summary>
    /// Players get the reward if they watch to the end, and are warned before they lose it. Other advertisements can be closed after a few
    /// seconds.
    /// </summary>
    [Theory]
    [InlineData(Rewarded, 4, "Leave", "OnRewardedAdDismissed 0")]
    [InlineData(Rewarded, 4, "Keep watching", "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData(Rewarded, 9, null, "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData("Interstitial", 4, null, "OnInterstitialAdSkipped, OnInterstitialAdDismissed")]
    [InlineData("Interstitial", 9, null, "OnInterstitialAdDismissed")]
    public void ClosingAnAdGrantsTheRewardOnlyIfItWasEarned(string kind, float seconds, string? choice, string expected)
    {
        ShowAd(kind);
        Assert.Contains($"On{kind}AdDisplayed", _messageRecorder.Messages);
        _host.PressKeys(Key.Escape);
        Assert.True(GameLoop.IsPaused);

        _messageRecorder.Messages.Clear();
        _host.Run(seconds);
        _host.PressKeys(Key.Escape);
        if (choice != null)
        {
            _host.Run(0.3);
            _host.Tap(Scene.FindAll<Button>().First(button => button.Object.GetInChildren<Label>()?.Text == choice).Object);
        }

        if (choice == "Keep watching")
        {
            _host.Run(60);
            Assert.True(GameLoop.IsPaused);
            _host.PressKeys(Key.Escape);
        }

        _host.RunFrames(3);
        Assert.False(GameLoop.IsPaused);
        Assert.Equal(expected, string.Join(", ", _messageRecorder.Messages));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 800)]
    public void TheCloseButtonIsInTheCornerOfTheWindow(int width, int height)
    {
        Drawing.SetWindow(width, height);
        ShowAd("Interstitial");
        _host.Run(4);
        var closeButton = Scene.FindAll<Button>().First(static button => button.Object.Name == "ui/close").Object.Get<Rectangle>()!;
        Assert.Equal(30, Drawing.Window.Right - closeButton.ToScreen(closeButton.Area).Right, 1f);
    }

    /// <summary>An advertisement may appear while the player is touching the farm. It must ignore such touches.</summary>
    [Fact]
    public void AnAdIgnoresTouchesInItsFirstSecond()
    {
        ShowAd("Interstitial");
        var button = Scene.FindAll<Button>().First(static button => button.Object.GetInChildren<Label>()?.Text == "Say hello").Object;
        var rectangle = button.Get<Rectangle>()!;
        var center = rectangle.ToScreen(rectangle.Area).Center;
        _host.Press(center);
        _host.Run(1.5);
        _host.Release(center);
        _host.RunFrames();
        Assert.DoesNotContain(Scene.FindAll<Label>(), static label => label.Text.StartsWith('“'));
        _host.Tap(button);
        Assert.Contains(Scene.FindAll<Label>(), static label => label.Text.StartsWith('“'));
    }

    /// <summary>The last advertisement is stored, so this also holds after a restart.</summary>
    [Fact]
    public void TheSameAdIsNeverShownTwiceInARow()
    {
        ChangeSettings(static settings => settings with { Viewer = AdViewer.WatchesToEnd, LoadSeconds = 0 });
        var titles = new List<string>();
        for (var i = 0; i < 30; i++)
        {
            ShowAd(Rewarded);
            _host.RunFrames(6);
            titles.Add(Preferences.GetText("practice_ads_last")!);
        }

        Assert.DoesNotContain(titles.Zip(titles.Skip(1)), static pair => pair.First == pair.Second);
        Assert.True(titles.Distinct().Count() > 4);
    }

    /// <summary>
    /// Calls at the wrong time have no effect. The plug-in assigns its messages to ads by hash code, so each ad needs a unique hash code.
    /// </summary>
    [Fact]
    public void AnAdCanBeLoadedAndShownOnlyOnce()
    {
        var ads = Enumerable.Range(0, 50).Select(_ => CreateAd(Rewarded)).ToArray();
        var hashCodes = ads.Select(static ad => ad.Call<int>("hashCode")).Where(static hashCode => hashCode != 0);
        Assert.Equal(50, hashCodes.Distinct().Count());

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
        _host.PressKeys(Key.Escape);
        _host.RunFrames(3);
        Assert.Equal(
            ["OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnDidTrackImpressionData", "OnRewardedAdDismissed 1", "OnCreditAvailable"],
            _messageRecorder.Messages);
    }

    private static void ChangeSettings(Func<AdSimulationSettings, AdSimulationSettings> change) =>
        PlatformServices.Ads.Settings = change(PlatformServices.Ads.Settings);

    private JavaObject CreateAd(string kind) => _plugin.CallStatic<JavaObject>($"create{kind}Ad", _activity, "slot")!;

    /// <summary>Loads an advertisement and runs frames until it covers the game.</summary>
    private void ShowAd(string kind)
    {
        var ad = CreateAd(kind);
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

    /// <summary>Records the messages of the advertising plug-in.</summary>
    private sealed class MessageRecorder : Component, INativeMessageReceiver
    {
        public List<string> Messages { get; } = [];

        public bool TryHandleMessage(string method, string text)
        {
            Messages.Add(method == "OnRewardedAdDismissed" ? $"{method} {text.Split(':')[1]}" : method);
            return true;
        }
    }
}
