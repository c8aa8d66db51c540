using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class EventSystemTests : IDisposable
{
    private static readonly Vector2 Middle = new(540, 960);
    private readonly HeadlessHost _host = new();
    private readonly Canvas _canvas = SceneObject.Create("canvas").Add<Canvas>();
    private readonly List<string> _events = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void RaycastAllFindsTouchableGraphicsTopmostFirst()
    {
        Camera.Main.Object.Position = new Vector3(4, 0, -10);
        var below = CreateImage("below", _canvas.Object, 400);
        var child = CreateImage("child", below.Object, 200);
        CreateImage("above", _canvas.Object, 100).IsTouchable = false;
        var moved = CreateImage("moved", _canvas.Object, 100);
        moved.Rectangle.AnchoredPosition = new Vector2(50, 0);
        var front = SceneObject.Create("front").Add<Canvas>();
        front.SortingOrder = 1;
        CreateImage("front", front.Object, 100);

        Assert.Equal("front moved child below", FindHitNames(Middle));
        Assert.Equal("moved child below", FindHitNames(Middle + new Vector2(99, 0)));
        Assert.Equal("below", FindHitNames(Middle + new Vector2(100, 0)));

        front.Object.SetActive(false);
        child.Object.Add<GraphicGroup>().IsTouchable = false;
        below.Object.Add<Clip>();
        moved.Object.SetParent(below.Object);
        moved.Rectangle.AnchoredPosition = new Vector2(200, 0);
        Assert.Equal("below", FindHitNames(Middle));
        Assert.Equal("moved below", FindHitNames(Middle + new Vector2(199, 0)));
        Assert.Equal("", FindHitNames(Middle + new Vector2(200, 0)));
    }

    [Fact]
    public void TappingAChildOfAButtonClicksTheButton()
    {
        var button = AddButton("button", 0);
        CreateImage("badge", button.Object, 50).Rectangle.AnchoredPosition = new Vector2(60, 0);
        Assert.Equal("button", FindHitNames(Middle + new Vector2(40, 0)));
        _host.Tap(Middle + new Vector2(70, 0));
        ExpectEvents("button");
    }

    [Fact]
    public void AClickNeedsAPressAndAReleaseOnTheSameButton()
    {
        var button = AddButton("button", -100);
        AddButton("other", 100);
        CreateImage("icon", button.Object, 50);

        _host.Tap(Middle - new Vector2(100, 0));
        ExpectEvents("button");

        _host.Drag(Middle - new Vector2(100, 0), Middle + new Vector2(100, 0));
        ExpectEvents();

        _host.Press(Middle - new Vector2(100, 0));
        _host.Release(Middle - new Vector2(100, 0));
        _host.RunFrames(2);
        ExpectEvents("button");

        _host.Press(Middle - new Vector2(100, 0));
        _host.RunFrames();
        GameLoop.Pause();
        GameLoop.Resume();
        _host.Release(Middle - new Vector2(100, 0));
        _host.RunFrames(2);
        ExpectEvents();

        button.IsInteractable = false;
        _host.Tap(Middle - new Vector2(100, 0));
        ExpectEvents();
    }

    [Fact]
    public void ListenersAreCalledInOrderAndCanBeRemoved()
    {
        var button = AddButton("first", 0);
        void Second() => _events.Add("second");
        button.Clicked += Second;
        button.Clicked += () => _events.Add("third");
        _host.Tap(Middle);
        ExpectEvents("first", "second", "third");

        button.Clicked -= Second;
        _host.Tap(Middle);
        ExpectEvents("first", "third");

        button.RemoveListeners();
        _host.Tap(Middle);
        ExpectEvents();
    }

    [Fact]
    public void APressCanBeForwardedToTheButtonBelow()
    {
        AddButton("button", 0);
        var veil = CreateImage("veil", _canvas.Object, 1000);
        veil.Object.Add(new ClickForwarder());
        _host.Press(Middle);
        _host.RunFrames();
        ExpectEvents("button");
    }

    [Fact]
    public void APressThatClosesAPanelStaysOverTheInterface()
    {
        var panel = CreateImage("panel", _canvas.Object, 1000);
        panel.Object.Add(new ClosesWhenPressed());
        Touch.FingerDown += f => _events.Add($"over {f.IsOverInterface}");
        Touch.FingerUp += f => _events.Add($"over {f.IsOverInterface}");
        _host.Tap(Middle);
        ExpectEvents("over True", "over False");
    }

    [Fact]
    public void TheSecondTapOfADoubleTapHitsTheSameButtonOrNothing()
    {
        Touch.FingerDown += _ => _events.Add("finger");
        var below = AddButton("below", 0);
        var closing = AddButton("closing", 0);
        void Close() => closing.Object.SetActive(false);
        _host.Tap(Middle);
        _host.Tap(Middle);
        ExpectEvents("finger", "closing", "finger", "closing");

        // The second tap must hit neither the button that the first tap uncovers nor the one that it shows.
        closing.Clicked += Close;
        _host.Tap(Middle);
        _host.Tap(Middle);
        ExpectEvents("finger", "closing");
        below.Clicked += () => closing.Object.SetActive(true);
        _host.Run(0.4);
        _host.Tap(Middle);
        _host.Tap(Middle);
        ExpectEvents("finger", "below");

        _host.Run(0.4);
        _host.Tap(Middle);
        _host.Tap(Middle + new Vector2(45, 0));
        ExpectEvents("finger", "closing", "finger", "below");
    }

    [Fact]
    public void APressIgnoresAButtonThatWasNotVisibleYet()
    {
        AddButton("farm", 0);
        _host.RunFrames();
        var firstFrame = Drawing.FrameNumber;
        AddButton("accept", 0);
        _host.RunFrames();

        TapWhileSeeing(firstFrame);
        ExpectEvents();
        TapWhileSeeing(Drawing.FrameNumber);
        ExpectEvents("accept");

        void TapWhileSeeing(int frame)
        {
            HostInput.Add(new InputEvent(InputKind.PointerDown, Point: Middle, VisibleFrame: frame));
            _host.RunFrames();
            _host.Release(Middle);
            _host.RunFrames();
        }
    }

    [Fact]
    public void AListCanBeFlungTwiceInARow()
    {
        var scroll = CreateImage("scroll", _canvas.Object, 800).Object.Add<ScrollView>();
        var content = SceneObject.Create("content", scroll.Object).Add<Rectangle>();
        content.SizeDelta = new Vector2(400, 3000);
        scroll.Content = content;
        AddButton("first", 0, content.Object);
        AddButton("second", 0, content.Object).Object.Rectangle!.AnchoredPosition = new Vector2(0, -200);

        _host.Drag(Middle, Middle + new Vector2(0, 200), 0.1);
        scroll.Stop();
        var stoppedY = content.AnchoredPosition.Y;
        _host.Drag(Middle, Middle + new Vector2(0, 200), 0.1);
        Assert.True(content.AnchoredPosition.Y > stoppedY + 100);
    }

    [Fact]
    public void ADragBeyondTheThresholdScrollsTheListInsteadOfClicking()
    {
        var scroll = CreateImage("scroll", _canvas.Object, 400).Object.Add<ScrollView>();
        var content = SceneObject.Create("content", scroll.Object).Add<Rectangle>();
        content.SizeDelta = new Vector2(400, 1200);
        scroll.Content = content;
        var item = AddButton("item", 0, content.Object);
        EventSystem.DragThreshold = 20;

        _host.Drag(Middle, Middle + new Vector2(0, 20));
        ExpectEvents("item");
        Assert.Equal(0, content.AnchoredPosition.Y);

        _host.Drag(Middle, Middle + new Vector2(0, 100), 0.2);
        ExpectEvents();
        Assert.InRange(content.AnchoredPosition.Y, 60, 120);
        Assert.True(scroll.Velocity.Y > 100);
        Assert.Equal(1, item.Object.Get<GraphicGroup>()!.VisualScale.X, 1);
    }

    [Fact]
    public void AButtonIsEnlargedWhileTheMouseCanClickIt()
    {
        var button = AddButton("button", 0);
        var veil = CreateImage("veil", _canvas.Object, 500);
        ExpectLarger(isLarger: false, () => _host.Move(Middle));
        ExpectLarger(isLarger: true, () => veil.Object.SetActive(false));
        ExpectLarger(isLarger: false, () => button.IsInteractable = false);
        ExpectLarger(isLarger: true, () => button.IsInteractable = true);
        ExpectLarger(isLarger: false, () => button.Object.Rectangle!.AnchoredPosition = new Vector2(200, 0));
        ExpectLarger(isLarger: true, () => button.Object.Rectangle!.AnchoredPosition = Vector2.Zero);
        ExpectLarger(isLarger: false, () => _host.Press(Middle, pointer: 1));
        ExpectLarger(isLarger: false, () => _host.Release(Middle, pointer: 1));
        ExpectLarger(isLarger: true, () => _host.Move(Middle));
        ExpectLarger(isLarger: false, () => HostInput.Add(new InputEvent(InputKind.PointerLeft)));

        void ExpectLarger(bool isLarger, Action change)
        {
            change();
            _host.Run(0.5);
            Assert.Equal(isLarger, button.Object.Get<GraphicGroup>()!.VisualScale.Y > 1.01f);
        }
    }

    [Fact]
    public void LinksInATextCanBeClicked()
    {
        Ui.Text("<link=\"terms\">Terms of use</link><br>Thanks!", TextStyle.Plain).StoreIn(out Label label).AddToScene(_canvas.Object);
        label.LinkClicked += _events.Add;
        _host.Tap(Middle + new Vector2(0, 20));
        _host.Tap(Middle - new Vector2(0, 20));
        ExpectEvents("terms");
    }

    private static Image CreateImage(string name, SceneObject parent, float size)
    {
        var area = SceneObject.Create(name, parent).Add<Image>();
        area.IsTouchable = true;
        area.Rectangle.SizeDelta = new Vector2(size);
        return area;
    }

    /// <summary>Returns the names of the objects that a touch at this point would hit, topmost first.</summary>
    private static string FindHitNames(Vector2 point) => string.Join(' ', EventSystem.RaycastAll(point).Select(g => g.Object.Name));

    private Button AddButton(string name, float x, SceneObject? parent = null)
    {
        var area = CreateImage(name, parent ?? _canvas.Object, 100);
        area.Rectangle.AnchoredPosition = new Vector2(x, 0);
        var button = area.Object.Add<Button>();
        button.Clicked += () => _events.Add(name);
        return button;
    }

    private void ExpectEvents(params string[] expected)
    {
        Assert.Equal(expected, _events);
        _events.Clear();
    }

    /// <summary>Clicks the button underneath when this object is pressed.</summary>
    private sealed class ClickForwarder : Component, IPointerDown
    {
        public void OnPointerDown(PointerEvent pointer)
        {
            var next = EventSystem.RaycastAll(pointer.Position).Find(hit => hit.Object != Object);
            next?.Object.Get<Button>()?.OnPointerClick(pointer);
        }
    }

    private sealed class ClosesWhenPressed : Component, IPointerDown
    {
        public void OnPointerDown(PointerEvent pointer) => Object.Destroy();
    }
}
