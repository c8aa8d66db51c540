/*
 * Checks how touches and mouse moves reach interface objects: which graphic is hit, and when a
 * press becomes a click, a scroll, a double tap or nothing. A test builds buttons and images on
 * the canvas, sends input through the headless host and lets it run frames, in which the event
 * system calls the listeners. Listeners write to one shared log, which ExpectEvents compares and
 * then empties, so each check covers only what happened since the last one. Press, Release and
 * HostInput.Add need frames to be run afterwards before their effect is checked.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class EventSystemTests : IDisposable
{
    /// <summary>
    /// The centre of a 1080 x 1920 screen, on which a canvas unit is as large as a pixel. Offsets
    /// from this point can therefore be compared directly with the sizes and positions of the
    /// objects.
    /// </summary>
    private static readonly Vector2 Middle = new(540, 960);
    /// <summary>
    /// Field initializers run from top to bottom, so the host exists before the canvas is created.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly Canvas _canvas = SceneObject.Create("canvas").Add<Canvas>();
    private readonly List<string> _events = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void RaycastAllFindsTouchableGraphicsTopmostFirst()
    {
        // The camera is moved off the origin to show that hits depend on the place on the screen,
        // not in the world.
        Camera.Main.Object.Position = new Vector3(4, 0, -10);
        var below = CreateImage("below", _canvas.Object, size: 400);
        CreateImage("child", below.Object, size: 200);
        CreateImage("untouchable", _canvas.Object, size: 100).IsTouchable = false;
        CreateImage("right", _canvas.Object, size: 100).UiTransform.AnchoredPosition = new Vector2(50, 0);
        var frontCanvas = SceneObject.Create("front").Add<Canvas>();
        // The higher sorting order puts this canvas above everything on the other one. Its image
        // ends 50 units from the middle, so only the first of the three points hits it.
        frontCanvas.SortingOrder = 1;
        CreateImage("front", frontCanvas.Object, size: 100);

        // The objects "right" and "child" end 100 units to the right of the middle.
        Assert.Equal("front right child below", FindHitNames(Middle));
        Assert.Equal("right child below", FindHitNames(Middle + new Vector2(99, 0)));
        // A right edge does not belong to a graphic, but a left edge does: "right" begins exactly
        // at the middle and was hit there.
        Assert.Equal("below", FindHitNames(Middle + new Vector2(100, 0)));
    }

    [Fact]
    public void RaycastAllIgnoresClippedGraphicsAndUntouchableGroups()
    {
        var clip = CreateImage("clip", _canvas.Object, size: 400);
        clip.Object.Add<ClipArea>();
        var group = CreateImage("group", clip.Object, size: 200);
        // The image itself is touchable, but the group on the same object overrides that, so the
        // touch falls through to the clip behind it.
        group.Object.Add<GraphicGroup>().IsTouchable = false;
        // The image spans 150 to 250 units, and the clip cuts it off at 200.
        CreateImage("right", clip.Object, size: 100).UiTransform.AnchoredPosition = new Vector2(200, 0);

        // The visible part of the object "right" ends 200 units to the right of the middle.
        Assert.Equal("clip", FindHitNames(Middle));
        Assert.Equal("right clip", FindHitNames(Middle + new Vector2(199, 0)));
        Assert.Equal("", FindHitNames(Middle + new Vector2(200, 0)));
    }

    [Fact]
    public void TappingAChildOfAButtonClicksTheButton()
    {
        var button = AddButton("button");
        CreateImage("badge", button.Object, size: 50).UiTransform.AnchoredPosition = new Vector2(60, 0);

        // The badge extends beyond the button. A touch on the badge hits the button instead.
        Assert.Equal("button", FindHitNames(Middle + new Vector2(40, 0)));
        // The button ends at 50 and the badge spans 35 to 85, so this point touches only the
        // badge.
        _host.Tap(Middle + new Vector2(70, 0));
        ExpectEvents("button");
    }

    [Fact]
    public void AClickNeedsAPressAndAReleaseOnTheSameButton()
    {
        var leftButton = AddButton("left", x: -100);
        AddButton("right", x: 100);
        // The icon covers the point that is tapped, so the press and the release land on a child
        // of the button.
        CreateImage("icon", leftButton.Object, size: 50);

        _host.Tap(Middle - new Vector2(100, 0));
        ExpectEvents("left");

        // The press lands on the left button and the release on the right one, so neither is
        // clicked.
        _host.Drag(Middle - new Vector2(100, 0), Middle + new Vector2(100, 0));
        ExpectEvents();
    }

    [Fact]
    public void APressAndAReleaseInTheSameFrameAreAClick()
    {
        AddButton("button");
        // No frame runs between the two calls, so both events wait for the same frame.
        _host.Press(Middle);
        _host.Release(Middle);
        _host.RunFrames(2);
        ExpectEvents("button");
    }

    [Fact]
    public void APauseCancelsAPress()
    {
        AddButton("button");
        _host.Press(Middle);
        // The button has to receive the press before the pause, or there would be nothing to
        // cancel.
        _host.RunFrames();
        GameLoop.Pause();
        GameLoop.Resume();
        _host.Release(Middle);
        _host.RunFrames(2);
        ExpectEvents();
    }

    [Fact]
    public void ADisabledButtonIsNotClicked()
    {
        AddButton("button").IsInteractable = false;
        _host.Tap(Middle);
        ExpectEvents();
    }

    [Fact]
    public void ListenersAreCalledInOrderAndCanBeRemoved()
    {
        var button = AddButton("first");
        // A named function is needed here, because removing a listener takes an equal delegate,
        // and a second lambda would not be one.
        void LogSecond() => _events.Add("second");
        button.Clicked += LogSecond;
        button.Clicked += () => _events.Add("third");
        _host.Tap(Middle);
        ExpectEvents("first", "second", "third");

        button.Clicked -= LogSecond;
        _host.Tap(Middle);
        ExpectEvents("first", "third");

        // This also removes the listener that AddButton attached, so even "first" is no longer
        // logged.
        button.RemoveListeners();
        _host.Tap(Middle);
        ExpectEvents();
    }

    [Fact]
    public void APressCanBeForwardedToTheButtonBelow()
    {
        AddButton("button");
        var cover = CreateImage("cover", _canvas.Object, size: 1000);
        cover.Object.Add(new ClickForwarder());
        _host.Press(Middle);
        _host.RunFrames();
        // The finger is still down, so the click can only come from the forwarder and not from a
        // release.
        ExpectEvents("button");
    }

    [Fact]
    public void APressThatClosesAPanelStillCountsAsOverTheInterface()
    {
        var panel = CreateImage("panel", _canvas.Object, size: 1000);
        panel.Object.Add(new ClosesWhenPressed());
        Touch.FingerDown += finger => _events.Add($"down, over interface: {finger.IsOverUi}");
        Touch.FingerUp += finger => _events.Add($"up, over interface: {finger.IsOverUi}");
        _host.Tap(Middle);
        // The panel destroys itself during the press, so whether the finger is over the interface
        // must be decided before that. By the time of the release nothing is left under the
        // finger.
        ExpectEvents("down, over interface: True", "up, over interface: False");
    }

    [Fact]
    public void ADoubleTapClicksAButtonTwice()
    {
        AddButton("button");
        DoubleTap();
        ExpectEvents("button", "button");
    }

    [Fact]
    public void ADoubleTapIgnoresAButtonThatTheFirstTapUncovers()
    {
        AddButton("lower");
        var upperButton = AddButton("upper");
        // This uncovers the lower button between the taps. Without the rule for double taps, the
        // second tap would click it.
        upperButton.Clicked += () => upperButton.Object.SetActive(false);
        DoubleTap();
        ExpectEvents("upper");
    }

    [Fact]
    public void ADoubleTapIgnoresAButtonThatTheFirstTapShows()
    {
        var lowerButton = AddButton("lower");
        var upperButton = AddButton("upper");
        upperButton.Object.SetActive(false);
        lowerButton.Clicked += () => upperButton.Object.SetActive(true);
        DoubleTap();
        // The second tap must click neither the button that has just appeared nor the lower one
        // again.
        ExpectEvents("lower");
    }

    [Fact]
    public void TwoQuickTapsAtDifferentPositionsAreNoDoubleTap()
    {
        AddButton("lower");
        var upperButton = AddButton("upper");
        upperButton.Clicked += () => upperButton.Object.SetActive(false);

        // The taps of a double tap are less than 40 units apart.
        DoubleTap(distance: new Vector2(45, 0));
        // A distance of 45 is too far for a double tap but still within the lower button, which
        // reaches 50 units from the middle.
        ExpectEvents("upper", "lower");
    }

    /// <summary>The player aims at the button that they see, but another button has just appeared above it.</summary>
    [Fact]
    public void APressOnAButtonThatWasNotVisibleYetClicksNothing()
    {
        AddButton("farm");
        _host.RunFrames();
        // This frame shows only the farm button, so a press that refers to it was aimed at that
        // button.
        var frameWithoutAcceptButton = Rendering.FrameNumber;
        AddButton("accept");
        _host.RunFrames();

        TapWhileSeeing(frameWithoutAcceptButton);
        // The press must not be passed on to the farm button either, although the player aimed at
        // it.
        ExpectEvents();

        TapWhileSeeing(Rendering.FrameNumber);
        ExpectEvents("accept");

        void TapWhileSeeing(int frameNumber)
        {
            // The event states which frame the player was looking at, which Press does not let a
            // test choose.
            HostInput.Add(new InputEvent(InputKind.PointerDown, Point: Middle, VisibleFrame: frameNumber));
            _host.RunFrames();
            _host.Release(Middle);
            _host.RunFrames();
        }
    }

    [Fact]
    public void AListCanBeFlungTwiceInARow()
    {
        var scrollView = AddScrollView(viewHeight: 800, contentHeight: 3000);
        var content = scrollView.Content!;
        AddButton("first", parent: content.Object);
        // The first drag moves the content up by about 200 units, which brings this button to the
        // place where the first one was.
        AddButton("second", parent: content.Object).Object.UiTransform!.AnchoredPosition = new Vector2(0, -200);

        _host.Drag(Middle, Middle + new Vector2(0, 200), seconds: 0.1);
        // Without this, the list could keep gliding, and the recorded position would not be where
        // the second drag starts.
        scrollView.Stop();
        var stoppedY = content.AnchoredPosition.Y;

        // The second drag begins on the other button, but must not be mistaken for a double tap.
        _host.Drag(Middle, Middle + new Vector2(0, 200), seconds: 0.1);
        // If the second press were dropped as part of a double tap, the content would stay at its
        // stopped position.
        Assert.True(content.AnchoredPosition.Y > stoppedY + 100);
    }

    [Fact]
    public void ADragBeyondTheThresholdScrollsTheListInsteadOfClicking()
    {
        var scrollView = AddScrollView(viewHeight: 400, contentHeight: 1200);
        var content = scrollView.Content!;
        var item = AddButton("item", parent: content.Object);
        EventSystem.DragThreshold = 20;

        // Moving by exactly the threshold is still a click. Only a longer way starts a scroll.
        _host.Drag(Middle, Middle + new Vector2(0, 20));
        ExpectEvents("item");
        Assert.Equal(0, content.AnchoredPosition.Y);

        _host.Drag(Middle, Middle + new Vector2(0, 100), seconds: 0.2);
        ExpectEvents();
        // The range leaves room for the threshold: the finger moves 100 units, of which 80 remain
        // if the first 20 are not scrolled.
        Assert.InRange(content.AnchoredPosition.Y, 60, 120);
        // The finger moved at 500 units per second, so the list must still have speed after the
        // release.
        Assert.True(scrollView.Velocity.Y > 100);

        // The item no longer looks pressed.
        Assert.Equal(1, item.Object.Get<GraphicGroup>()!.VisualScale.X, 1);
    }

    [Fact]
    public void AButtonIsEnlargedWhileTheMouseCanClickIt()
    {
        // Moves without a finger number stand for the mouse, so the touch needs a number of its
        // own.
        const int Finger = 1;
        var button = AddButton("button");
        var cover = CreateImage("cover", _canvas.Object, size: 500);
        ExpectEnlarged(false, () => _host.Move(Middle));
        // From here on the mouse rests while the interface changes beneath it, so hovering must be
        // checked again without a move event.
        ExpectEnlarged(true, () => cover.Object.SetActive(false));
        ExpectEnlarged(false, () => button.IsInteractable = false);
        ExpectEnlarged(true, () => button.IsInteractable = true);
        ExpectEnlarged(false, () => button.Object.UiTransform!.AnchoredPosition = new Vector2(200, 0));
        ExpectEnlarged(true, () => button.Object.UiTransform!.AnchoredPosition = Vector2.Zero);

        // After a touch, the button stays small until the mouse moves again.
        ExpectEnlarged(false, () => _host.Press(Middle, Finger));
        ExpectEnlarged(false, () => _host.Release(Middle, Finger));
        ExpectEnlarged(true, () => _host.Move(Middle));
        ExpectEnlarged(false, () => HostInput.Add(new InputEvent(InputKind.PointerLeft)));

        void ExpectEnlarged(bool isEnlarged, Action change)
        {
            change();
            // The size changes gradually, so the animation gets half a second to settle before it
            // is compared.
            _host.Run(0.5);
            Assert.Equal(isEnlarged, button.Object.Get<GraphicGroup>()!.VisualScale.Y > 1.01f);
        }
    }

    [Fact]
    public void LinksInATextCanBeClicked()
    {
        Ui.Text("<link=\"terms\">Terms of use</link><br>Thanks!", TextStyle.Plain).StoreIn(out Label label).AddToScene(_canvas.Object);
        // The list's Add method is itself the listener, so the log receives the identifier from
        // the link tag, not the visible text.
        label.LinkClicked += _events.Add;

        // Only the first of the two lines is a link.
        _host.Tap(Middle + new Vector2(0, 20));
        _host.Tap(Middle - new Vector2(0, 20));
        ExpectEvents("terms");
    }

    /// <summary>
    /// Creates a square image in the middle of its parent. Of two siblings, the one created later
    /// lies on top, so the order of calls decides what a touch hits.
    /// </summary>
    private static Image CreateImage(string name, SceneObject parent, float size)
    {
        var image = SceneObject.Create(name, parent).Add<Image>();
        image.IsTouchable = true;
        image.UiTransform.SizeDelta = new Vector2(size);
        return image;
    }

    /// <summary>Returns the names of the objects that a touch at this point would hit, topmost first.</summary>
    private static string FindHitNames(Vector2 point) =>
        string.Join(' ', EventSystem.RaycastAll(point).Select(static graphic => graphic.Object.Name));

    /// <summary>Taps the middle of the screen, and immediately afterwards a point at this distance from it.</summary>
    private void DoubleTap(Vector2 distance = default)
    {
        _host.Tap(Middle);
        _host.Tap(Middle + distance);
    }

    /// <summary>Adds a scrolling list to the middle of the screen.</summary>
    private ScrollView AddScrollView(float viewHeight, float contentHeight)
    {
        var scrollView = CreateImage("scroll view", _canvas.Object, viewHeight).Object.Add<ScrollView>();
        scrollView.Content = SceneObject.Create("content", scrollView.Object).Add<UiTransform>();
        scrollView.Content.SizeDelta = new Vector2(400, contentHeight);
        return scrollView;
    }

    /// <summary>Adds a button that logs its name when it is clicked.</summary>
    /// <param name="x">The position relative to the middle of the parent.</param>
    private Button AddButton(string name, float x = 0, SceneObject? parent = null)
    {
        var image = CreateImage(name, parent ?? _canvas.Object, size: 100);
        image.UiTransform.AnchoredPosition = new Vector2(x, 0);
        var button = image.Object.Add<Button>();
        // This listener is attached before any that a test adds, so the name is logged first.
        button.Clicked += () => _events.Add(name);
        return button;
    }

    /// <summary>
    /// Compares the whole log, including its order, and empties it. Without arguments, it checks
    /// that nothing was logged.
    /// </summary>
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
            // Hits are sorted topmost first, so the first one on another object is the next one
            // below. Find returns null if there is none, and then nothing is clicked.
            var next = EventSystem.RaycastAll(pointer.Position).Find(hit => hit.Object != Object);
            next?.Object.Get<Button>()?.OnPointerClick(pointer);
        }
    }

    private sealed class ClosesWhenPressed : Component, IPointerDown
    {
        public void OnPointerDown(PointerEvent pointer) => Object.Destroy();
    }
}
