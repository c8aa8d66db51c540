/*
 * Tests icons that the plug-in lays over the game's interface, and the full-screen ads that a tap
 * on them opens. The constructor subscribes to the events of the facade and writes them into one
 * list, which the tests compare after letting frames run. Some tests place the icon by hand,
 * others let a DAPRectFrame in a small scene, made by BuildFrame, load it and follow an element.
 * IconOnScreen then tells where the icon is, or that there is none.
 */
using System.Numerics;
using Nexo;
using Nexo.Tests;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Icons over the game's interface, with ads behind them.</summary>
public sealed class PlacementTests : AdEngineTest
{
    /// <summary>
    /// Filled by the listeners in the order of the events, so the comparisons check order as well
    /// as content.
    /// </summary>
    private readonly List<string> _told = [];

    public PlacementTests()
    {
        Facade.OnDAPIconLoaded.AddListener((_, args) => _told.Add($"icon {args.SurfaceName}"));
        Facade.OnDAPIconDisplayed.AddListener((_, _) => _told.Add("seen"));
        Facade.OnDAPIconClicked.AddListener((_, _) => _told.Add("clicked"));
        Facade.OnDAPIconFailedToDisplay.AddListener((_, _) => _told.Add("not seen"));
        Facade.OnFullScreenAdLoaded.AddListener((_, args) => _told.Add($"loaded {args.SurfaceName} {args.LoadedAdDetails?.SlotName} {args.IsRewardedAd}"));
        Facade.OnFullScreenAdDisplayed.AddListener((_, _) => _told.Add("displayed"));
        Facade.OnFullScreenAdDismissed.AddListener((_, args) => _told.Add($"dismissed {args.DidReceiveCredit}"));
        Facade.OnFullScreenAdFailedToLoad.AddListener((_, _) => _told.Add("not loaded"));
        Facade.OnDAPFailedMemoryThreshold.AddListener((_, args) => _told.Add($"low memory {args.SurfaceName} {args.Stage}"));
    }

    [Theory]
    [InlineData(AdOutcome.Succeeded, AdViewer.WatchesToEnd, "clicked, displayed, dismissed True, icon shop, loaded shop slot True")]
    [InlineData(AdOutcome.Succeeded, AdViewer.ClosesImmediately, "clicked, displayed, dismissed False, icon shop, loaded shop slot True")]
    [InlineData(AdOutcome.LowMemory, AdViewer.WatchesToEnd, "clicked, low memory shop show")]
    public void ATapOnTheIconOpensTheAd(AdOutcome show, AdViewer viewer, string expected)
    {
        Begin();
        // Nothing has been loaded yet, so this first attempt must end with "not seen". The second
        // one, after loading, succeeds.
        Facade.ShowDAPIcon("slot", "shop");
        Facade.PrecacheDAP("slot", "shop");
        Host.RunFrames(4);
        Facade.SetDAPIconPosition("slot", "shop", 100, 400, 200, 100);
        Facade.ShowDAPIcon("slot", "shop");
        Host.RunFrames(2);
        Assert.Equal("not seen, icon shop, loaded shop slot True, seen", string.Join(", ", _told));

        _told.Clear();
        // Changed only after the ad has loaded, so the new behaviour concerns the showing alone.
        Behave(manners => manners with { Show = show, Viewer = viewer });
        // The icon begins 100 from the left and 400 from the top and measures 200 by 100, so its
        // centre is at 200 and 450. Taps count from the bottom, hence the subtraction from the
        // height.
        Host.Tap(new Vector2(200, Screen.Height - 450));
        Host.RunFrames(12);
        // After an ad is dismissed, the next icon and ad load by themselves. After low memory,
        // nothing is loaded again.
        Assert.Equal(expected, string.Join(", ", _told));
    }

    [Fact]
    public void APlaceWithoutANameIsToldAsItCame() =>
        Assert.Equal(("", "", null), (new DAPEventArgs("").SurfaceName, new DAPEventArgs("", true).SurfaceName, new DAPEventArgs("", "show").SurfaceName));

    [Fact]
    public void ASlotHasOnePlacementForEachSurface()
    {
        Begin();
        Facade.CreateDAPIcon("slot", "shop", -1, -1);
        var first = Facade.GetDAP("slot", "shop");
        // Asking for the same pair again must keep the first object, not replace it.
        Facade.CreateDAPIcon("slot", "shop", -1, -1);
        Facade.CreateDAPIcon("slot", "barn", -1, -1);
        Facade.CreateDAPIcon("other", "shop", -1, -1);
        Assert.Same(first, Facade.GetDAP("slot", "shop"));
        Facade.DestroyDAPsForAdSlot("slot");
        Assert.Equal((false, false, true), (Facade.IsDAPExists("slot", "shop"), Facade.IsDAPExists("slot", "barn"), Facade.IsDAPExists("other", "shop")));
    }

