/*
 * Drives a scroll view with simulated fingers, wheel turns and focus changes, and checks where its
 * content comes to rest. xUnit creates the class anew for each test, so the constructor always
 * supplies a fresh view of 400 x 400 units with content that is 2000 units high. Tests queue input
 * through the host, run frames or seconds so that it takes effect, and then read ContentY or the
 * velocity. A test that needs another movement, direction or content size changes the view before
 * it sends input.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class ScrollViewTests : IDisposable
{
    private const float ViewHeight = 400;
    private const float ContentHeight = 2000;
    /// <summary>
    /// The content can move 2000 - 400 = 1600 units before its lower edge meets that of the view.
    /// </summary>
    private const float MaxScroll = ContentHeight - ViewHeight;

    private static readonly Vector2 Middle = new(540, 960);
    private readonly HeadlessHost _host = new();
    private readonly RecordingScrollView _scroll;

    /// <summary>
    /// The host is created by its field initializer, before this body adds objects to the scene.
    /// The view keeps its default place in the canvas, where Middle touches it.
    /// </summary>
    public ScrollViewTests()
    {
        var canvas = SceneObject.Create("canvas").Add<Canvas>();
        _scroll = SceneObject.Create("scroll", canvas.Object).Add<RecordingScrollView>();
        _scroll.Object.Get<UiTransform>()!.SizeDelta = new Vector2(ViewHeight);
        _scroll.Content = SceneObject.Create("content", _scroll.Object).Add<UiTransform>();
        // With anchors and pivot at the top, the position is 0 at the start of the list and rises
        // to MaxScroll at its end.
        _scroll.Content.AnchorMin = _scroll.Content.AnchorMax = _scroll.Content.Pivot = Anchor.Top;
        _scroll.Content.SizeDelta = new Vector2(400, ContentHeight);
    }

    private float ContentY => _scroll.Content!.AnchoredPosition.Y;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AFlungListSlowsDownAndStops()
    {
        // A quick drag leaves the list with speed when the finger lifts. It must coast at least 50
        // units further without passing its end.
        _host.Drag(Middle, Middle + new Vector2(0, 150), seconds: 0.1);
        var releasedY = ContentY;
        _host.Run(3);
        var restingY = ContentY;
        Assert.InRange(restingY, releasedY + 50, MaxScroll);

        _host.Run(1);
        // The comparison is exact, because the velocity must become zero and not just very small.
        Assert.Equal(restingY, ContentY);
        Assert.Equal(Vector2.Zero, _scroll.Velocity);
    }

    [Fact]
    public void AFlungListStopsWhenItIsTouched()
    {
        _host.Drag(Middle, Middle + new Vector2(0, 190), seconds: 0.05);
        // The finger goes down while the list still coasts, and it stays down for the rest of the
        // test, so any further movement would come from the fling.
        _host.Press(Middle);
        _host.RunFrames();
        var touchedY = ContentY;
        _host.Run(1);
        Assert.Equal(touchedY, ContentY);
    }

    [Theory]
    [InlineData(ScrollMovement.Elastic, 0)]
    [InlineData(ScrollMovement.Unrestricted, -170)]
    public void OnlyAnElasticListReturnsWhenPulledBeyondItsStart(ScrollMovement movement, float expectedY)
    {
        // The list does not move until the finger has moved far enough for a drag.
        var dragStart = Middle - new Vector2(0, EventSystem.DragThreshold + 1);
        // Only the way from dragStart counts, so a list without limits moves by exactly 170 units,
        // to -170. An elastic list ends at 0 again.
        var dragEnd = dragStart - new Vector2(0, 170);
        _scroll.Movement = movement;
        _host.Press(Middle);
        _host.RunFrames();
        // This move gets a frame of its own, so that the drag has begun before the finger travels
        // the measured 170 units.
        _host.Move(dragStart);
        _host.RunFrames();
        _host.Move(dragEnd);
        _host.Run(1);

        // An elastic list follows the finger only part of the way.
        Assert.InRange(ContentY, -170.1f, -60);

        // While the finger is down, even the elastic list stays displaced. Only the release lets
        // it spring back.
        _host.Release(dragEnd);
        _host.Run(2);
        Assert.Equal(expectedY, ContentY, 2);
    }

    [Fact]
    public void AWheelMovesTheListSmoothlyAndStopsAtItsEnds()
    {
        // TurnWheel runs a single frame, so this reads a position on the way. The next frame must
        // move the list further, which a jump to the target would not do.
        TurnWheel(-1);
        var yAfterOneFrame = ContentY;
        Assert.True(yAfterOneFrame > 0);
        _host.RunFrames();
        Assert.True(ContentY > yAfterOneFrame);

        // A turn far longer than the list must end exactly at 1600, and the longer turn back
        // exactly at 0.
        TurnWheel(-100);
        _host.Run(1);
        Assert.Equal(MaxScroll, ContentY, 2);

        TurnWheel(200);
        _host.Run(1);
        Assert.Equal(0, ContentY, 2);
    }

    [Fact]
    public void AVerticalWheelScrollsAHorizontalList()
    {
        _scroll.IsHorizontal = true;
        _scroll.IsVertical = false;
        // Anchored at its left edge, the content starts at 0 and moves to the left, so the end of
        // the list is at -1600 instead of 1600.
        _scroll.Content!.AnchorMin = _scroll.Content.AnchorMax = _scroll.Content.Pivot = Anchor.Left;
        _scroll.Content.SizeDelta = new Vector2(2000, 400);
        TurnWheel(-100);
        _host.Run(1);
        Assert.Equal(-MaxScroll, _scroll.Content.AnchoredPosition.X, 2);
    }

    [Fact]
    public void AListCanBeScrolledAfterAnInterruptedDrag()
    {
        _host.Press(Middle);
        _host.RunFrames();
        _host.Move(Middle + new Vector2(0, -30));
        _host.RunFrames();
        _host.Move(Middle + new Vector2(0, -160));
        _host.RunFrames(2);
        // Makes sure that the drag really displaced the list. Otherwise the return to 0 below
        // would prove nothing.
        Assert.NotEqual(0, ContentY, 2);

        // Without the focus, the drag ends and the list springs back to its start.
        GameLoop.SetFocus(hasFocus: false);
        _host.Run(2);
        Assert.Equal(0, ContentY, 2);

        // Reaching the end shows that the interrupted drag no longer holds the list, although the
        // finger was never released.
        TurnWheel(-100);
        _host.Run(1);
        Assert.Equal(MaxScroll, ContentY, 2);
    }

    [Fact]
    public void ContentThatBecomesShorterScrollsBackIntoView()
    {
        // The list is at its end when the content shrinks to 300 units. That is less than the
        // view's 400, so 0 is the only position left for it.
        _scroll.Content!.AnchoredPosition = new Vector2(0, MaxScroll);
        _scroll.Content.SizeDelta = new Vector2(400, 300);
        _host.Run(2);
        Assert.Equal(0, ContentY, 2);
    }

    [Fact]
    public void AnElementThatIsTooHighStaysWhereItFillsTheView()
    {
        var element = SceneObject.Create("element", _scroll.Content!.Object).Add<UiTransform>();
        // At 600 units, the element cannot fit into the view of 400. It counts as in view once it
        // fills the view, and a second request must then leave the list where it is.
        element.SizeDelta = new Vector2(400, 600);
        _scroll.ScrollIntoView(element, element.Area);
        _host.Run(1);
        var firstY = ContentY;
        Assert.True(_scroll.IsInView(element));

        _scroll.ScrollIntoView(element, element.Area);
        _host.Run(1);
        Assert.Equal(firstY, ContentY, 2);
    }

    [Fact]
    public void AFingerScrollsOnlyInDirectionsWithHiddenContent()
    {
        // The content is wider than the view, but not higher.
        _scroll.IsHorizontal = true;
        _scroll.Content!.SizeDelta = new Vector2(2000, 300);
        _host.Press(Middle);
        _host.RunFrames();
        // The finger first moves up and then down, so a vertical scroll in either direction would
        // show. The second move also adds 50 pixels to the left, which must shift the content by
        // more than 40 units.
        _host.Move(Middle + new Vector2(-100, 100));
        _host.RunFrames();
        _host.Move(Middle + new Vector2(-150, -150));
        _host.RunFrames();

        Assert.True(_scroll.Content.AnchoredPosition.X < -40);
        Assert.Equal(0, ContentY);
    }

    [Fact]
    public void DerivedViewsAreNotifiedOfDrags()
    {
        _host.Drag(Middle, Middle + new Vector2(0, 150), 0.1);
        // The number of drag events depends on the number of frames, so repeated ones are dropped
        // and only the order of the kinds is compared.
        Assert.Equal(["begin", "drag", "end"], _scroll.Events.Distinct());
    }

    /// <summary>
    /// Queues a turn over the middle of the view and runs the one frame that handles it. Negative
    /// amounts scroll towards the end of the list, and callers run longer to let the movement
    /// finish.
    /// </summary>
    private void TurnWheel(float amount)
    {
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: Middle, Wheel: new Vector2(0, amount)));
        _host.RunFrames();
    }

    /// <summary>
    /// Calls the base method first in each override, so that the view scrolls as usual, and then
    /// notes the event.
    /// </summary>
    private sealed class RecordingScrollView : ScrollView
    {
        public List<string> Events { get; } = [];

        public override void OnDragBegin(PointerEvent pointer)
        {
            base.OnDragBegin(pointer);
            Events.Add("begin");
        }

        public override void OnDrag(PointerEvent pointer)
        {
            base.OnDrag(pointer);
            Events.Add("drag");
        }

        public override void OnDragEnd(PointerEvent pointer)
        {
            base.OnDragEnd(pointer);
            Events.Add("end");
        }
    }
}
