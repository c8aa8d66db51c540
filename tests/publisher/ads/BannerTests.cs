using System.Numerics;
using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests the position, size and lifetime of banners, which cover a strip of the screen.</summary>
public sealed class BannerTests : AdTestBase
{
    private const int ScreenWidth = 1080;
    private const int ScreenHeight = 1920;

    /// <summary>The size of a banner of 320 × 50 dp, in pixels. 1 dp is 2.625 pixels.</summary>
    private const int BannerWidth = 840;
    private const int BannerHeight = 131;

    /// <summary>The distance between the upper edges of the screen and of a banner at the bottom.</summary>
    private const int BottomY = ScreenHeight - BannerHeight;

    private readonly List<string> _events = [];

    public BannerTests()
    {
        AdManager.OnBannerAdLoaded.AddListener((_, args) => _events.Add($"loaded {args.LoadedAdDetails?.SlotName}"));
        AdManager.OnBannerAdDisplayed.AddListener((_, _) => _events.Add("displayed"));
        AdManager.OnBannerAdFailedToDisplay.AddListener((_, _) => _events.Add("not displayed"));
        StartSessionAndWait();
    }

    /// <param name="expectedY">The expected distance from the upper edge of the screen, in pixels.</param>
    [Theory]
    [InlineData(BannerPosition.Top, 0)]
    // Half of the free height, rounded up.
    [InlineData(BannerPosition.Middle, (BottomY + 1) / 2)]
    [InlineData(BannerPosition.Bottom, BottomY)]
    // The SDK does not support corners and uses the bottom edge instead.
    [InlineData(BannerPosition.TopLeft, BottomY)]
    public void ABannerIsCentredHorizontally(BannerPosition position, int expectedY)
    {
        CreateAndShowBanner(position, useSafeAreaOnly: true);
        Assert.Equal(new Vector2(BannerWidth, BannerHeight), Banner!.Size);
        Assert.Equal(new Vector2((ScreenWidth - BannerWidth) / 2, -expectedY), Banner.AnchoredPosition);
    }

    /// <summary>
    /// The device hides 100 pixels at the top and 40 pixels at the bottom. The SDK keeps the sum of both free above a banner at the top,
    /// but only the upper 100 pixels below a banner at the bottom.
    /// </summary>
    [Theory]
    [InlineData(BannerPosition.Top, true, 100 + 40)]
    [InlineData(BannerPosition.Bottom, true, BottomY - 100)]
    [InlineData(BannerPosition.Top, false, 0)]
    [InlineData(BannerPosition.Bottom, false, BottomY)]
    public void ABannerCanStayInTheSafeArea(BannerPosition position, bool useSafeAreaOnly, int expectedY)
    {
        Screen.SafeArea = new Rect(0, 40, Screen.Width, Screen.Height - 140);
        CreateAndShowBanner(position, useSafeAreaOnly);
        Assert.Equal(-expectedY, Banner!.AnchoredPosition.Y);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("elsewhere")]
    public void ShowingAMissingBannerDoesNothing(string? slot)
    {
        AdManager.ShowBannerAd(slot);
        AdManager.SetBannerPosition(slot, x: 0, y: 0, bannerWidth: 320, bannerHeight: 50);
        WaitForPluginAndAnimations();
        Assert.Null(SimulatedAds.BannerSlot);
    }

    [Fact]
    public void ASlotHasOnlyOneBanner()
    {
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        var banner = AdManager.GetBannerAd("slot");
        AdManager.CreateBannerAd("slot", BannerPosition.Bottom, useSafeAreaOnly: true);
        Assert.Same(banner, AdManager.GetBannerAd("slot"));
    }

    [Fact]
    public void ABannerIsOnlyDisplayedAgainAfterItWasHidden()
    {
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        AdManager.ShowBannerAd("slot");
        AdManager.ShowBannerAd("slot");
        WaitForPluginAndAnimations();
        Assert.Equal(["loaded slot", "displayed"], _events);

        AdManager.HideBannerAd("slot");
        AdManager.ShowBannerAd("slot");
        WaitForPluginAndAnimations();
        Assert.Equal(["loaded slot", "displayed", "displayed"], _events);
        Assert.Equal("slot", SimulatedAds.BannerSlot);
    }

    [Fact]
    public void ADestroyedBannerDisappears()
    {
        CreateAndShowBanner(BannerPosition.Top, useSafeAreaOnly: true);
        AdManager.DestroyBannerAd("slot");
        Assert.Null(SimulatedAds.BannerSlot);
        Assert.False(AdManager.IsBannerAdExists("slot"));

        // Destroying a missing banner has no effect.
        AdManager.DestroyBannerAd("slot");
    }

    /// <summary>The plugin tries to load a banner every 30 seconds, but reports only the first failure.</summary>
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
        CreateAndShowBanner(BannerPosition.Top, useSafeAreaOnly: true);
        var revenueByImpression = RecordJson.Read<Dictionary<string, string>>(Preferences.GetText("bannerRevenueData")!)!;
        Assert.Equal(AdManager.GetLastBannerImpressionDetails()!.impressionId, Assert.Single(revenueByImpression).Key);
    }

    /// <summary>A tablet has a diagonal of more than 7 inches. If the density is unknown (0), the SDK assumes 96 dpi.</summary>
    [Theory]
    [InlineData(1080, 2400, 420, false)]
    [InlineData(1080, 2400, 0, true)]
    [InlineData(1600, 2560, 320, true)]
    public void TabletsAreDetectedByTheirSize(int width, int height, float dpi, bool isTablet) =>
        Assert.Equal(isTablet, BannerUtils.IsTablet(width, height, dpi));

    /// <summary>The number consists of the digits of the width, followed by those of the height.</summary>
    [Theory]
    [InlineData(320, 50, 32050)]
    [InlineData(728, 99, 72899)]
    [InlineData(728, 100, 728100)]
    public void ABannerSizeIsConvertedToANumber(int width, int height, long expected) =>
        Assert.Equal(expected, BannerUtils.ConvertAdSizeToLong(width, height));

    private void CreateAndShowBanner(BannerPosition position, bool useSafeAreaOnly)
    {
        AdManager.CreateBannerAd("slot", position, useSafeAreaOnly);
        AdManager.ShowBannerAd("slot");
        WaitForPluginAndAnimations();
    }
}