    /// <summary>The phone may lay its icon over the element, the game may not lay anything else there.</summary>
    [Fact]
    public void TheIconIsSeenWhileNothingCoversItsElement()
    {
        Begin();
        var cover = Ui.Box("cover", new BoxStyle("")).Fill().Hidden().AddToScene();
        BuildFrame(cover);
        Host.RunFrames(8);
        Assert.Equal(["icon shop", "loaded shop slot True", "seen"], _told);
        // The element lies 700 below the top and is 200 high. On a screen of 1920, its lower edge
        // is at 1920 - 700 - 200 = 1020, counted from the bottom.
        Assert.Equal((140, 1020, 300, 200), IconOnScreen());
        var raycaster = Scene.FindAll<DAPRaycaster>().Single();
        // The search for covering objects must not allocate memory.
        Assert.Equal(0, AllocatedMemory.Measure(() => raycaster.GetObstructionObjects()));

        Host.Run(1);
        cover.SetActive(true);
        Host.RunFrames(2);
        Assert.Null(IconOnScreen());
        cover.SetActive(false);
        Host.RunFrames(2);
        Assert.NotNull(IconOnScreen());
        // Uncovering the element shows the same icon again, without another load.
        Assert.Equal(["icon shop", "loaded shop slot True", "seen", "seen"], _told);
    }

    [Fact]
    public void TheRoomForIconsAvoidsWhatTheDeviceHides()
    {
        Screen.SafeArea = new Rect(0, 96, Screen.Width, Screen.Height - 240);
        BuildFrame(null);
        Host.RunFrames(3);
        var room = SceneObject.Find("room")!.Get<Rectangle>()!;
        var seen = room.ToScreen(room.Area);
        // The result is exactly the safe area, 1920 - 240 = 1680 high. The margins that BuildFrame
        // gives the room do not survive.
        Assert.Equal((0, 96, 1080, 1680), (Math.Round(seen.X), Math.Round(seen.Y), Math.Round(seen.Width), Math.Round(seen.Height)));
    }

    [Fact]
    public void FailedLoadsAreTriedAgainLessAndLessOften()
    {
        Begin();
        Behave(static manners => manners with { Load = AdOutcome.Failed });
        BuildFrame(null);
        var failures = new List<double>();
        Facade.OnFullScreenAdFailedToLoad.AddListener((_, _) => failures.Add(Host.Now.TimeOfDay.TotalSeconds));
        Host.Run(400);
        // Each wait is twice the one before. A sixth wait of 192 seconds would end 378 seconds
        // after the first failure, still within the run, so the list also shows that the attempts
        // stop.
        Assert.Equal([6, 12, 24, 48, 96], failures.Zip(failures.Skip(1), static (a, b) => (int)(b - a)));
    }

    /// <summary>
    /// Null if there is no placement or its first child has no rectangle. Rounding keeps small
    /// errors of the conversion out of the comparisons.
    /// </summary>
    private static (double, double, double, double)? IconOnScreen() =>
        SceneObject.Find("placement") is { } canvas && canvas.GetChild(0).Get<Rectangle>() is { } icon && icon.ToScreen(icon.Area) is var area
            ? (Math.Round(area.X), Math.Round(area.Y), Math.Round(area.Width), Math.Round(area.Height))
            : null;

    private static void BuildFrame(SceneObject? cover)
    {
        Ui.Box("element", new BoxStyle("")).TopLeft(140, 700).Size(300, 200).StoreIn(out Rectangle element);
        Ui.Box("room").Fill(20, 30, 40).StoreIn(out Rectangle room);
        // The element is made first, since the raycaster and the frame both refer to it. The
        // cover, which may be null, comes last among the children, after the element it is to
        // hide.
        var raycaster = new DAPRaycaster { raycastPoints = [element] };
        Ui.Canvas("game").With<Canvas>(static canvas => canvas.Mode = CanvasMode.Overlay).With(raycaster).With(new DAPRectFrame
        {
            slotName = "slot", surfaceName = "shop", positionReference = element, visibilityReference = element, DAPRaycaster = raycaster, safeArea = room,
        }).Children(room.Object, element.Object, cover).AddToScene();
    }
}
