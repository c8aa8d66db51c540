/*
 * Checks which touch events the engine reports in which frame. The constructor subscribes
 * listeners that turn each event into a line of text, and the tests queue presses, moves and
 * releases before they call RunFrameAndExpect. That method runs one frame, compares all the lines
 * since the last check in order, and clears them, so each call describes exactly one frame.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class TouchTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _events = [];

    public TouchTests()
    {
        Touch.FingerDown += finger => _events.Add($"finger {finger.Id} down at {finger.Position.X}");
        Touch.FingerUpdated += finger => _events.Add($"finger {finger.Id} held at {finger.Position.X}");
        Touch.FingerUp += finger => _events.Add($"finger {finger.Id} up, from {finger.StartPosition.X} to {finger.Position.X}");
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The first frame reports the finger as both down and held, while the last one reports only
    /// that it went up. The start position stays 5 throughout.
    /// </summary>
    [Fact]
    public void AFingerIsReportedDownThenHeldInEachFrameThenUp()
    {
        _host.Press(PointAt(5));
        RunFrameAndExpect("finger 0 down at 5", "finger 0 held at 5");
        _host.Move(PointAt(7));
        RunFrameAndExpect("finger 0 held at 7");
        RunFrameAndExpect("finger 0 held at 7");
        _host.Release(PointAt(8));
        RunFrameAndExpect("finger 0 up, from 5 to 8");
        RunFrameAndExpect();
    }

    /// <summary>
    /// Each press and each release of the same finger takes a frame of its own, so two taps that
    /// arrive together need four frames.
    /// </summary>
    [Fact]
    public void TapsWithinOneFrameAreSpreadOverSeveralFrames()
    {
        _host.Press(PointAt(1));
        _host.Release(PointAt(1));
        _host.Press(PointAt(2));
        _host.Release(PointAt(2));
        RunFrameAndExpect("finger 0 down at 1", "finger 0 held at 1");
        RunFrameAndExpect("finger 0 up, from 1 to 1");
        RunFrameAndExpect("finger 0 down at 2", "finger 0 held at 2");
        RunFrameAndExpect("finger 0 up, from 2 to 2");
    }

    [Fact]
    public void ADragWithinOneFrameBeginsWhereTheFingerWentDown()
    {
        _host.Press(PointAt(1));
        // This position is never reported, because the release at 9 arrives before the next frame.
        // The finger goes down at 1 and up at 9.
        _host.Move(PointAt(5));
        _host.Release(PointAt(9));
        RunFrameAndExpect("finger 0 down at 1", "finger 0 held at 1");
        RunFrameAndExpect("finger 0 up, from 1 to 9");
    }

    [Fact]
    public void ASecondFingerIsIgnoredWithoutMultiTouch()
    {
        Touch.IsMultiTouchEnabled = false;
        _host.Press(PointAt(1), pointer: 1);
        _host.Press(PointAt(2), pointer: 2);
        RunFrameAndExpect("finger 1 down at 1", "finger 1 held at 1");
        // The second finger was never reported down, so its release must not be reported either.
        _host.Release(PointAt(2), pointer: 2);
        RunFrameAndExpect("finger 1 held at 1");
        // The first finger lifts and the second one lands in the same frame. Both are reported at
        // once, since they are different fingers.
        _host.Release(PointAt(1), pointer: 1);
        _host.Press(PointAt(3), pointer: 2);
        RunFrameAndExpect("finger 1 up, from 1 to 1", "finger 2 down at 3", "finger 2 held at 3");
    }

    [Fact]
    public void ACancelledTouchLiftsTheFinger()
    {
        _host.Press(PointAt(1));
        RunFrameAndExpect("finger 0 down at 1", "finger 0 held at 1");
        // The event carries no position, so the finger goes up where it was last seen, at 1.
        HostInput.Add(new InputEvent(InputKind.PointerCanceled));
        RunFrameAndExpect("finger 0 up, from 1 to 1");
    }

    [Fact]
    public void LosingTheFocusLiftsTheFingerAndDiscardsNewTouches()
    {
        _host.Press(PointAt(2));
        RunFrameAndExpect("finger 0 down at 2", "finger 0 held at 2");

        _host.Press(PointAt(9), pointer: 1);
        // The loss of focus lifts the finger at once, before another frame runs. The press of
        // pointer 1 is still queued here and must never be reported.
        GameLoop.SetFocus(hasFocus: false);
        Assert.Equal(["finger 0 up, from 2 to 2"], _events);

        _events.Clear();
        RunFrameAndExpect();
    }

    [Fact]
    public void TheWheelIsNotReportedOverAMenu()
    {
        var wheelTurn = new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: Vector2.One);
        Touch.WheelTurned += _ => _events.Add("wheel");
        HostInput.Add(wheelTurn);
        RunFrameAndExpect("wheel");

        Ui.Canvas("menu").Children(Ui.Box("sheet", new BoxStyle("")).Fill()).AddToScene();
        // This frame lets the new menu take its place on the screen before the wheel turns over it
        // again.
        RunFrameAndExpect();
        HostInput.Add(wheelTurn);
        RunFrameAndExpect();
    }

    [Fact]
    public void AFailingListenerDoesNotAffectTheOthers()
    {
        // The failing listener sits between the one from the constructor and the one that adds
        // "last", so both neighbours and the held event must still come through.
        Touch.FingerDown += _ => throw new InvalidOperationException("broken");
        Touch.FingerDown += _ => _events.Add("last");
        _host.Press(PointAt(1));
        RunFrameAndExpect("finger 0 down at 1", "last", "finger 0 held at 1");
    }

    /// <summary>
    /// The listeners note only X, so Y can stay 0.
    /// </summary>
    private static Vector2 PointAt(float x) => new(x, 0);

    /// <summary>
    /// Without arguments, it expects that the frame reports nothing.
    /// </summary>
    private void RunFrameAndExpect(params string[] expected)
    {
        _host.RunFrames();
        Assert.Equal(expected, _events);
        _events.Clear();
    }
}
