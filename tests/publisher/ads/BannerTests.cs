using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Strips over the game.</summary>
public sealed class BannerTests : AdEngineTest
{
    private readonly List<string> _told = [];

    public BannerTests()
    {
        Facade.OnBannerAdLoaded.AddListener((_, args) => _told.Add($"loaded {args.LoadedAdDetails?.SlotName}"));
        Facade.OnBannerAdDisplayed.AddListener((_, _) => _told.Add("displayed"));
        Facade.OnBannerAdFailedToDisplay.AddListener((_, _) => _told.Add("not displayed"));
        Begin();
    }

    /// <summary>The phone has 2.625 pixels for each of its units.</summary>
    [Theory]
    [InlineData(BannerPosition.Top, 120, 0)]
    [InlineData(BannerPosition.Middle, 120, 895)]
    [InlineData(BannerPosition.Bottom, 120, 1789)]
    [InlineData(BannerPosition.TopLeft, 120, 1789)]
    public void ABannerLiesInTheMiddleOfItsEdge(BannerPosition position, int x, int y)
    {
        Facade.CreateBannerAd("slot", position, useSafeAreaOnly: true);
        Facade.ShowBannerAd("slot");
        Host.RunFrames(4);
        var place = SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!;
        Assert.Equal((x, -y, 840, 131), (place.AnchoredPosition.X, place.AnchoredPosition.Y, place.Size.X, place.Size.Y));
    }

    /// <summary>A notch of 100 pixels above, and 40 pixels that are hidden below.</summary>
    [Theory]
    [InlineData(BannerPosition.Top, true, 140)]
    [InlineData(BannerPosition.Bottom, true, 1689)]
    [InlineData(BannerPosition.Top, false, 0)]
    [InlineData(BannerPosition.Bottom, false, 1789)]
    public void ABannerAvoidsWhatTheDeviceHides(BannerPosition position, bool useSafeAreaOnly, int y)
    {
        Screen.SafeArea = new Rect(0, 40, Screen.Width, Screen.Height - 140);
        Facade.CreateBannerAd("slot", position, useSafeAreaOnly);
        Facade.ShowBannerAd("slot");
        Host.RunFrames(4);
        Assert.Equal(-y, SceneObject.Find("banner")!.GetChild(0).Get<Rectangle>()!.AnchoredPosition.Y);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("elsewhere")]
    public void ThereIsNothingToShowWithoutABanner(string? slot)
    {
        Facade.ShowBannerAd(slot);
        Facade.SetBannerPosition(slot, 0, 0, 320, 50);
        Host.Run(1);
        Assert.Null(Ads.BannerSlot);
    }

    [Fact]
    public void ASlotHasOneBannerUntilItIsDestroyed()
    {
        Facade.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        var first = Facade.GetBannerAd("slot");
        Facade.CreateBannerAd("slot", BannerPosition.Bottom, useSafeAreaOnly: true);
        Facade.ShowBannerAd("slot");
        Facade.ShowBannerAd("slot");
        Host.RunFrames(4);
        Facade.HideBannerAd("slot");
        Facade.ShowBannerAd("slot");
        Host.RunFrames(4);
        Assert.Same(first, Facade.GetBannerAd("slot"));
        Assert.Equal(["loaded slot", "displayed", "displayed"], _told);
        Assert.Equal("slot", Ads.BannerSlot);

        Facade.DestroyBannerAd("slot");
        Facade.DestroyBannerAd("slot");
        Assert.Equal((null, false), (Ads.BannerSlot, Facade.IsBannerAdExists("slot")));
    }

    [Fact]
    public void AMissingBannerComesAsSoonAsThereIsOne()
    {
        Behave(static manners => manners with { Load = AdOutcome.Failed });
        Facade.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        Facade.ShowBannerAd("slot");
        Host.Run(70);
        Assert.Equal(["not displayed"], _told);
        Assert.Null(Ads.BannerSlot);
        Behave(static manners => manners with { Load = AdOutcome.Succeeded });
        Host.Run(30);
        Assert.Equal(["not displayed", "loaded slot", "displayed"], _told);
    }

    /// <summary>Testers read it after a restart.</summary>
    [Fact]
    public void WhatTheLastBannerHasEarnedIsKept()
    {
        Facade.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        Facade.ShowBannerAd("slot");
        Host.RunFrames(4);
        var kept = RecordJson.Read<Dictionary<string, string>>(Preferences.GetText("bannerRevenueData")!)!;
        Assert.Equal(Facade.GetLastBannerImpressionDetails()!.impressionId, Assert.Single(kept).Key);
    }

    [Theory]
    [InlineData(1080, 2400, 420, false)]
    [InlineData(1080, 2400, 0, true)]
    [InlineData(1600, 2560, 320, true)]
    public void TabletsHaveLargerBanners(int width, int height, float dpi, bool isTablet) => Assert.Equal(isTablet, BannerUtils.IsTablet(width, height, dpi));

    [Theory]
    [InlineData(320, 50, 32050)]
    [InlineData(728, 99, 72899)]
    [InlineData(728, 100, 728100)]
    public void ASizeIsAlsoANumber(int width, int height, long expected) => Assert.Equal(expected, BannerUtils.ConvertAdSizeToLong(width, height));
}
