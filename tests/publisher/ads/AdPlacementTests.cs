using System.Numerics;
using Nexo;
using Nexo.Tests;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests icons that are shown on top of the game's interface and open ads.</summary>
public sealed class AdPlacementTests : AdTestBase
{
    private readonly List<string> _events = [];

    public AdPlacementTests()
    {
        AdManager.OnDAPIconLoaded.AddListener((_, args) => _events.Add($"icon {args.SurfaceName}"));
        AdManager.OnDAPIconDisplayed.AddListener((_, _) => _events.Add("seen"));
        AdManager.OnDAPIconClicked.AddListener((_, _) => _events.Add("clicked"));
        AdManager.OnDAPIconFailedToDisplay.AddListener((_, _) => _events.Add("not seen"));
        AdManager.OnFullScreenAdLoaded.AddListener(
            (_, args) => _events.Add($"loaded {args.SurfaceName} {args.LoadedAdDetails?.SlotName} {args.IsRewardedAd}"));
        AdManager.OnFullScreenAdDisplayed.AddListener((_, _) => _events.Add("displayed"));
        AdManager.OnFullScreenAdDismissed.AddListener((_, args) => _events.Add($"dismissed {args.DidReceiveCredit}"));
        AdManager.OnFullScreenAdFailedToLoad.AddListener((_, _) => _events.Add("not loaded"));
        AdManager.OnDAPFailedMemoryThreshold.AddListener((_, args) => _events.Add($"low memory {args.SurfaceName} {args.Stage}"));
    }

    [Theory]
    [InlineData(AdOutcome.Succeeded, AdViewer.WatchesToEnd, "clicked, displayed, dismissed True, icon shop, loaded shop slot True")]
    [InlineData(AdOutcome.Succeeded, AdViewer.ClosesImmediately, "clicked, displayed, dismissed False, icon shop, loaded shop slot True")]
    [InlineData(AdOutcome.LowMemory, AdViewer.WatchesToEnd, "clicked, low memory shop show")]
    public void ATapOnTheIconOpensTheAd(AdOutcome show, AdViewer viewer, string expected)
    {
        StartSessionAndWait();
        AdManager.ShowDAPIcon("slot", "shop");
        AdManager.PrecacheDAP("slot", "shop");
        Host.RunFrames(4);
        AdManager.SetDAPIconPosition("slot", "shop", 100, 400, 200, 100);
        AdManager.ShowDAPIcon("slot", "shop");
        Host.RunFrames(2);
        Assert.Equal("not seen, icon shop, loaded shop slot True, seen", string.Join(", ", _events));

        _events.Clear();
        ChangeAdSettings(settings => settings with { Show = show, Viewer = viewer });
        Host.Tap(new Vector2(200, Screen.Height - 450));
        Host.RunFrames(12);
        Assert.Equal(expected, string.Join(", ", _events));
    }

    [Fact]
    public void EventsWithoutASurfaceNameAreAccepted() =>
        Assert.Equal(
            ("", "", null),
            (new DAPEventArgs("").SurfaceName, new DAPEventArgs("", true).SurfaceName, new DAPEventArgs("", "show").SurfaceName));

    [Fact]
    public void ASlotHasOnePlacementForEachSurface()
    {
        StartSessionAndWait();
        AdManager.CreateDAPIcon("slot", "shop", maxAdWidth: -1, maxAdHeight: -1);
        var first = AdManager.GetDAP("slot", "shop");
        AdManager.CreateDAPIcon("slot", "shop", maxAdWidth: -1, maxAdHeight: -1);
        AdManager.CreateDAPIcon("slot", "barn", maxAdWidth: -1, maxAdHeight: -1);
        AdManager.CreateDAPIcon("other", "shop", maxAdWidth: -1, maxAdHeight: -1);
        Assert.Same(first, AdManager.GetDAP("slot", "shop"));

        AdManager.DestroyDAPsForAdSlot("slot");
        Assert.False(AdManager.IsDAPExists("slot", "shop"));
        Assert.False(AdManager.IsDAPExists("slot", "barn"));
        Assert.True(AdManager.IsDAPExists("other", "shop"));
    }

    /// <summary>The icon itself may cover its element, but no other part of the game may.</summary>
    [Fact]
    public void TheIconIsVisibleUnlessItsElementIsCovered()
    {
        StartSessionAndWait();
        var cover = Ui.Box("cover", new BoxStyle("")).Fill().Hidden().AddToScene();
        AddPlacement(cover);
        Host.RunFrames(8);
        Assert.Equal(["icon shop", "loaded shop slot True", "seen"], _events);
        Assert.Equal((140, 1020, 300, 200), GetIconArea());

        var raycaster = Scene.FindAll<DAPRaycaster>().Single();
        Assert.Equal(0, AllocatedMemory.Measure(() => raycaster.GetObstructionObjects()));

        Host.Run(1);
        cover.SetActive(true);
        Host.RunFrames(2);
        Assert.Null(GetIconArea());

        cover.SetActive(false);
        Host.RunFrames(2);
        Assert.NotNull(GetIconArea());
        Assert.Equal(["icon shop", "loaded shop slot True", "seen", "seen"], _events);
    }

    [Fact]
    public void IconsStayInTheSafeArea()
    {
        Screen.SafeArea = new Rect(0, 96, Screen.Width, Screen.Height - 240);
        AddPlacement(null);
        Host.RunFrames(3);
        var iconArea = SceneObject.Find("room")!.Get<Rectangle>()!;
        var visibleArea = iconArea.ToScreen(iconArea.Area);
        Assert.Equal(0, Math.Round(visibleArea.X));
        Assert.Equal(96, Math.Round(visibleArea.Y));
        Assert.Equal(1080, Math.Round(visibleArea.Width));
        Assert.Equal(1680, Math.Round(visibleArea.Height));
    }

    [Fact]
    public void FailedLoadsAreRetriedWithIncreasingDelays()
    {
        StartSessionAndWait();
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        AddPlacement(null);
        var failureTimes = new List<double>();
        AdManager.OnFullScreenAdFailedToLoad.AddListener((_, _) => failureTimes.Add(Host.Now.TimeOfDay.TotalSeconds));
        Host.Run(400);
        Assert.Equal([6, 12, 24, 48, 96], failureTimes.Zip(failureTimes.Skip(1), static (a, b) => (int)(b - a)));
    }

    private static (double X, double Y, double Width, double Height)? GetIconArea()
    {
        var icon = SceneObject.Find("placement")?.GetChild(0).Get<Rectangle>();
        if (icon == null)
        {
            return null;
        }

        var area = icon.ToScreen(icon.Area);
        return (Math.Round(area.X), Math.Round(area.Y), Math.Round(area.Width), Math.Round(area.Height));
    }

    private static void AddPlacement(SceneObject? cover)
    {
        Ui.Box("element", new BoxStyle("")).TopLeft(140, 700).Size(300, 200).StoreIn(out Rectangle element);
        Ui.Box("room").Fill(20, 30, 40).StoreIn(out Rectangle iconArea);
        var raycaster = new DAPRaycaster { raycastPoints = [element] };
        Ui.Canvas("game").With<Canvas>(static canvas => canvas.Mode = CanvasMode.Overlay).With(raycaster).With(new DAPRectFrame
        {
            slotName = "slot", surfaceName = "shop", positionReference = element, visibilityReference = element, DAPRaycaster = raycaster,
            safeArea = iconArea,
        }).Children(iconArea.Object, element.Object, cover).AddToScene();
    }
}
