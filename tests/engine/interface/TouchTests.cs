using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class TouchTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _seen = [];

    public TouchTests()
    {
        Touch.FingerDown += f => _seen.Add($"down{f.Id} {f.Position.X}");
        Touch.FingerHeld += f => _seen.Add($"held{f.Id} {f.Position.X}");
        Touch.FingerUp += f => _seen.Add($"up{f.Id} {f.StartPosition.X}-{f.Position.X}");
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AFingerIsDownThenHeldInEachFrameThenUp()
    {
        _host.Press(At(5));
        Frame("down0 5", "held0 5");
        _host.Move(At(7));
        Frame("held0 7");
        Frame("held0 7");
        _host.Release(At(8));
        Frame("up0 5-8");
        Frame();
    }

    [Fact]
    public void TapsFasterThanAFrameAreSpreadOverSeveral()
    {
        _host.Press(At(1));
        _host.Release(At(1));
        _host.Press(At(2));
        _host.Release(At(2));
        Frame("down0 1", "held0 1");
        Frame("up0 1-1");
        Frame("down0 2", "held0 2");
        Frame("up0 2-2");
    }

    [Fact]
    public void ADragFasterThanAFrameBeginsWhereTheFingerWentDown()
    {
        _host.Press(At(1));
        _host.Move(At(5));
        _host.Release(At(9));
        Frame("down0 1", "held0 1");
        Frame("up0 1-9");
    }

    [Fact]
    public void ASecondFingerStaysOutWhenOnlyOneIsAllowed()
    {
        Touch.IsMultiTouchEnabled = false;
        _host.Press(At(1), 1);
        _host.Press(At(2), 2);
        Frame("down1 1", "held1 1");
        _host.Release(At(2), 2);
        Frame("held1 1");
        _host.Release(At(1), 1);
        _host.Press(At(3), 2);
        Frame("up1 1-1", "down2 3", "held2 3");
    }

    [Fact]
    public void LostCaptureLostFocusAndPauseLiftTheFinger()
    {
        _host.Press(At(1));
        Frame("down0 1", "held0 1");
        HostInput.Add(new InputEvent(InputKind.PointerCanceled));
        Frame("up0 1-1");

        _host.Press(At(2));
        Frame("down0 2", "held0 2");
        _host.Press(At(9), 1);
        GameLoop.SetFocus(false);
        Assert.Equal(["up0 2-2"], _seen);
        _seen.Clear();
        Frame();
    }

    [Fact]
    public void AWheelOverAMenuDoesNotMoveTheFarm()
    {
        Touch.WheelTurned += _ => _seen.Add("wheel");
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: Vector2.One));
        Frame("wheel");

        Ui.Canvas("menu").Children(Ui.Box("sheet", new BoxStyle("")).Fill()).AddToScene();
        Frame();
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new(540, 960), Wheel: Vector2.One));
        Frame();
    }

    [Fact]
    public void AFailingListenerLeavesTheOthersAlone()
    {
        _seen.Clear();
        Touch.FingerDown += _ => throw new InvalidOperationException("broken");
        Touch.FingerDown += _ => _seen.Add("last");
        _host.Press(At(1));
        Frame("down0 1", "last", "held0 1");
    }

    private static Vector2 At(float x) => new(x, 0);

    private void Frame(params string[] expected)
    {
        _host.RunFrames();
        Assert.Equal(expected, _seen);
        _seen.Clear();
    }
}
