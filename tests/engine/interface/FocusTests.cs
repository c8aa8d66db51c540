using System.Collections;
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

/// <summary>Tests keyboard navigation in an interface without any code for the keyboard.</summary>
public sealed class FocusTests : IDisposable
{
    private static readonly BoxStyle Plain = new("");
    private readonly HeadlessHost _host = new();
    private readonly SceneObject _canvas = Ui.Canvas("canvas").AddToScene();
    private readonly List<string> _seen = [];

    public FocusTests() => HostInput.KeyPressed += key => _seen.Add($"game {key}");

    public void Dispose() => _host.Dispose();

    private static string Focused => Focus.Owner is Component owner ? owner.Object.Name : "nothing";

    [Fact]
    public void TabGoesRoundAllThatCanBeUsed()
    {
        Ui.Column().Children(
            Button("one"),
            Button("off").With<Button>(button => button.IsInteractable = false),
            Ui.Box("two", Plain).Size(100, 100).With<Toggle>(),
            Button("three")).AddToScene(_canvas);
        Expect("one", Key.Tab);
        Expect("two", Key.Tab);
        _host.PressKeys(Key.Space);
        Assert.True(SceneObject.Find("two")!.Get<Toggle>()!.IsOn);
        Expect("one", Key.Tab, Key.Tab);
        Expect("three", new KeyPress(Key.Tab, WithShift: true));
        _host.PressKeys(Key.Enter);
        Assert.Equal(["three"], _seen);
    }

    [Fact]
    public void ArrowsGoToWhatLiesThere()
    {
        Ui.Column(gap: 20).Children(
            Ui.Row(gap: 20).Children(Button("1"), Button("2"), Button("3")),
            Ui.Row(gap: 20).Children(Button("4"), Button("5")),
            Ui.Row(gap: 20).Children(Button("6"), Button("7"), Button("8"))).AddToScene(_canvas);
        Expect("1", Key.Right);
        Expect("3", Key.Right, Key.Right, Key.Right);
        Expect("5", Key.Down);
        Expect("4", Key.Left);
        Expect("6", Key.Down, Key.Left);
        Expect("1", Key.Up, Key.Up, Key.Up, Key.Left);
    }

    [Fact]
    public void TheKeyboardReachesWhatAFingerReaches()
    {
        Ui.Row(gap: 20).Children(Button("farm"), Button("shop")).AddToScene(_canvas);
        Expect("shop", Key.Tab, Key.Tab);
        var menu = Ui.Box("menu", Plain).Fill().Column().Children(Button("buy")).AddToScene(_canvas);
        _host.RunFrames();
        Assert.Equal("nothing", Focused);
        Expect("buy", Key.Tab, Key.Tab);

        menu.Destroy();
        _host.RunFrames();
        Assert.Equal("shop", Focused);
        _host.Tap(new Vector2(540, 1800));
        Assert.Equal("nothing", Focused);
    }

