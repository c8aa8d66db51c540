using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests how the background is dimmed while several windows are open.</summary>
public sealed class BackdropTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly SceneObject _farm = Ui.Canvas("farm")
        .Children(Ui.Box("grass", new BoxStyle("") { Color = Color.Parse("#7fc552") }).Fill())
        .AddToScene();

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData("menu", "menu")]
    [InlineData("menu", "dialog")]
    [InlineData("menu", "page")]
    [InlineData("dialog", "dialog")]
    [InlineData("dialog", "page")]
    [InlineData("page", "dialog")]
    public void OnlyTheTopmostWindowIsVisible(string lowerKind, string upperKind)
    {
        const float LowerSize = 900;
        const float UpperSize = 500;
        var closeLowerWindow = OpenWindow(lowerKind, LowerSize);
        var imageOfLowerWindow = RenderPixels();
        var closeUpperWindow = OpenWindow(upperKind, UpperSize);
        var imageOfBothWindows = RenderPixels();
        closeUpperWindow();
        Assert.True(imageOfLowerWindow.SequenceEqual(RenderPixels()), "The lower window has changed after the upper window was closed.");

        closeLowerWindow();
        OpenWindow(upperKind, UpperSize);
        Assert.True(imageOfBothWindows.SequenceEqual(RenderPixels()), "The lower window can be seen behind the upper window.");
    }

    /// <summary>Dialogs are always above menus, even if the menu opens later.</summary>
    [Fact]
    public void AMenuThatOpensBelowADialogStaysHiddenUntilTheDialogCloses()
    {
        var closeDialog = OpenWindow("dialog", 500);
        var imageOfDialog = RenderPixels();
        OpenWindow("menu", 900);
        Assert.True(imageOfDialog.SequenceEqual(RenderPixels()));

        closeDialog();
        Assert.False(imageOfDialog.SequenceEqual(RenderPixels()));
    }

    [Fact]
    public void TheFarmStaysDarkWhileOneWindowReplacesAnother()
    {
        var normalBrightness = GetFarmBrightness();
        var closeMenu = OpenWindow("menu", 500);
        _host.Run(1);
        var dimmedBrightness = GetFarmBrightness();

        closeMenu();
        _host.RunFrames();
        var brightnessWithoutWindow = GetFarmBrightness();

        // The backdrop has only begun to fade out, so most of the dimming remains.
        var maxBrightness = dimmedBrightness + ((normalBrightness - dimmedBrightness) / 4);
        Assert.InRange(brightnessWithoutWindow, dimmedBrightness, maxBrightness);

        OpenWindow("dialog", 500);
        _host.RunFrames();
        Assert.InRange(GetFarmBrightness(), dimmedBrightness, brightnessWithoutWindow);

        _host.Run(1);
        Assert.Equal(dimmedBrightness, GetFarmBrightness());
    }

    /// <summary>
    /// The backdrop behind a menu fades out when the menu closes. If a page covers the game in the meantime, the backdrop must not remain.
    /// </summary>
    [Fact]
    public void ADialogInAnOverlayLeavesNoBackdropBehind()
    {
        var closeMenu = OpenWindow("menu", 500);
        _host.Run(1);
        var originalRoots = Scene.Roots.ToArray();
        var closePage = OpenWindow("page", 500);
        closeMenu();
        _host.Run(1);
        closePage();
        _host.Run(1);
        Assert.Equal(originalRoots, Scene.Roots);
    }

    /// <summary>No frames are run while the game is paused, so the backdrop must be complete at once instead of fading in.</summary>
    [Fact]
    public void TheFarmIsFullyDarkBelowAnOverlay()
    {
        OpenWindow("menu", 500);
        _host.RunFrames();
        GameLoop.Pause();
        var brightnessDuringPause = GetFarmBrightness();
        GameLoop.Resume();
        _host.Run(1);
        Assert.Equal(GetFarmBrightness(), brightnessDuringPause);
    }

    /// <summary>In a wide game window, some menus leave the upper part of the farm bright. Otherwise, the whole farm is dimmed.</summary>
    [Fact]
    public void TheAreaThatAWindowLeavesBrightStaysBrightWhenItCloses()
    {
        Rendering.SetWindow(1280, 800);
        var window = OpenWindowAtBottom();
        _host.Run(1);
        Assert.True(IsTopBright());

        window.Destroy();
        _host.RunFrames();
        Assert.True(IsTopBright());

        Rendering.SetWindow(540, 960);
        OpenWindowAtBottom();
        _host.Run(1);
        Assert.False(IsTopBright());

        Rendering.SetWindow(1280, 800);
        _host.RunFrames();
        Assert.True(IsTopBright());

        SceneObject OpenWindowAtBottom() => Ui.Window("", 500).PlaceSheetBelow(400).AddToScene(_farm);

        static bool IsTopBright()
        {
            var image = new Texture(128, 80);
            SkiaPainter.Paint(Rendering.DrawList, image);
            const int Column = 64;
            const int Row = 4;
            var greenIndex = (((Row * image.Width) + Column) * 4) + 1;

            // Without a backdrop, the green value of the grass is 197.
            return image.Pixels[greenIndex] > 190;
        }
    }

    [Fact]
    public void AWideLayoutIsUndoneInANarrowWindow()
    {
        var window = Ui.Window("", 600).SheetWidthInWideWindow(900).Children(
            Ui.Box("all").FillWidth().WithWideOrNormalLayout(new Row { Gap = 20 }, new Column { Gap = 10 }).Children(
                Ui.Text("Sound", Styles.Small).FontSizeInWideWindow(40),
                Ui.Box("slider").FillWidth().Height(100))).AddToScene(_farm);
        var narrowLayout = GetAreas();
        Rendering.SetWindow(1280, 800);
        var wideLayout = GetAreas();
        var (wideText, wideSlider) = (wideLayout[^2], wideLayout[^1]);
        Assert.True(wideSlider.X > wideText.Right, "The children are not side by side in the wide window.");
        Assert.True(wideText.Height > narrowLayout[^2].Height, "The text is not larger in the wide window.");

        // A window counts as wide only from an aspect ratio of 4:3.
        Rendering.SetWindow(1200, 1000);
        Assert.Equal(narrowLayout, GetAreas());

        Rect[] GetAreas() => [.. window.GetAllInChildren<UiTransform>().Select(static transform => transform.ToScreen(transform.Area))];
    }

    private static SceneObject? CreateContent(float size) => Ui.Box("paper", Styles.Card).Size(size, size);

    /// <summary>Returns the green value of the first pixel, which shows the farm.</summary>
    private int GetFarmBrightness() => _host.RenderImage(108, 192).Pixels[1];

    /// <summary>Waits until animations have ended and returns the pixels of the screen.</summary>
    private byte[] RenderPixels()
    {
        _host.Run(1);
        return _host.RenderImage(270, 480).Pixels;
    }

    /// <summary>Opens a window and returns an action that closes it.</summary>
    /// <param name="kind">"menu", "dialog" or "page". A page covers the paused game.</param>
    /// <param name="size">The width of the window.</param>
    private Action OpenWindow(string kind, float size)
    {
        var dialog = new Dialog("", size);
        switch (kind)
        {
            case "menu":
                return Ui.Window("", size).Children(CreateContent(size / 2)).AddToScene(_farm).Destroy;
            case "dialog":
                dialog.Show(CreateContent(size / 2));
                return () => dialog.Close();
            default:
                var overlay = Overlay.Show(_ => dialog.Build(CreateContent(size / 2)));
                return () => overlay.Close();
        }
    }
}
