using System.Numerics;
using Nexo;
using Nexo.Tests;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>
/// Tests dynamic ad placements (DAPs), which are icons over the game's interface. Tapping an icon opens an ad. Each placement belongs to an
/// ad slot and to a surface, which is the place in the game where the icon appears.
/// </summary>
public sealed class AdPlacementTests : AdTestBase
{
    private const string IconLoaded = "icon loaded at shop";
    private const string AdLoaded = "rewarded ad loaded for slot at shop";
    private readonly List<string> _events = [];

    public AdPlacementTests()
    {
        AdManager.OnDAPIconLoaded.AddListener((_, args) => _events.Add($"icon loaded at {args.SurfaceName}"));
        AdManager.OnDAPIconDisplayed.AddListener((_, _) => _events.Add("icon displayed"));
        AdManager.OnDAPIconClicked.AddListener((_, _) => _events.Add("icon clicked"));
        AdManager.OnDAPIconFailedToDisplay.AddListener((_, _) => _events.Add("icon not displayed"));
        AdManager.OnFullScreenAdLoaded.AddListener(
            (_, args) => _events.Add(
                $"{(args.IsRewardedAd ? "rewarded" : "unrewarded")} ad loaded for {args.LoadedAdDetails?.SlotName} at {args.SurfaceName}"));
        AdManager.OnFullScreenAdDisplayed.AddListener((_, _) => _events.Add("ad displayed"));
        AdManager.OnFullScreenAdDismissed.AddListener(
            (_, args) => _events.Add(args.DidReceiveCredit ? "ad dismissed with a reward" : "ad dismissed without a reward"));
        AdManager.OnFullScreenAdFailedToLoad.AddListener((_, _) => _events.Add("ad not loaded"));
        AdManager.OnDAPFailedMemoryThreshold.AddListener((_, args) => _events.Add($"low memory at {args.SurfaceName} during {args.Stage}"));
    }

    [Fact]
    public void TheIconIsDisplayedOnlyAfterItsAdHasLoaded()
    {
        StartSessionAndWait();
        AdManager.ShowDAPIcon("slot", "shop");
        WaitForPluginAndAnimations();
        Assert.Equal(["icon not displayed"], _events);

        AdManager.PrecacheDAP("slot", "shop");
        WaitForPluginAndAnimations();
        AdManager.ShowDAPIcon("slot", "shop");
        WaitForPluginAndAnimations();
        Assert.Equal(["icon not displayed", IconLoaded, AdLoaded, "icon displayed"], _events);
    }

    /// <summary>When an ad has ended, the next ad is loaded.</summary>
    [Theory]
    [InlineData(
        AdOutcome.Succeeded, AdViewerBehavior.WatchesToEnd,
        "icon clicked", "ad displayed", "ad dismissed with a reward", IconLoaded, AdLoaded)]
    [InlineData(
        AdOutcome.Succeeded, AdViewerBehavior.ClosesImmediately,
        "icon clicked", "ad displayed", "ad dismissed without a reward", IconLoaded, AdLoaded)]
    [InlineData(AdOutcome.LowMemory, AdViewerBehavior.WatchesToEnd, "icon clicked", "low memory at shop during show")]
    public void ATapOnTheIconOpensTheAd(AdOutcome showOutcome, AdViewerBehavior viewer, params string[] expectedEvents)
    {
        StartSessionAndWait();
        AdManager.PrecacheDAP("slot", "shop");
        WaitForPluginAndAnimations();
        AdManager.SetDAPIconPosition("slot", "shop", x: 100, y: 400, width: 200, height: 100);
        AdManager.ShowDAPIcon("slot", "shop");
        WaitForPluginAndAnimations();
        _events.Clear();

        // The plugin measures positions from the top of the screen, the engine from the bottom.
        var iconCentre = new Vector2(100 + (200 / 2), Screen.Height - (400 + (100 / 2)));
        ChangeAdSettings(settings => settings with { Show = showOutcome, Viewer = viewer });
        Host.Tap(iconCentre);
        WaitForPluginAndAnimations();
        Assert.Equal(expectedEvents, _events);
    }

    /// <summary>An empty name becomes null only in events about low memory, which have a stage.</summary>
    [Fact]
    public void EventsWithoutASurfaceNameAreAccepted()
    {
        Assert.Equal("", new DAPEventArgs("").SurfaceName);
        Assert.Equal("", new DAPEventArgs("", didReceiveCredit: true).SurfaceName);
        Assert.Null(new DAPEventArgs("", stage: "show").SurfaceName);
    }

