using System.Collections;
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

/// <summary>Tests keyboard navigation, which works in every interface without additional code.</summary>
public sealed class FocusTests : IDisposable
{
    private static readonly BoxStyle PlainStyle = new("");
    private readonly HeadlessHost _host = new();
    private readonly SceneObject _canvas = Ui.Canvas("canvas").AddToScene();
    private readonly List<string> _events = [];

    public FocusTests() => HostInput.KeyPressed += key => _events.Add($"game {key}");

    public void Dispose() => _host.Dispose();

    private static string FocusedName => Focus.Owner is Component owner ? owner.Object.Name : "nothing";

    [Fact]
    public void TheKeyboardReachesAndActivatesAllUsableControls()
    {
        Ui.Column().Children(
            CreateButton("button"),
            CreateButton("disabled").With<Button>(button => button.IsInteractable = false),
            Ui.Box("toggle", PlainStyle).Size(100, 100).With<Toggle>().StoreIn(out Toggle toggle),
            CreateButton("last button")).AddToScene(_canvas);
        ExpectFocus("button", Key.Tab);
        ExpectFocus("toggle", Key.Tab);
        _host.PressKeys(Key.Space);
        Assert.True(toggle.IsOn);

        // After the last control, the focus returns to the first one. Shift reverses the direction.
        ExpectFocus("button", Key.Tab, Key.Tab);
        ExpectFocus("last button", new KeyPress(Key.Tab, WithShift: true));
        _host.PressKeys(Key.Enter);
        Assert.Equal(["last button"], _events);
    }

    /// <summary>The selected tab of a menu is disabled, for example.</summary>
    [Fact]
    public void AButtonThatDisablesItselfKeepsTheFocus()
    {
        Ui.Row(gap: 20).Children(CreateButton("1"), CreateButton("2"), CreateButton("3")).AddToScene(_canvas);
        var button = SceneObject.Find("2")!.Get<Button>()!;
        button.Clicked += () => button.IsInteractable = false;
        ExpectFocus("2", Key.Tab, Key.Tab, Key.Enter);
        _host.Run(0.5);
        ExpectFocus("2", Key.Enter);
        Assert.Equal(["2"], _events);

        // The focus moves on from there, and cannot return while the button is disabled.
        ExpectFocus("3", Key.Tab);
        ExpectFocus("1", Key.Left);
    }

    [Fact]
    public void ArrowKeysMoveTheFocusInTheirDirection()
    {
        Ui.Column(gap: 20).Children(
            Ui.Row(gap: 20).Children(CreateButton("1"), CreateButton("2"), CreateButton("3")),
            Ui.Row(gap: 20).Children(CreateButton("4"), CreateButton("5")),
            Ui.Row(gap: 20).Children(CreateButton("6"), CreateButton("7"), CreateButton("8"))).AddToScene(_canvas);
        ExpectFocus("1", Key.Right);
        ExpectFocus("3", Key.Right, Key.Right, Key.Right);
        ExpectFocus("5", Key.Down);
        ExpectFocus("4", Key.Left);
        ExpectFocus("6", Key.Down, Key.Left);
        ExpectFocus("1", Key.Up, Key.Up, Key.Up, Key.Left);
    }

    /// <summary>The centre of the button above the row is slightly to the right of the second button.</summary>
    [Fact]
    public void ArrowKeysPreferTheNextButtonInTheSameRow()
    {
        Ui.Row(gap: 20).Children(CreateButton("1"), CreateButton("2"), CreateButton("3")).AddToScene(_canvas);
        CreateButton("settings").Size(60, 60).Offset(15, 90).AddToScene(_canvas);
        ExpectFocus("2", Key.Tab, Key.Tab);
        ExpectFocus("3", Key.Right);
        ExpectFocus("settings", Key.Left, Key.Up);
    }

    /// <summary>The close button of a window is to the right of the switches, but above a part of the wide button below them.</summary>
    [Fact]
    public void TheDownKeyDoesNotSkipARow()
    {
        CreateButton("close").Size(60, 60).Offset(230, 200).AddToScene(_canvas);
        CreateButton("switch").Offset(120, 100).AddToScene(_canvas);
        CreateButton("credits").Size(440, 60).Offset(0, -30).AddToScene(_canvas);
        ExpectFocus("close", Key.Tab);
        ExpectFocus("switch", Key.Down);
    }

