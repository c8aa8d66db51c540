using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class TouchTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _events = [];

    public TouchTests()
    {
        Touch.FingerDown += f => _events.Add($"down{f.Id} {f.Position.X}");
        Touch.FingerHeld += f => _events.Add($"held{f.Id} {f.Position.X}");
        Touch.FingerUp += f => _events.Add($"up{f.Id} {f.StartPosition.X}-{f.Position.X}");
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AFingerIsReportedDownThenHeldInEachFrameThenUp()
    {
        _host.Press(PointAt(5));
        RunFrameAndExpect("down0 5", "held0 5");
        _host.Move(PointAt(7));
        RunFrameAndExpect("held0 7");
        RunFrameAndExpect("held0 7");
        _host.Release(PointAt(8));
        RunFrameAndExpect("up0 5-8");
        RunFrameAndExpect();
    }

    [Fact]
    public void TapsWithinOneFrameAreSpreadOverSeveralFrames()
    {
        _host.Press(PointAt(1));
        _host.Release(PointAt(1));
        _host.Press(PointAt(2));
        _host.Release(PointAt(2));
        RunFrameAndExpect("down0 1", "held0 1");
        RunFrameAndExpect("up0 1-1");
        RunFrameAndExpect("down0 2", "held0 2");
        RunFrameAndExpect("up0 2-2");
    }

    [Fact]
    public void ADragWithinOneFrameBeginsWhereTheFingerWentDown()
    {
        _host.Press(PointAt(1));
        _host.Move(PointAt(5));
        _host.Release(PointAt(9));
        RunFrameAndExpect("down0 1", "held0 1");
        RunFrameAndExpect("up0 1-9");
    }

    [Fact]
    public void ASecondFingerIsIgnoredWithoutMultiTouch()
    {
        Touch.IsMultiTouchEnabled = false;
        _host.Press(PointAt(1), pointer: 1);
        _host.Press(PointAt(2), pointer: 2);
        RunFrameAndExpect("down1 1", "held1 1");
        _host.Release(PointAt(2), pointer: 2);
        RunFrameAndExpect("held1 1");
        _host.Release(PointAt(1), pointer: 1);
        _host.Press(PointAt(3), pointer: 2);
        RunFrameAndExpect("up1 1-1", "down2 3", "held2 3");
    }

    [Fact]
    public void CancelledPointersAndLostFocusLiftTheFinger()
    {
        _host.Press(PointAt(1));
        RunFrameAndExpect("down0 1", "held0 1");
        HostInput.Add(new InputEvent(InputKind.PointerCanceled));
        RunFrameAndExpect("up0 1-1");

        _host.Press(PointAt(2));
        RunFrameAndExpect("down0 2", "held0 2");
        _host.Press(PointAt(9), pointer: 1);
        GameLoop.SetFocus(hasFocus: false);
        Assert.Equal(["up0 2-2"], _events);
        _events.Clear();
        RunFrameAndExpect();
    }

    [Fact]
    public void TheWheelIsNotReportedOverAMenu()
    {
        Touch.WheelTurned += _ => _events.Add("wheel");
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: Vector2.One));
        RunFrameAndExpect("wheel");

        Ui.Canvas("menu").Children(Ui.Box("sheet", new BoxStyle("")).Fill()).AddToScene();
        RunFrameAndExpect();
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: Vector2.One));
        RunFrameAndExpect();
    }

    [Fact]
    public void AFailingListenerDoesNotAffectTheOthers()
    {
        _events.Clear();
        Touch.FingerDown += _ => throw new InvalidOperationException("broken");
        Touch.FingerDown += _ => _events.Add("last");
        _host.Press(PointAt(1));
        RunFrameAndExpect("down0 1", "last", "held0 1");
    }

    private static Vector2 PointAt(float x) => new(x, 0);

    private void RunFrameAndExpect(params string[] expected)
    {
        _host.RunFrames();
        Assert.Equal(expected, _events);
        _events.Clear();
    }
}
