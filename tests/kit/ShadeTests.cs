/*
 * Renders a green farm with windows on top and compares pixels, to check that covered windows are
 * hidden and that the farm is dimmed as it should be. xUnit creates a new instance for each test
 * case, so host and farm start afresh. Tests open windows with OpenWindow and keep the returned
 * action to close them. RenderPixels waits a second for a stable image, while GetFarmBrightness
 * measures at once and can catch a fade in progress.
 */
using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests how the background is dimmed while several windows are open.</summary>
public sealed class ShadeTests : IDisposable
{
    /// <summary>
    /// Field initialisers run in textual order, so the host exists before the farm is added to the
    /// scene.
    /// </summary>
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
    public void OnlyTheTopmostWindowIsVisible(string lower, string upper)
    {
        // The lower window is wider than the upper one, 900 against 500, so its sides would stick
        // out if it were still drawn.
        var closeLower = OpenWindow(lower, 900);
        var lowerAlone = RenderPixels();
        var closeUpper = OpenWindow(upper, 500);
        var both = RenderPixels();
        closeUpper();
        Assert.True(lowerAlone.SequenceEqual(RenderPixels()), "The lower window has changed after the upper window was closed.");

        closeLower();
        // The upper window is now open alone. If this gives the same pixels as both windows
        // together, the lower one added nothing to the image.
        OpenWindow(upper, 500);
        Assert.True(both.SequenceEqual(RenderPixels()), "The lower window can be seen behind the upper window.");
    }

    [Fact]
    public void AWindowThatOpensBelowAnotherStaysHiddenUntilTheOtherCloses()
    {
        var close = OpenWindow("dialog", 500);
        var alone = RenderPixels();
        // The window that opens later is the wider one, so it would show around the dialog if it
        // were drawn.
        OpenWindow("menu", 900);
        Assert.True(alone.SequenceEqual(RenderPixels()));
        close();
        Assert.False(alone.SequenceEqual(RenderPixels()));
    }

    [Fact]
    public void TheFarmStaysDarkWhileOneWindowReplacesAnother()
    {
        var bright = GetFarmBrightness();
        var close = OpenWindow("menu", 500);
        _host.Run(1);
        var dark = GetFarmBrightness();
        close();
        // A full second here would let the shade fade out, and the gap between the two windows
        // could not be measured.
        _host.RunFrames();
        var between = GetFarmBrightness();
        OpenWindow("dialog", 500);
        _host.RunFrames();
        // The shade may lose at most a quarter of its effect in the gap. With a brightness of 200
        // without a window and 80 with one, the value must lie between 80 and 110.
        Assert.InRange(between, dark, dark + ((bright - dark) / 4));
        Assert.InRange(GetFarmBrightness(), dark, between);

        _host.Run(1);
        Assert.Equal(dark, GetFarmBrightness());
    }

    /// <summary>A dialog that opens over a video must not keep the fading shade of the game below.</summary>
    [Fact]
    public void ADialogInAnOverlayLeavesNoShadeBehind()
    {
        var close = OpenWindow("menu", 500);
        _host.Run(1);
        var roots = Scene.Roots.ToArray();
        var closePage = OpenWindow("page", 500);
        close();
        _host.Run(1);
        closePage();
        _host.Run(1);
        // The roots were recorded while the menu was open and fully shaded. The same objects in
        // the same order are expected after both windows have closed, so neither may leave a root
        // object behind.
        Assert.Equal(roots, Scene.Roots);
    }

    /// <summary>No more frames are run while the game is paused, so the shade could not finish fading in.</summary>
    [Fact]
    public void TheFarmIsFullyDarkBelowAnOverlay()
    {
        OpenWindow("menu", 500);
        _host.RunFrames();
        GameLoop.Pause();
        var paused = GetFarmBrightness();
        GameLoop.Resume();
        _host.Run(1);
        // The value measured during the pause must already be the final one, which is reached at
        // the latest a second after resuming.
        Assert.Equal(GetFarmBrightness(), paused);
    }

    [Fact]
    public void TheAreaThatAWindowLeavesBrightStaysBrightWhenItCloses()
    {
        Drawing.SetWindow(1280, 800);
        var window = Ui.Window("", 500).PlaceSheetBelow(400).AddToScene(_farm);
        var results = new List<bool>();
        _host.Run(1);
        RecordBrightness();
        window.Destroy();
        RecordBrightness();
        Drawing.SetWindow(540, 960);
        window = Ui.Window("", 500).PlaceSheetBelow(400).AddToScene(_farm);
        _host.Run(1);
        // In the narrow window the same spot is dimmed, which shows that the bright results do not
        // come from a missing shade.
        Assert.False(IsBright());
        Drawing.SetWindow(1280, 800);
        RecordBrightness();
        // The three results are: window open, window just destroyed, and a second window after the
        // change from narrow to wide.
        Assert.Equal([true, true, true], results);

        void RecordBrightness()
        {
            _host.RunFrames();
            results.Add(IsBright());
        }

        static bool IsBright()
        {
            var image = new Texture(128, 80);
            SkiaPainter.Paint(Drawing.Frame, image);
            const int column = 64;
            const int row = 4;
            // Pixels have four bytes, with green as the second. Here the index is (4 * 128 + 64) *
            // 4 + 1 = 2305.
            var greenIndex = (((row * image.Width) + column) * 4) + 1;
            // The farm's colour has a green value of 0xc5 = 197, so even a slight shade falls
            // below this limit.
            return image.Pixels[greenIndex] > 190;
        }
    }

    [Fact]
    public void AWideLayoutIsUndoneInANarrowWindow()
    {
        var window = Ui.Window("", 600).SheetWidthInWideWindow(900).Children(
            Ui.Box("all").FillWidth().ArrangeByWindow(new Row { Gap = 20 }, new Column { Gap = 10 }).Children(
                Ui.Text("Sound", Styles.Small).FontSizeInWideWindow(40),
                Ui.Box("ways").FillWidth().Height(100))).AddToScene(_farm);
        var narrow = GetAreas();
        Drawing.SetWindow(1280, 800);
        var wide = GetAreas();
        // The last two rectangles are the box and the text before it, so the box must start to the
        // right of the text.
        Assert.True(wide[^1].X > wide[^2].Right, "The children are not side by side in the wide window.");
        Assert.True(wide[^2].Height > narrow[^2].Height, "The text is not larger in the wide window.");
        // This window is still 1200 wide but relatively higher, and must get exactly the areas of
        // the narrow layout again.
        Drawing.SetWindow(1200, 1000);
        Assert.Equal(narrow, GetAreas());

        Rect[] GetAreas() => [.. window.GetAllInChildren<Rectangle>().Select(static rectangle => rectangle.ToScreen(rectangle.Area))];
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

    /// <summary>Opens a window of this kind and returns an action that closes it.</summary>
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
                // A page is built from the same dialog, but the overlay owns it, so it is closed
                // through the overlay.
                var overlay = Overlay.Show(_ => dialog.Build(CreateContent(size / 2)));
                return () => overlay.Close();
        }
    }
}