    /// <summary>In the developer console, the list of all pages is beside the controls of the current page.</summary>
    [Fact]
    public void TheUpKeyStaysInTheColumn()
    {
        CreateButton("lower button").AddToScene(_canvas);
        CreateButton("upper button").Offset(0, 200).AddToScene(_canvas);
        CreateButton("menu item").Offset(-120, 20).AddToScene(_canvas);
        ExpectFocus("lower button", Key.Tab);
        ExpectFocus("upper button", Key.Up);
    }

    [Fact]
    public void TheFocusReachesOnlyControlsThatAFingerCanTouch()
    {
        Ui.Row(gap: 20).Children(CreateButton("farm"), CreateButton("shop")).AddToScene(_canvas);
        ExpectFocus("shop", Key.Tab, Key.Tab);

        var menu = Ui.Box("menu", PlainStyle).Fill().Column().Children(CreateButton("buy")).AddToScene(_canvas);
        _host.RunFrames();
        Assert.Equal("nothing", FocusedName);
        ExpectFocus("buy", Key.Tab, Key.Tab);

        menu.Destroy();
        _host.RunFrames();
        Assert.Equal("shop", FocusedName);
    }

    [Fact]
    public void TheFocusDoesNotJumpToABannerWhenAMenuOpens()
    {
        CreateButton("shop").AddToScene(_canvas);
        Ui.Canvas("advertisement").With<Canvas>(static canvas => canvas.SortingOrder = 1)
            .Children(CreateButton("banner").Top())
            .AddToScene();
        ExpectFocus("banner", Key.Tab, Key.Tab);
        ExpectFocus("shop", Key.Tab);
        Ui.Box("menu", PlainStyle).Fill().AddToScene(_canvas);
        _host.RunFrames();
        Assert.Equal("nothing", FocusedName);
    }

    /// <summary>For example, a window with a text field may open below a dialog.</summary>
    [Fact]
    public void AnElementBelowADialogDoesNotTakeTheFocusFromTheDialog()
    {
        CreateButton("field").AddToScene(_canvas);
        Ui.Canvas("dialogs").With<Canvas>(static canvas => canvas.SortingOrder = 1)
            .Children(Ui.Box("dialog", PlainStyle).Fill().Column().Children(CreateButton("accept")))
            .AddToScene();
        ExpectFocus("accept", Key.Tab);
        Focus.MoveTo(SceneObject.Find("field")!.Get<Button>()!);
        Assert.Equal("accept", FocusedName);
    }

    [Fact]
    public void TappingTheBackgroundRemovesTheFocus()
    {
        CreateButton("shop").AddToScene(_canvas);
        ExpectFocus("shop", Key.Tab);
        var background = new Vector2(540, 1800);
        _host.Tap(background);
        Assert.Equal("nothing", FocusedName);
    }