    [Fact]
    public void AListFollowsTheFocus()
    {
        var items = Enumerable.Range(1, 9).Select(number => (SceneObject?)Button($"{number}"));
        Ui.Scroll("list").Size(300, 300).Column().Children([.. items]).AddToScene(_canvas);
        Expect("9", new KeyPress(Key.Tab, WithShift: true));
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("9")!);
        Assert.Equal(["9"], _seen);
        Expect("1", Key.Tab);
        _host.PressKeys(Key.PageDown);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("4")!);
        Assert.Equal(["9", "4"], _seen);
    }

    [Fact]
    public void ALongTextIsReadAndItsLinksAreFollowed()
    {
        var text = string.Join("<br>", Enumerable.Range(0, 30)) + "<br>the <link=\"terms\">terms</link> and <link=\"policy\">policy</link>";
        Ui.Column().Children(
            Ui.Scroll("text").Size(600, 400).Column().StoreIn(out ScrollView scroll).Children(
                Ui.Text(text, TextStyle.Plain).StoreIn(out Label label)),
            Button("agree")).AddToScene(_canvas);
        label.LinkClicked += _seen.Add;
        Expect("text", Key.Tab);
        _host.PressKeys(Key.Down);
        _host.Run(0.5);
        Assert.InRange(scroll.Content!.AnchoredPosition.Y, 100, 200);

        _host.PressKeys(Key.Tab, Key.Tab, Key.Enter);
        _host.Run(0.5);
        Assert.Equal(["policy"], _seen);
        _host.PressKeys(Key.Up);
        Expect("agree", Key.Tab, Key.Tab, Key.Tab);
    }

    [Fact]
    public void AWindowOverTheRunningFarmTakesAllTouchesAndKeys()
    {
        Touch.FingerDown += finger => _seen.Add($"finger {finger.Id}");
        Touch.FingerUp += finger => _seen.Add($"lifted {finger.Id}");
        Touch.WheelTurned += _ => _seen.Add("wheel");
        Button("farm").Top().AddToScene(_canvas);
        _host.Press(new Vector2(540, 300), 1);
        _host.RunFrames();

        var window = Ui.Canvas("window").With<Modal>().Children(Button("yes")).AddToScene();
        _host.Release(new Vector2(540, 300), 1);
        _host.Tap(SceneObject.Find("farm")!);
        _host.Tap(new Vector2(540, 300));
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 300), Wheel: Vector2.One));
        _host.PressKeys(Key.Back, Key.Developer, Key.Enter);
        Expect("yes", Key.Tab, Key.Tab);
        Assert.Equal(["finger 1", "lifted 1", "game Developer"], _seen);

        window.Destroy();
        _host.PressKeys(Key.Back);
        _host.Run(0.5);
        _host.Tap(new Vector2(540, 300));
        Assert.Equal(["game Back", "finger 0", "lifted 0"], _seen[3..]);
    }

    [Fact]
    public void AKeyConfirmsOnceAndOnlyWhatWasThere()
    {
        Ui.Column().Children(Button("open"), Button("next")).AddToScene(_canvas);
        SceneObject.Find("open")!.Get<Button>()!.Clicked += () =>
        {
            var dialog = Ui.Box("dialog", Plain).Fill().Children(Button("accept")).AddToScene(_canvas);
            dialog.GetInChildren<Button>()!.Clicked += dialog.Destroy;
            Focus.MoveTo(dialog.GetInChildren<Button>()!);
        };
        _host.PressKeys(Key.Tab, Key.Enter, Key.Enter, new KeyPress(Key.Enter, IsRepeated: true));
        Assert.Equal(["open"], _seen);

        _host.Run(0.5);
        _host.PressKeys(new KeyPress(Key.Enter, IsRepeated: true), Key.Enter, Key.Enter);
        Assert.Equal(["open", "accept"], _seen);
        Assert.Equal("open", Focused);
    }

    [Fact]
    public void AKeyThatCameBeforeSomethingWasSeenIsNotForIt()
    {
        _host.RunFrames();
        var firstFrame = Drawing.FrameNumber;
        var dialog = Ui.Canvas("dialog").With<Modal>().Children(Button("accept")).AddToScene();
        Focus.MoveTo(dialog.GetInChildren<Button>()!);
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter, VisibleFrame: firstFrame));
        _host.RunFrames();
        Assert.Empty(_seen);
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter, VisibleFrame: Drawing.FrameNumber));
        _host.RunFrames();
        Assert.Equal(["accept"], _seen);
    }

    /// <summary>
    /// A menu covers its button only one frame after the key press that opened it, and a fast server may have responded by then.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void AKeyThatBouncesOpensOneMenuAndNoKeyIsLost(int framesBetween)
    {
        Ui.Column().Children(Button("seed"), Button("send"), Button("shop")).AddToScene(_canvas);
        SceneObject.Find("send")!.Get<Button>()!.Clicked += () => Routines.Start(AskServer());
        SceneObject.Find("shop")!.Get<Button>()!.Clicked += () => Routines.Start(OpenMenu());
        PressTwice();
        PressTwice();
        PressTwice();
        Assert.Equal(["seed", "seed", "send", "shop"], _seen);

        void PressTwice()
        {
            _host.PressKeys(Key.Tab);
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
            _host.RunFrames(framesBetween);
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
            _host.RunFrames(4);
        }

        IEnumerator AskServer()
        {
            var waiting = Ui.Box("waiting", Plain).Fill().AddToScene(_canvas);
            yield return null;
            waiting.Destroy();
        }

        IEnumerator OpenMenu()
        {
            yield return null;
            Ui.Box("menu", Plain).Fill().AddToScene(_canvas);
        }
    }

    [Fact]
    public void TheSecondHalfOfADoublePressOnACoverIsNotForTheGame()
    {
        Button("buy").AddToScene(_canvas).Get<Button>()!.Clicked +=
            () => Overlay.Show(overlay => Button("cancel").OnClick(() => overlay.Close()));
        _host.PressKeys(Key.Tab, Key.Enter);
        _host.Run(0.5);
        _host.PressKeys(Key.Tab, Key.Enter, Key.Enter);
        Assert.Equal(["buy", "cancel"], _seen);
    }

    private UiBuilder Button(string name) => Ui.Box(name, Plain).Size(100, 100).OnClick(() => _seen.Add(name));

    /// <summary>Presses the keys and checks which object has the focus then.</summary>
    private void Expect(string focused, params KeyPress[] keys)
    {
        _host.PressKeys(keys);
        Assert.Equal(focused, Focused);
    }
}
