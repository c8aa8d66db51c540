using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the position, size and lifetime of banners, which cover a strip of the screen.</summary>
public sealed class BannerTests : AdTestBase
{
    private readonly List<string> _events = [];

    public BannerTests()
    {
        AdManager.OnBannerAdLoaded.AddListener((_, args) => _events.Add($"loaded {args.LoadedAdDetails?.SlotName}"));
        AdManager.OnBannerAdDisplayed.AddListener((_, _) => _events.Add("displayed"));
        AdManager.OnBannerAdFailedToDisplay.AddListener((_, _) => _events.Add("not displayed"));
        StartSessionAndWait();
    }

    /// <summary>The phone has 2.625 pixels per density-independent pixel.</summary>
    [Theory]
    [InlineData(BannerPosition.Top, 120, 0)]
    [InlineData(BannerPosition.Middle, 120, 895)]
    [InlineData(BannerPosition.Bottom, 120, 1789)]
    [InlineData(BannerPosition.TopLeft, 120, 1789)]
    public void ABannerIsCentredAtItsEdge(BannerPosition position, int x, int y)
    {
        AdManager.CreateBannerAd("slot", position, useSafeAreaOnly: true);
        AdManager.ShowBannerAd("slot");
        Host.RunFrames(4);
        var area = SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!;
        Assert.Equal(x, area.AnchoredPosition.X);
        Assert.Equal(-y, area.AnchoredPosition.Y);
        Assert.Equal(840, area.Size.X);
        Assert.Equal(131, area.Size.Y);
    }

    /// <summary>The device hides 100 pixels at the top and 40 pixels at the bottom.</summary>
    [Theory]
    [InlineData(BannerPosition.Top, true, 140)]
    [InlineData(BannerPosition.Bottom, true, 1689)]
    [InlineData(BannerPosition.Top, false, 0)]
    [InlineData(BannerPosition.Bottom, false, 1789)]
    public void ABannerCanStayInTheSafeArea(BannerPosition position, bool useSafeAreaOnly, int y)
    {
        Screen.SafeArea = new Rect(0, 40, Screen.Width, Screen.Height - 140);
        AdManager.CreateBannerAd("slot", position, useSafeAreaOnly);
        AdManager.ShowBannerAd("slot");
        Host.RunFrames(4);
        Assert.Equal(-y, SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!.AnchoredPosition.Y);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("elsewhere")]
    public void ShowingAMissingBannerDoesNothing(string? slot)
    {
        AdManager.ShowBannerAd(slot);
        AdManager.SetBannerPosition(slot, 0, 0, 320, 50);
        Host.Run(1);
        Assert.Null(SimulatedAds.BannerSlot);
    }

    [Fact]
    public void ASlotHasOneBannerUntilItIsDestroyed()
    {
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        var first = AdManager.GetBannerAd("slot");
        AdManager.CreateBannerAd("slot", BannerPosition.Bottom, useSafeAreaOnly: true);
        AdManager.ShowBannerAd("slot");
        AdManager.ShowBannerAd("slot");
        Host.RunFrames(4);
        AdManager.HideBannerAd("slot");
        AdManager.ShowBannerAd("slot");
        Host.RunFrames(4);
        Assert.Same(first, AdManager.GetBannerAd("slot"));
        Assert.Equal(["loaded slot", "displayed", "displayed"], _events);
        Assert.Equal("slot", SimulatedAds.BannerSlot);

        AdManager.DestroyBannerAd("slot");
        AdManager.DestroyBannerAd("slot");
        Assert.Null(SimulatedAds.BannerSlot);
        Assert.False(AdManager.IsBannerAdExists("slot"));
    }

    [Fact]
    public void ABannerIsShownAsSoonAsItHasLoaded()
    {
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        AdManager.ShowBannerAd("slot");
        Host.Run(70);
        Assert.Equal(["not displayed"], _events);
        Assert.Null(SimulatedAds.BannerSlot);

        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Succeeded });
        Host.Run(30);
        Assert.Equal(["not displayed", "loaded slot", "displayed"], _events);
    }

    /// <summary>Testers can read the revenue after a restart.</summary>
    [Fact]
    public void TheRevenueOfTheLastBannerIsStored()
    {
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        AdManager.ShowBannerAd("slot");
        Host.RunFrames(4);
        var storedRevenue = RecordJson.Read<Dictionary<string, string>>(Preferences.GetText("bannerRevenueData")!)!;
        Assert.Equal(AdManager.GetLastBannerImpressionDetails()!.impressionId, Assert.Single(storedRevenue).Key);
    }

    [Theory]
    [InlineData(1080, 2400, 420, false)]
    [InlineData(1080, 2400, 0, true)]
    [InlineData(1600, 2560, 320, true)]
    public void TabletsAreDetectedByTheirSize(int width, int height, float dpi, bool isTablet) =>
        Assert.Equal(isTablet, BannerUtils.IsTablet(width, height, dpi));

    [Theory]
    [InlineData(320, 50, 32050)]
    [InlineData(728, 99, 72899)]
    [InlineData(728, 100, 728100)]
    public void ABannerSizeIsConvertedToANumber(int width, int height, long expected) =>
        Assert.Equal(expected, BannerUtils.ConvertAdSizeToLong(width, height));
}
