/*
 * Checks the timing, easing and completion rules of tweens by stepping a headless host frame by
 * frame. Each test starts tweens or delayed calls, runs some frames, and then reads the position
 * of the scene object or the counters and lists that the callbacks have filled. Time passes only
 * while the host runs, so a test can still change the object between the start of a tween and its
 * first frame. xUnit creates a new instance of the class for each test case, so each one has its
 * own host and object.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class TweenTests : IDisposable
{
    /// <summary>
    /// Binary floating point stores 0.125 exactly, so frame times add up without rounding: two
    /// frames are 0.25 seconds and eight are one second.
    /// </summary>
    private readonly HeadlessHost _host = new() { FrameDuration = 0.125 };
    private readonly SceneObject _object = SceneObject.Create("thing");

    public void Dispose() => _host.Dispose();

    public static TheoryData<Ease, float, float> EasedPositions => new()
    {
        { Ease.Linear, 2.5f, 7.5f },
        { Ease.InOutSine, 1.464f, 8.536f },
        { Ease.InQuad, 0.625f, 5.625f },
        { Ease.OutQuad, 4.375f, 9.375f },
        { Ease.InOutQuad, 1.25f, 8.75f },
        { Ease.OutCubic, 5.781f, 9.844f },
        { Ease.OutBack, 8.174f, 10.641f },
    };

    [Theory]
    [MemberData(nameof(EasedPositions))]
    public void ATweenFollowsItsEasingAndEndsExactlyAtItsTarget(Ease ease, float positionAtQuarter, float positionAtThreeQuarters)
    {
        var completedCount = 0;
        var number = 0f;
        Tweens.MoveX(_object, x: 10, seconds: 1).WithEase(ease).OnComplete(() => completedCount++);
        Tweens.Value(0, 10, seconds: 1, value => number = value).WithEase(ease);
        _host.Run(0.25);
        // The object starts at 0, so the position is ten times the eased progress. InQuad, for
        // example, gives 0.25² × 10 = 0.625.
        Assert.Equal(positionAtQuarter, _object.Position.X, 3);

        _host.Run(0.5);
        // Three quarters of the duration are over. OutBack is already at 10.641 here, because this
        // easing passes its target before it returns.
        Assert.Equal(positionAtThreeQuarters, _object.Position.X, 3);
        Assert.Equal(positionAtThreeQuarters, number, 3);

        // Only 0.25 seconds are left, so the rest of this second shows that the callback is not
        // repeated. The end value is compared without a tolerance.
        _host.Run(1);
        Assert.Equal(10, _object.Position.X);
        Assert.Equal(10, number);
        Assert.Equal(1, completedCount);
    }

    [Fact]
    public void ATweenReadsItsStartValueAfterTheDelay()
    {
        Tweens.MoveX(_object, x: 10, seconds: 1).WithDelay(0.5f);
        _object.Position = new Vector3(8, 0, 0);
        // Eight frames are one second: 0.5 seconds of delay and 0.5 of movement. From 8 to 10,
        // half the way is 9; a start value read before the delay would give 5.
        _host.RunFrames(8);

        // After its delay, the tween has run for half of its duration.
        Assert.Equal(9, _object.Position.X, 4);
    }

    [Fact]
    public void TheLaterOfTwoTweensWins()
    {
        Tweens.MoveX(_object, x: 10, seconds: 1);
        Tweens.MoveX(_object, x: -10, seconds: 1);
        _host.Run(1);
        Assert.Equal(-10, _object.Position.X);
    }

    [Fact]
    public void ATweenEndsEvenIfItsUpdateFails()
    {
        var errorCount = 0;
        var completedCount = 0;
        EngineConsole.MessageLogged += (_, _, kind) => errorCount += kind == MessageKind.Exception ? 1 : 0;
        Tweens.Value(0, 1, 0.25f, static _ => throw new InvalidOperationException("gone")).OnComplete(() => completedCount++);
        // Sixteen frames pass, so a tween that failed to end would log more than two exceptions.
        _host.Run(2);

        // The tween lasts for two frames.
        Assert.Equal(2, errorCount);
        Assert.Equal(1, completedCount);
    }

    [Fact]
    public void TweensPauseWithTheGame()
    {
        Tweens.MoveX(_object, x: 10, seconds: 1);
        Time.TimeScale = 0;
        _host.Run(5);
        Assert.Equal(0, _object.Position.X);
    }

    [Fact]
    public void DestroyedAndCancelledTweensDoNotComplete()
    {
        var completedCount = 0;
        var cancelled = SceneObject.Create("cancelled");
        Tweens.Scale(_object, Vector3.Zero, 0.5f).OnComplete(() => completedCount++);
        Tweens.Scale(cancelled, Vector3.Zero, 0.5f).OnComplete(() => completedCount++);
        Assert.True(Tweens.IsTweening(_object));
        _object.Destroy();
        Tweens.Cancel(cancelled);
        _host.Run(1);
        Assert.Equal(0, completedCount);
        Assert.False(Tweens.IsTweening(cancelled));
    }

    [Fact]
    public void CompleteAllRunsEachCallbackOnceAndDropsNewTweens()
    {
        var events = new List<string>();
        StartEndlessTween();

        // A callback may fail, or complete all tweens itself.
        Tweens.CallAfter(5, () => throw new InvalidOperationException("Other callbacks still run."));
        Tweens.CallAfter(5, Tweens.CompleteAll);
        Tweens.CallAfter(5, () => events.Add("call"));
        Tweens.CallAfter(5, () => events.Add("call of a destroyed object"), target: _object);
        _object.Destroy();
        // The endless tween starts a successor in its own callback, so completing that one too
        // would never finish.
        Tweens.CompleteAll();
        // Longer than the 3 and 5 seconds above, so a leftover tween or call would add another
        // event.
        _host.Run(20);
        Assert.Equal(["endless tween", "call"], events);

        void StartEndlessTween() => Tweens.Value(0, 1, 3, static _ => { }).OnComplete(() =>
        {
            events.Add("endless tween");
            StartEndlessTween();
        });
    }

    [Fact]
    public void ATweenStartedByACallbackMovesInTheNextFrame()
    {
        // The call runs in the first frame, but the tween it starts does not move until the
        // second: 8 × 0.125 = 1.
        Tweens.CallAfter(0, () => Tweens.MoveX(_object, x: 8, seconds: 1));
        _host.RunFrames();
        Assert.Equal(0, _object.Position.X);

        // A frame takes 0.125 seconds.
        _host.RunFrames();
        Assert.Equal(1, _object.Position.X, 4);
    }
}
