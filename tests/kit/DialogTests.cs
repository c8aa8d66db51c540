/*
 * Checks how dialogs, windows and overlays open, close, move and take input while a game runs
 * below them. The constructor builds a small farm scene in a simulated host, and xUnit repeats
 * this for each test. A test then shows something, runs frames so that layout and animations can
 * proceed, and simulates taps or keys. Results are read from a shared event list or from the
 * screen areas of the windows.
 */
using System.Numerics;
using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests windows and dialogs that are shown on top of the running game.</summary>
public sealed class DialogTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so the host exists before the first
    /// scene object is created.
    /// </summary>
    private readonly HeadlessHost _host = new();
    /// <summary>
    /// Collects button clicks, cancellations and keys that reach the game, in the order in which
    /// they happen.
    /// </summary>
    private readonly List<string> _events = [];

    public DialogTests()
    {
        Ui.Canvas("farm").Children(Ui.Button("Farm", Styles.Green).Top(40).OnClick(() => _events.Add("farm"))).AddToScene();
        // A key that gets through to the game is logged by its name. A test that expects an exact
        // list therefore also proves that the dialog kept the keys to itself.
        HostInput.KeyPressed += key => _events.Add($"{key}");
        _host.RunFrames(2);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheFarmContinuesBelowADialogButCannotBeTapped()
    {
        var startTime = Time.GameTime;
        var dialog = ShowDialog("Yes");
        _host.Run(5);
        Tap("Farm");
        Assert.Empty(_events);
        // The cast cuts off the fraction, so a few extra frames do not matter: 5.03 still counts
        // as 5.
        Assert.Equal(5, (int)(Time.GameTime - startTime));

        Tap("Yes");
        Assert.False(dialog.IsOpen);

        // Gives the closed dialog time to disappear, because the farm has to receive the next tap.
        _host.Run(0.5);
        Tap("Farm");
        Assert.Equal(["Yes", "farm"], _events);
    }

    /// <summary>
    /// A window is centred when it opens. If its content shrinks later, it keeps its top, so that nothing moves under the player's finger.
    /// After a pause, it is centred again.
    /// </summary>
    /// <param name="expectedMovement">How far the top moves down. The content becomes about 400 units lower.</param>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 200)]
    public void AWindowThatShrinksKeepsItsTopUnlessTheGameWasPaused(bool wasPaused, float expectedMovement)
    {
        var window = Ui.Window("Pen", 600, out _).Children(
            Ui.Text("It is being built.", Styles.Body),
            Ui.Box("time", Styles.Card).Size(300, 400).StoreIn(out SceneObject timeCard)).AddToScene(SceneObject.Find("farm")!);
        _host.Run(1);
        var originalTop = GetSheetArea(window).Top;
        if (wasPaused)
        {
            // No frame runs between these two calls, so the pause alone must be enough to have the
            // window centred again.
            GameLoop.Pause();
            GameLoop.Resume();
        }

        timeCard.SetActive(false);
        _host.Run(1);
        // Y grows upwards, so a positive difference means that the top has moved down. A centred
        // window that loses 400 units of height loses half of them, 200, at the top.
        Assert.Equal(expectedMovement, originalTop - GetSheetArea(window).Top, 20f);
    }

    [Theory]
    [InlineData(1280, 800, 540, 960)]
    [InlineData(540, 960, 1280, 800)]
    public void AnOpenWindowMovesToItsUsualPositionWhenTheGameWindowIsResized(int width, int height, int laterWidth, int laterHeight)
    {
        Rendering.SetWindow(width, height);
        var resizedWindow = OpenWindow();
        Rendering.SetWindow(laterWidth, laterHeight);
        _host.Run(1);
        // The new window is opened first and serves as the reference for the final size. Only then
        // is the resized window measured.
        Assert.Equal(GetSheetArea(OpenWindow()), GetSheetArea(resizedWindow));

        SceneObject OpenWindow()
        {
            var content = Ui.Box("dishes").Size(400, 900);
            var window = Ui.Window("Oven", 600, out _).PlaceSheetBelow(350).Children(content).AddToScene(SceneObject.Find("farm")!);
            _host.Run(1);
            return window;
        }
    }

    /// <summary>
    /// The image covers the left half of a wide window. It belongs to the loading screen, which may close while the player is still reading
    /// the dialog.
    /// </summary>
    [Theory]
    [InlineData(false, 1280, 800, true)]
    [InlineData(true, 1280, 800, true)]
    [InlineData(true, 540, 960, false)]
    public void ADialogIsPlacedBesideAnImageWhileTheImageExists(
        bool canBeCancelled, int windowWidth, int windowHeight, bool isExpectedBesideImage)
    {
        Rendering.SetWindow(windowWidth, windowHeight);
        var image = Ui.Canvas("image").With<LeftSideImage>().AddToScene();
        // The dialog is tested with and without OnCancel, since its position must not depend on
        // whether it can be cancelled.
        new Dialog("Notice") { OnCancel = canBeCancelled ? static () => { } : null }.Show(Ui.Text("It is raining.", Styles.Body));
        _host.Run(1);
        var window = SceneObject.Find("Notice")!.GetChild(0);
        Assert.Equal(isExpectedBesideImage, GetSheetArea(window).X > Screen.Width / 2);

        // One frame after the image is gone, the dialog must be back in the middle. In the narrow
        // window it was not beside the image before either.
        image.Destroy();
        _host.RunFrames();
        Assert.Equal(Screen.Width / 2, GetSheetArea(window).Center.X, 1f);
    }

    /// <summary>No frames are run below an overlay, so the animation could not continue there.</summary>
    [Fact]
    public void AWindowBelowAnOverlayFinishesItsOpeningAnimation()
    {
        ShowDialog("Yes");
        _host.RunFrames(2);
        var sheet = SceneObject.Find("Yes")!.GetInParents<PopIn>()!.Object.Get<GraphicGroup>()!;
        // Makes sure that the animation is still under way after two frames. Otherwise, the checks
        // below would pass even if the overlay had no effect.
        Assert.NotEqual(Vector2.One, sheet.VisualScale);

        Overlay.Show(static _ => Ui.Box("page").Fill());
        _host.RunFrames(2);
        Assert.Equal(Vector2.One, sheet.VisualScale);
        Assert.Equal(1, sheet.Alpha);
    }

    [Fact]
    public void ALinkInAScrollingTextCanBeOpened()
    {
        const string Text = "Please accept our <link=\"terms\">Terms of Service</link>.";
        new Dialog("Notice").Show(
            Ui.ScrollableText(Text, 600, _events.Add).StoreIn(out SceneObject scrollableText),
            Ui.DialogButtons(Ui.Button("Accept", Styles.Green)));
        _host.Run(1);
        var label = scrollableText.GetInChildren<Label>()!;
        // The area of the first link is relative to the label, so its centre is converted to world
        // coordinates and then to the screen position that a tap needs.
        var linkCenter = ((IFocusable)label).GetFocusArea(0).Center;
        _host.Tap(Camera.Main.WorldToScreen(Vector2.Transform(linkCenter, label.Object.WorldMatrix)));
        Assert.Equal(["terms"], _events);
    }

    [Fact]
    public void EscapeCancelsADialogIfPossibleAndNeverAccepts()
    {
        // This dialog has no OnCancel, so Escape must leave it open. Enter and Space must not
        // press its only button either, as that would mean agreeing by accident.
        var termsDialog = ShowDialog("I agree");
        _host.PressKeys(Key.Escape, Key.Enter, Key.Space);
        Assert.True(termsDialog.IsOpen);

        var offerDialog = new Dialog("Offer") { OnCancel = () => _events.Add("cancelled") };
        offerDialog.Show(Ui.DialogButtons(Ui.Button("Buy", Styles.Green).OnClick(() => offerDialog.Close(() => _events.Add("bought")))));

        // The first key press closes the offer, and the second one must not close the dialog below it.
        _host.PressKeys(Key.Escape, Key.Escape);
        Assert.True(termsDialog.IsOpen);
        Assert.False(offerDialog.IsOpen);
        // Neither "bought" nor "Escape" may be in the list: cancelling does not buy anything, and
        // the second key press does not reach the game.
        Assert.Equal(["cancelled"], _events);
    }

    [Fact]
    public void EnterSubmitsADialogOnlyAfterTextWasEntered()
    {
        var dialog = new Dialog("Name");
        dialog.Show(
            Ui.Field("", out _).FillWidth(),
            Ui.DialogButtons(
                Ui.Button("Later", Styles.Wood).OnClick(() => _events.Add("later")),
                Ui.Button("Save", Styles.Green).OnClick(() => _events.Add("saved"))));
        _host.RunFrames(2);
        // The field is still empty, so Enter must not trigger any button.
        _host.PressKeys(Key.Enter);
        Assert.Empty(_events);

        _host.Type("Rosa");
        _host.PressKeys(Key.Enter);
        // Enter presses "Save", the last button, and not "Later", which comes first.
        Assert.Equal(["saved"], _events);
    }

    [Fact]
    public void ADialogWorksInAnOverlay()
    {
        var dialog = new Dialog("Practice") { OnCancel = () => _events.Add("cancelled") };
        Overlay.Show(overlay =>
        {
            var button = Ui.Button("Back", Styles.Green).OnClick(() => overlay.Close(() => _events.Add("back")));
            return dialog.Build(Ui.DialogButtons(button));
        });
        _host.RunFrames(5);
        Assert.True(GameLoop.IsPaused);

        // Tab moves the focus to the button, and Enter presses it.
        _host.PressKeys(Key.Tab, Key.Enter);
        _host.RunFrames(5);
        // Closing the overlay with the button must not count as cancelling the dialog inside it.
        Assert.Equal(["back"], _events);
        Assert.False(GameLoop.IsPaused);
    }

    [Theory]
    [InlineData("Later", "Yes, please", true)]
    [InlineData("Datenschutzeinstellungen ansehen", "Einverstanden, weiter", false)]
    public void ButtonsAreSideBySideIfThereIsSpace(string firstText, string secondText, bool isExpectedInRow)
    {
        new Dialog("?").Show(Ui.DialogButtons(Ui.Button(firstText, Styles.Wood), Ui.Button(secondText, Styles.Green)));
        _host.Run(0.5);
        // Either the second button is to the right at exactly the same height, or it is exactly
        // above the first one, since Y grows upwards. The long captions of the second case do not
        // fit into one row.
        var offset = GetCenter(secondText) - GetCenter(firstText);
        Assert.True(isExpectedInRow ? offset is { X: > 100, Y: 0 } : offset is { X: 0, Y: > 100 }, $"{offset}");
    }

    private static Vector2 GetCenter(string name)
    {
        var transform = SceneObject.Find(name)!.Get<UiTransform>()!;
        return transform.ToScreen(transform.Area).Center;
    }

    private static Rect GetSheetArea(SceneObject window)
    {
        // The window object is not measured itself, only its visible sheet, in screen units, so
        // that windows with different parents can be compared.
        var sheet = UiExtensions.GetSheet(window);
        return sheet.ToScreen(sheet.Area);
    }

    /// <summary>Shows a dialog with one button, which closes it.</summary>
    private Dialog ShowDialog(string buttonText)
    {
        var dialog = new Dialog("Question");
        var button = Ui.Button(buttonText, Styles.Green).OnClick(() => dialog.Close(() => _events.Add(buttonText)));
        dialog.Show(Ui.DialogButtons(button));
        // The dialog needs these frames before a test can tap its button.
        _host.RunFrames(2);
        return dialog;
    }

    /// <summary>
    /// Buttons are found by their caption, so a caption should occur only once in the scene.
    /// </summary>
    private void Tap(string name) => _host.Tap(SceneObject.Find(name)!);
}
