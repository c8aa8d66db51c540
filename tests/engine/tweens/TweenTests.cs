using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class TweenTests : IDisposable
{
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
    public void ATweenFollowsItsEasingAndEndsExactlyAtItsTarget(Ease ease, float atQuarter, float atThreeQuarters)
    {
        var completed = 0;
        Tweens.MoveX(_object, 10, 1).WithEase(ease).OnComplete(() => completed++);
        _host.RunFrames(2);
        Assert.Equal(atQuarter, _object.Position.X, 3);
        _host.RunFrames(4);
        Assert.Equal(atThreeQuarters, _object.Position.X, 3);
        _host.RunFrames(10);
        Assert.Equal(10, _object.Position.X);
        Assert.Equal(1, completed);
    }

    [Fact]
    public void ATweenReadsItsStartValueAfterTheDelay()
    {
        Tweens.MoveX(_object, 10, 1).WithDelay(0.5f);
        _object.Position = new Vector3(8, 0, 0);
        _host.RunFrames(8);
        Assert.Equal(9, _object.Position.X, 4);
    }

    [Fact]
    public void TheLaterOfTwoTweensWins()
    {
        Tweens.MoveX(_object, 10, 1);
        Tweens.MoveX(_object, -10, 1);
        _host.Run(1);
        Assert.Equal(-10, _object.Position.X);
    }

    [Fact]
    public void ATweenEndsEvenIfItsUpdateFails()
    {
        var failures = 0;
        var completed = 0;
        EngineConsole.MessageLogged += (_, _, kind) => failures += kind == MessageKind.Exception ? 1 : 0;
        Tweens.Value(0, 1, 0.25f, static _ => throw new InvalidOperationException("gone")).OnComplete(() => completed++);
        _host.Run(2);
        Assert.Equal(2, failures);
        Assert.Equal(1, completed);
    }

    [Fact]
    public void TweensPauseWithTheGame()
    {
        Tweens.MoveX(_object, 10, 1);
        Time.TimeScale = 0;
        _host.Run(5);
        Assert.Equal(0, _object.Position.X);
    }

    [Fact]
    public void DestroyedAndCancelledTweensDoNotComplete()
    {
        var completed = 0;
        var other = SceneObject.Create("other");
        Tweens.Scale(_object, Vector3.Zero, 0.5f).OnComplete(() => completed++);
        Tweens.Scale(other, Vector3.Zero, 0.5f).OnComplete(() => completed++);
        Assert.True(Tweens.IsTweening(_object));
        _object.Destroy();
        Tweens.Cancel(other);
        _host.Run(1);
        Assert.Equal(0, completed);
        Assert.False(Tweens.IsTweening(other));
    }

    [Fact]
    public void CompleteAllRunsEachCallbackOnceAndDropsNewTweens()
    {
        var completed = 0;
        Loop();
        Tweens.CallAfter(5, () => throw new InvalidOperationException("dead entity"));
        Tweens.CallAfter(5, Tweens.CompleteAll);
        Tweens.CallAfter(5, () => completed++);
        Tweens.CallAfter(5, () => completed++, _object);
        _object.Destroy();
        Tweens.CompleteAll();
        _host.Run(20);
        Assert.Equal(2, completed);

        void Loop() => Tweens.Value(0, 1, 3, _ => { }).OnComplete(() =>
        {
            completed++;
            Loop();
        });
    }

    [Fact]
    public void ATweenStartedByACallbackMovesInTheNextFrame()
    {
        Tweens.CallAfter(0, () => Tweens.MoveX(_object, 8, 1));
        _host.RunFrames();
        Assert.Equal(0, _object.Position.X);
        _host.RunFrames();
        Assert.Equal(1, _object.Position.X, 4);
    }
}
