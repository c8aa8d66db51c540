using Nexo;
using Outside.Advertising;
using Outside.Phone;
using Xunit;

namespace Outside.Tests;

/// <summary>Tests the simulated advertisements and the messages that the game receives from them.</summary>
public sealed class HouseAdTests : IDisposable
{
    private const string Rewarded = "Rewarded";
    private const string Interstitial = "Interstitial";
    private readonly HeadlessHost _host = new();

    /// <summary>All messages of the engine's console, except ordinary log messages.</summary>
    private readonly List<string> _warnings = [];
    private readonly MessageRecorder _messageRecorder = new();

    /// <summary>The Java class of the ad plug-in, whose methods the game calls by name.</summary>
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

    /// <summary>Also saves three images of each advertisement in the output folder of the tests.</summary>
    [Theory]
    [MemberData(nameof(Titles))]
    public void EachAdIsAnimated(string title)
    {
        const double secondsBetweenImages = 2.2;
        ChangeSettings(settings => settings with { Next = title });
        ShowAd(Rewarded);
        _host.Run(0.5);
        var images = new List<byte[]>();
        for (var i = 0; i < 3; i++)
        {
            _host.Run(secondsBetweenImages);
            images.Add(_host.RenderImage(540, 960).ToPng());
            File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, $"ad {title} {i}.png"), images[i]);
        }

        // Different images practically never have the same file size.
        Assert.Equal(3, images.DistinctBy(static image => image.Length).Count());
        Assert.Empty(_warnings);
    }

    [Fact]
    public void TheFireInTheBakeryFlickers()
    {
        ChangeSettings(static settings => settings with { Next = "Bruno's bakery" });
        ShowAd(Rewarded);
        var fireSprite = Ui.GetSprite("buildings/bakery-fire");
        var fire = Scene.FindAll<Image>().First(image => image.Sprite == fireSprite).Object;
        var initialScale = fire.LocalScale;
        _host.RunFrames(3);
        Assert.NotEqual(initialScale, fire.LocalScale);
    }

    /// <summary>
    /// Players get the reward if they watch for eight seconds, and are warned before they lose it. Other advertisements can be skipped
    /// after three seconds.
    /// </summary>
    [Theory]
    [InlineData(Rewarded, 4, "Leave", "OnRewardedAdDismissed 0")]
    [InlineData(Rewarded, 4, "Keep watching", "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData(Rewarded, 9, null, "OnRewardedAdDismissed 1, OnCreditAvailable")]
    [InlineData(Interstitial, 4, null, "OnInterstitialAdSkipped, OnInterstitialAdDismissed")]
    [InlineData(Interstitial, 9, null, "OnInterstitialAdDismissed")]
    public void ClosingAnAdGrantsTheRewardOnlyIfItWasEarned(
        string adType, float secondsUntilClosing, string? buttonInWarning, string expectedMessages)
    {
        ShowAd(adType);
        _messageRecorder.Messages.Clear();
        _host.Run(secondsUntilClosing);
        _host.PressKeys(Key.Escape);
        if (buttonInWarning != null)
        {
            _host.Run(0.3);
            _host.Tap(FindButton(buttonInWarning).Object);
        }

        if (buttonInWarning == "Keep watching")
        {
            // The advertisement stays open at its end until the player closes it.
            _host.Run(60);
            Assert.True(GameLoop.IsPaused);
            _host.PressKeys(Key.Escape);
        }

        _host.RunFrames(3);
        Assert.False(GameLoop.IsPaused);
        Assert.Equal(expectedMessages, string.Join(", ", _messageRecorder.Messages));
    }

    [Theory]
    [InlineData(Rewarded)]
    [InlineData(Interstitial)]
    public void AnAdPausesTheGameAndCannotBeClosedImmediately(string adType)
    {
        ShowAd(adType);
        Assert.Contains($"On{adType}AdDisplayed", _messageRecorder.Messages);
        _host.PressKeys(Key.Escape);
        Assert.True(GameLoop.IsPaused);
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 800)]
    public void TheCloseButtonIsInTheCornerOfTheWindow(int windowWidth, int windowHeight)
    {
        const float distanceFromEdge = 30;
        Rendering.SetWindow(windowWidth, windowHeight);
        ShowAd(Interstitial);

        // The button appears after three seconds.
        _host.Run(4);
        var closeButton = Scene.FindAll<Button>().First(static button => button.Object.Name == "ui/close").Object.Get<UiTransform>()!;
        Assert.Equal(distanceFromEdge, Rendering.Window.Right - closeButton.ToScreen(closeButton.Area).Right, 1f);
    }

    /// <summary>An advertisement may appear under a finger that is touching the farm, and must ignore this touch.</summary>
    [Fact]
    public void AnAdIgnoresTouchesInItsFirstSecond()
    {
        ShowAd(Interstitial);

        // This button shows a quotation.
        var button = FindButton("Say hello").Object;
        var transform = button.Get<UiTransform>()!;
        var buttonCenter = transform.ToScreen(transform.Area).Center;
        _host.Press(buttonCenter);
        _host.Run(1.5);
        _host.Release(buttonCenter);
        _host.RunFrames();
        Assert.False(IsQuotationVisible());

        _host.Tap(button);
        Assert.True(IsQuotationVisible());

        static bool IsQuotationVisible() => Scene.FindAll<Label>().Any(static label => label.Text.StartsWith('“'));
    }

    /// <summary>The title of the last advertisement is stored, so this also holds after a restart.</summary>
    [Fact]
    public void TheSameAdIsNeverShownTwiceInARow()
    {
        ChangeSettings(static settings => settings with { Viewer = AdViewerBehavior.WatchesToEnd, LoadSeconds = 0 });
        var titles = new List<string>();
        for (var i = 0; i < 30; i++)
        {
            ShowAd(Rewarded);

            // The simulated viewer watches to the end at once, so the advertisement closes within a few frames.
            _host.RunFrames(6);
            titles.Add(Preferences.GetText("practice_ads_last")!);
        }

        Assert.DoesNotContain(titles.Zip(titles.Skip(1)), static pair => pair.First == pair.Second);

        // It is not enough if a few advertisements take turns.
        Assert.True(titles.Distinct().Count() > 4);
    }

    [Theory]
    [InlineData(320, 50)]
    [InlineData(300, 250)]
    public void TheImagesOfABannerDoNotCoverItsSlogan(int width, int height)
    {
        ShowBanner("slot", width, height);
        var banner = SceneObject.Find("strip")!;
        var advertiser = GetArea(0);
        var slogan = GetArea(1);
        var product = GetArea(3);
        Assert.True(advertiser.Right < slogan.X);
        Assert.True(slogan.Right < product.X);

        Rect GetArea(int childIndex)
        {
            var child = banner.GetChild(childIndex).Get<UiTransform>()!;
            return child.ToScreen(child.Area);
        }
    }

    [Fact]
    public void HidingABannerLeavesOtherBannersOnTheScreen()
    {
        ShowBanner("farm");
        var testBanner = ShowBanner("test");
        Assert.Equal("test", PlatformServices.Ads.BannerSlot);

        _plugin.CallStatic("hide", testBanner);
        Assert.Equal("farm", PlatformServices.Ads.BannerSlot);
    }

    [Fact]
    public void EachAdHasAUniqueHashCode()
    {
        // The plug-in assigns its messages to ads by hash code. 0 means that there is no ad.
        const int adCount = 50;
        var hashCodes = Enumerable.Range(0, adCount).Select(_ => CreateAd(Rewarded).Call<int>("hashCode")).ToList();
        Assert.DoesNotContain(0, hashCodes);
        Assert.Equal(adCount, hashCodes.Distinct().Count());
    }

    /// <summary>Calls at the wrong time have no effect. The advertisement needs 1.5 seconds to load, and lasts eight seconds.</summary>
    [Fact]
    public void AnAdCanBeLoadedAndShownOnlyOnce()
    {
        var ad = CreateAd(Rewarded);
        _plugin.CallStatic("precacheRewardedAd", ad);
        _plugin.CallStatic("precacheRewardedAd", ad);
        Assert.False(_plugin.CallStatic<bool>("isRewardedAdAvailable", ad));
        _host.Run(3);
        Assert.True(_plugin.CallStatic<bool>("isRewardedAdAvailable", ad));

        _plugin.CallStatic("showRewardedAd", ad, _activity, null);
        _plugin.CallStatic("showRewardedAd", ad, _activity, null);
        _plugin.CallStatic("precacheRewardedAd", ad);
        Assert.False(_plugin.CallStatic<bool>("isRewardedAdAvailable", ad));
        _host.Run(10);
        _host.PressKeys(Key.Escape);
        _host.RunFrames(3);
        Assert.Equal(
            ["OnRewardedAdLoaded", "OnRewardedAdDisplayed", "OnDidTrackImpressionData", "OnRewardedAdDismissed 1", "OnCreditAvailable"],
            _messageRecorder.Messages);
    }

    private static void ChangeSettings(Func<AdSimulationSettings, AdSimulationSettings> change) =>
        PlatformServices.Ads.Settings = change(PlatformServices.Ads.Settings);

    private static Button FindButton(string caption) =>
        Scene.FindAll<Button>().First(button => button.Object.GetInChildren<Label>()?.Text == caption);

    private JavaObject CreateAd(string adType) => _plugin.CallStatic<JavaObject>($"create{adType}Ad", _activity, "slot")!;

    /// <summary>Shows a banner and waits until it has loaded.</summary>
    private JavaObject ShowBanner(string slot, int width = 320, int height = 50)
    {
        var banner = _plugin.CallStatic<JavaObject>("createBannerView", _activity, slot, 0, 0, width, height)!;
        _plugin.CallStatic("showBannerAd", _activity, banner);
        _host.Run(2);
        return banner;
    }

    /// <summary>Loads an advertisement and runs frames until it covers the game.</summary>
    private void ShowAd(string adType)
    {
        var ad = CreateAd(adType);
        _plugin.CallStatic($"precache{adType}Ad", ad);

        // Loading takes 1.5 seconds.
        _host.Run(2);
        if (adType == Rewarded)
        {
            _plugin.CallStatic("showRewardedAd", ad, _activity, "gate");
        }
        else
        {
            _plugin.CallStatic("showInterstitialAd", ad, "gate");
        }

        _host.RunFrames(3);
    }

    /// <summary>
    /// Records the names of the plug-in's messages. If a rewarded ad is dismissed, the name is followed by 1 if the player has earned the
    /// reward, and by 0 otherwise.
    /// </summary>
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