    [Fact]
    public void ASlotHasOnePlacementForEachSurface()
    {
        StartSessionAndWait();
        AdManager.CreateDAPIcon("slot", "shop", maxAdWidth: -1, maxAdHeight: -1);
        var placement = AdManager.GetDAP("slot", "shop");
        AdManager.CreateDAPIcon("slot", "shop", maxAdWidth: -1, maxAdHeight: -1);
        AdManager.CreateDAPIcon("slot", "barn", maxAdWidth: -1, maxAdHeight: -1);
        AdManager.CreateDAPIcon("other", "shop", maxAdWidth: -1, maxAdHeight: -1);
        Assert.Same(placement, AdManager.GetDAP("slot", "shop"));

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
        WaitForPluginAndAnimations();
        Assert.Equal([IconLoaded, AdLoaded, "icon displayed"], _events);
        Assert.Equal(GetScreenArea(SceneObject.Find("element")!), FindIconArea());

        // A visible icon must not be reported as displayed again.
        WaitForPluginAndAnimations();
        cover.SetActive(true);
        WaitForPluginAndAnimations();
        Assert.Null(FindIconArea());

        cover.SetActive(false);
        WaitForPluginAndAnimations();
        Assert.NotNull(FindIconArea());
        Assert.Equal([IconLoaded, AdLoaded, "icon displayed", "icon displayed"], _events);
    }

    /// <summary>The check runs in each frame.</summary>
    [Fact]
    public void CheckingWhetherAnElementIsCoveredAllocatesNoMemory()
    {
        AddPlacement();
        WaitForPluginAndAnimations();
        var raycaster = Scene.FindAll<DAPRaycaster>().Single();
        Assert.Equal(0, AllocatedMemory.Measure(() => raycaster.GetObstructionObjects()));
    }

    [Fact]
    public void IconsStayInTheSafeArea()
    {
        const int BottomMargin = 96;
        const int TopMargin = 144;
        Screen.SafeArea = new Rect(0, BottomMargin, Screen.Width, Screen.Height - BottomMargin - TopMargin);
        AddPlacement();
        WaitForPluginAndAnimations();
        Assert.Equal(Screen.SafeArea, GetScreenArea(SceneObject.Find("icon area")!));
    }

    [Fact]
    public void FailedLoadsAreRetriedFiveTimesWithDoublingDelays()
    {
        StartSessionAndWait();
        ChangeAdSettings(static settings => settings with { Load = AdOutcome.Failed });
        AddPlacement();
        var failureTimes = new List<double>();
        AdManager.OnFullScreenAdFailedToLoad.AddListener((_, _) => failureTimes.Add(Host.Now.TimeOfDay.TotalSeconds));

        // After the fifth retry, another delay of 192 seconds would end within this time.
        Host.Run(400);
        var delays = failureTimes.Zip(failureTimes.Skip(1), static (failureTime, nextFailureTime) => (int)(nextFailureTime - failureTime));
        Assert.Equal([6, 12, 24, 48, 96], delays);
    }

    /// <summary>Returns the area of the visible icon, or null if there is none.</summary>
    private static Rect? FindIconArea()
    {
        var placement = SceneObject.Find("placement");
        return placement == null ? null : GetScreenArea(placement.GetChild(0));
    }

    /// <summary>Returns the area of a UI element in whole pixels.</summary>
    private static Rect GetScreenArea(SceneObject element)
    {
        var transform = element.Get<UiTransform>()!;
        var area = transform.ToScreen(transform.Area);
        return new Rect(MathF.Round(area.X), MathF.Round(area.Y), MathF.Round(area.Width), MathF.Round(area.Height));
    }

    /// <summary>Adds a UI element over which the ad icon appears.</summary>
    /// <param name="cover">An object in front of the element, or null.</param>
    private static void AddPlacement(SceneObject? cover = null)
    {
        Ui.Box("element", new BoxStyle("")).TopLeft(140, 700).Size(300, 200).StoreIn(out UiTransform element);

        // If the safe area is smaller than the screen, the placement replaces these margins with those of the safe area.
        Ui.Box("icon area").Fill(sides: 20, top: 30, bottom: 40).StoreIn(out UiTransform iconArea);
        var raycaster = new DAPRaycaster { raycastPoints = [element] };
        var placement = new DAPRectFrame
        {
            slotName = "slot",
            surfaceName = "shop",
            positionReference = element,
            visibilityReference = element,
            DAPRaycaster = raycaster,
            safeArea = iconArea,
        };
        Ui.Canvas("game").With<Canvas>(static canvas => canvas.Mode = CanvasMode.Overlay).With(raycaster).With(placement)
            .Children(iconArea.Object, element.Object, cover).AddToScene();
    }
}