    [Fact]
    public void AListScrollsToTheFocusedItem()
    {
        AddListOfNineButtons();
        ExpectFocus("9", new KeyPress(Key.Tab, WithShift: true));
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("9")!);
        Assert.Equal(["9"], _events);
    }

    /// <summary>The button is next to the items that are still hidden when the player presses the keys.</summary>
    [Fact]
    public void ArrowKeysStayInAListThatIsStillScrolling()
    {
        AddListOfNineButtons();
        CreateButton("sell").Size(100, 40).Offset(0, -170).AddToScene(_canvas);
        ExpectFocus("9", [.. Enumerable.Repeat<KeyPress>(Key.Down, 9)]);
        _host.Run(0.5);
        ExpectFocus("sell", Key.Down);
    }

    /// <summary>
    /// After each step, the centre of the next item is exactly on the edge of the list. With these sizes, rounding errors decide whether
    /// the centre is visible.
    /// </summary>
    [Fact]
    public void TheFocusReachesItemsOnTheEdgeOfAList()
    {
        const int ItemCount = 12;
        Camera.Main.HalfHeight = 9.6f;
        var buttons = Enumerable.Range(1, ItemCount).Select(number => (SceneObject?)CreateButton($"{number}").Size(100, 108));
        Ui.Scroll("list").Size(300, 910).Offset(0, 11.1f).Column(gap: 6).Children([.. buttons]).AddToScene(_canvas);
        for (var number = 1; number <= ItemCount; number++)
        {
            ExpectFocus($"{number}", Key.Tab);
            _host.Run(0.6);
        }
    }

    [Fact]
    public void EnterFirstReturnsToAnItemThatWasScrolledOutOfView()
    {
        AddListOfNineButtons();
        ExpectFocus("1", Key.Tab);
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(0, -4)));
        _host.Run(1);
        _host.PressKeys(Key.Enter);
        Assert.Empty(_events);

        _host.Run(0.5);
        Assert.True(EventSystem.IsTopmost(SceneObject.Find("1")!, GetScreenCenter("1")));
        _host.PressKeys(Key.Enter);
        Assert.Equal(["1"], _events);
    }

    [Fact]
    public void EnterPressesAnItemThatIsLargerThanItsList()
    {
        Ui.Scroll("list").Size(300, 300).Column().Children(CreateButton("card").Size(100, 800)).AddToScene(_canvas);
        ExpectFocus("card", Key.Tab);
        _host.Run(1);
        _host.PressKeys(Key.Enter);
        Assert.Equal(["card"], _events);
    }

    [Fact]
    public void TheFocusedItemStaysInViewWhenTheWindowIsResized()
    {
        AddListOfNineButtons();
        ExpectFocus("9", new KeyPress(Key.Tab, WithShift: true));
        _host.Run(1);
        Rendering.SetWindow(1280, 800);
        SceneObject.Find("list")!.Get<UiTransform>()!.Size = new Vector2(300, 200);
        _host.Run(1);
        Assert.True(EventSystem.IsTopmost(SceneObject.Find("9")!, GetScreenCenter("9")));
    }

    [Fact]
    public void PageDownScrollsToTheNextItemsOfAList()
    {
        AddListOfNineButtons();
        ExpectFocus("1", Key.Tab);
        _host.PressKeys(Key.PageDown);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("4")!);
        Assert.Equal(["4"], _events);
    }

    [Fact]
    public void TheKeyboardScrollsALongTextAndOpensItsLinks()
    {
        var numberLines = string.Join("<br>", Enumerable.Range(0, 30));
        var text = numberLines + "<br>the <link=\"terms\">terms</link> and <link=\"policy\">policy</link>";
        Ui.Column().Children(
            Ui.Scroll("text").Size(600, 400).Column().StoreIn(out ScrollView scrollView).Children(
                Ui.Text(text, TextStyle.Plain).StoreIn(out Label label)),
            CreateButton("agree")).AddToScene(_canvas);
        label.LinkClicked += _events.Add;
        ExpectFocus("text", Key.Tab);
        _host.PressKeys(Key.Down);
        _host.Run(0.5);
        Assert.InRange(scrollView.Content!.AnchoredPosition.Y, 100, 200);

        // The second link.
        _host.PressKeys(Key.Tab, Key.Tab, Key.Enter);
        _host.Run(0.5);
        Assert.Equal(["policy"], _events);

        // The arrow key moves the focus from the link back to the whole text, so Tab passes both links again.
        _host.PressKeys(Key.Up);
        ExpectFocus("agree", Key.Tab, Key.Tab, Key.Tab);
    }

    [Fact]
    public void AModalWindowReceivesAllTouchesAndKeys()
    {
        var outsideTheButtons = new Vector2(540, 300);
        Touch.FingerDown += finger => _events.Add($"finger {finger.Id} down");
        Touch.FingerUp += finger => _events.Add($"finger {finger.Id} up");
        Touch.WheelTurned += _ => _events.Add("wheel");
        CreateButton("farm").Top().AddToScene(_canvas);
        _host.Press(outsideTheButtons, pointer: 1);
        _host.RunFrames();
        Assert.Equal(["finger 1 down"], _events);

        // A touch that began before the window opened still ends normally. Of all later input, only the developer key reaches the game.
        _events.Clear();
        var window = Ui.Canvas("window").With<Modal>().Children(CreateButton("yes")).AddToScene();
        _host.Release(outsideTheButtons, pointer: 1);
        _host.Tap(SceneObject.Find("farm")!);
        _host.Tap(outsideTheButtons);
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: outsideTheButtons, Wheel: Vector2.One));
        _host.PressKeys(Key.Escape, Key.DeveloperConsole, Key.Enter);
        ExpectFocus("yes", Key.Tab, Key.Tab);
        Assert.Equal(["finger 1 up", "game DeveloperConsole"], _events);

        _events.Clear();
        window.Destroy();
        _host.PressKeys(Key.Escape);
        _host.Run(0.5);
        _host.Tap(outsideTheButtons);
        Assert.Equal(["game Escape", "finger 0 down", "finger 0 up"], _events);
    }

    [Fact]
    public void ARepeatedKeyPressDoesNotConfirmANewDialog()
    {
        Ui.Column().Children(CreateButton("open"), CreateButton("next")).AddToScene(_canvas);
        SceneObject.Find("open")!.Get<Button>()!.Clicked += () =>
        {
            var dialog = Ui.Box("dialog", PlainStyle).Fill().Children(CreateButton("accept")).AddToScene(_canvas);
            dialog.GetInChildren<Button>()!.Clicked += dialog.Destroy;
            Focus.MoveTo(dialog.GetInChildren<Button>()!);
        };

        // The second press follows so quickly that it was meant for the button that opened the dialog.
        _host.PressKeys(Key.Tab, Key.Enter, Key.Enter, new KeyPress(Key.Enter, IsRepeated: true));
        Assert.Equal(["open"], _events);

        // A repeated press is ignored. The next one closes the dialog, and the last one must not open the dialog again.
        _host.Run(0.5);
        _host.PressKeys(new KeyPress(Key.Enter, IsRepeated: true), Key.Enter, Key.Enter);
        Assert.Equal(["open", "accept"], _events);
        Assert.Equal("open", FocusedName);
    }

    [Fact]
    public void AKeyPressIgnoresAButtonThatWasNotVisibleYet()
    {
        _host.RunFrames();
        var frameWithoutDialog = Rendering.FrameNumber;
        var dialog = Ui.Canvas("dialog").With<Modal>().Children(CreateButton("accept")).AddToScene();
        Focus.MoveTo(dialog.GetInChildren<Button>()!);
        PressEnterWhileSeeing(frameWithoutDialog);
        Assert.Empty(_events);

        PressEnterWhileSeeing(Rendering.FrameNumber);
        Assert.Equal(["accept"], _events);

        void PressEnterWhileSeeing(int frameNumber)
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter, VisibleFrame: frameNumber));
            _host.RunFrames();
        }
    }

    /// <summary>
    /// A worn key reports each press twice. If the first report opens a menu or starts a request, the second one must not press the same
    /// button again.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ABouncingKeyOpensOneMenuAndLosesNoKeyPress(int framesBetweenPresses)
    {
        Ui.Column().Children(CreateButton("seed"), CreateButton("send"), CreateButton("shop")).AddToScene(_canvas);
        SceneObject.Find("send")!.Get<Button>()!.Clicked += () => Coroutines.Start(WaitForServer());
        SceneObject.Find("shop")!.Get<Button>()!.Clicked += () => Coroutines.Start(OpenMenu());
        PressNextButtonTwice();
        PressNextButtonTwice();
        PressNextButtonTwice();

        // Nothing covers the first button, so both of its presses count.
        Assert.Equal(["seed", "seed", "send", "shop"], _events);

        void PressNextButtonTwice()
        {
            _host.PressKeys(Key.Tab);
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
            _host.RunFrames(framesBetweenPresses);
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
            _host.RunFrames(4);
        }

        IEnumerator WaitForServer()
        {
            var waiting = Ui.Box("waiting", PlainStyle).Fill().AddToScene(_canvas);
            yield return null;
            waiting.Destroy();
        }

        IEnumerator OpenMenu()
        {
            yield return null;
            Ui.Box("menu", PlainStyle).Fill().AddToScene(_canvas);
        }
    }

    [Fact]
    public void TheSecondKeyPressAfterClosingAnOverlayDoesNotReachTheGame()
    {
        CreateButton("buy").AddToScene(_canvas).Get<Button>()!.Clicked +=
            () => Overlay.Show(overlay => CreateButton("cancel").OnClick(() => overlay.Close()));
        _host.PressKeys(Key.Tab, Key.Enter);
        _host.Run(0.5);

        // The first press closes the overlay. The second one would buy again.
        _host.PressKeys(Key.Tab, Key.Enter, Key.Enter);
        Assert.Equal(["buy", "cancel"], _events);
    }

    /// <summary>Adds a list with the buttons "1" to "9", three of which are visible at a time.</summary>
    private void AddListOfNineButtons()
    {
        var buttons = Enumerable.Range(1, 9).Select(number => (SceneObject?)CreateButton($"{number}"));
        Ui.Scroll("list").Size(300, 300).Column().Children([.. buttons]).AddToScene(_canvas);
    }

    private static Vector2 GetScreenCenter(string name)
    {
        var transform = SceneObject.Find(name)!.Get<UiTransform>()!;
        return transform.ToScreen(transform.Area).Center;
    }

    private UiBuilder CreateButton(string name) => Ui.Box(name, PlainStyle).Size(100, 100).OnClick(() => _events.Add(name));

    /// <summary>Presses the keys and checks that the expected object has the focus afterwards.</summary>
    private void ExpectFocus(string focused, params KeyPress[] keys)
    {
        _host.PressKeys(keys);
        Assert.Equal(focused, FocusedName);
    }
}
