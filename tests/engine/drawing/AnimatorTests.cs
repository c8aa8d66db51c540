/*
 * Checks how an Animator poses an object over time, using a small hierarchy in which the animated
 * body is a grandchild of the animator's object. The constructor registers a looping state and one
 * that stops at its end; each test then advances the host and reads the local position or angle of
 * the body. Frames last 0.1 seconds.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class AnimatorTests : IDisposable
{
    private readonly HeadlessHost _host = new() { FrameDuration = 0.1 };
    private readonly SceneObject _body;
    private readonly Animator _animator;

    public AnimatorTests()
    {
        var cow = SceneObject.Create("cow");
        _body = SceneObject.Create("body", SceneObject.Create("skeleton", cow));
        // A rest position other than zero shows that movements are added to it: at 0.5 seconds
        // idle yields (5, 0, 0) + (0, 1, 0) = (5, 1, 0).
        _body.LocalPosition = new Vector3(5, 0, 0);

        // Each key frame starts with its time in seconds, followed by the movement (x and y) or the angle in degrees.
        _animator = cow.Add<Animator>()
            .Add("idle", new Animation(1).Move("body", (0, 0, 0), (0.5f, 0, 1), (1, 0, 0)))
            .Add("sleep", new Animation(2, loops: false).Rotate("body", (0, 0), (2, 90)));
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheAnimatorLoopsItsFirstState()
    {
        _host.Run(0.5);
        Assert.Equal(new Vector3(5, 1, 0), _body.LocalPosition);

        // The total is now 1.5 seconds, which wraps around to 0.5 in the animation of one second.
        _host.Run(1);
        Assert.Equal(1, _body.LocalPosition.Y, 3);
    }

    [Fact]
    public void ChangingTheStateResetsThePoseAndANonLoopingStateStopsAtItsEnd()
    {
        _host.Run(0.5);
        _animator.Play("sleep");
        // No frame has run since Play, so the call itself must undo the movement of idle.
        Assert.Equal(new Vector3(5, 0, 0), _body.LocalPosition);

        _host.Run(3);
        Assert.Equal(90, _body.LocalAngles.Z);
    }

    [Fact]
    public void TheAnimatorHoldsAPoseAtSpeedZero()
    {
        // Half of the two seconds is one second, where the angle is halfway between 0 and 90.
        // Speed 0 must keep it there.
        _animator.Play("sleep", layer: 0, normalizedTime: 0.5f);
        _animator.Speed = 0;
        _host.Run(1);

        Assert.Equal(45, _body.LocalAngles.Z, 3);
    }

    [Fact]
    public void ATriggerStartsItsStateButDoesNotRestartIt()
    {
        // A trigger that is reset at once has no effect.
        _animator.SetTrigger("idle");
        _animator.ResetTrigger("idle");
        _animator.SetTrigger("sleep");
        _host.Run(1.1);
        var angleBefore = _body.LocalAngles.Z;
        Assert.Equal("sleep", _animator.State);

        _animator.SetTrigger("sleep");
        // A restart would drop the angle back towards 0, so a larger angle proves that the state
        // went on.
        _host.RunFrames();
        Assert.True(_body.LocalAngles.Z > angleBefore);
    }

    [Fact]
    public void AStoppedAnimatorResetsThePoseAndMovesNothing()
    {
        _host.Run(0.5);
        _animator.Stop();
        Assert.Equal(new Vector3(5, 0, 0), _body.LocalPosition);

        // Moving the body away from its rest position reveals any later write by the stopped
        // animator.
        _body.LocalPosition = Vector3.Zero;
        _host.Run(0.5);
        Assert.Equal(Vector3.Zero, _body.LocalPosition);
    }
}
