using System.Collections;
using Nexo;
using Quenza.Core.Tasks;
using Xunit;

namespace Publisher.Tests.Kernel;

public class EngineCoroutineTests : PublisherTestBase
{
    private int _stepCount;

    [Fact]
    public void ATaskEndsWithItsCoroutine()
    {
        var task = NexoTaskUtil.RunNexoCoroutine(RunSteps(3));
        Host.RunFrames(2);
        Assert.False(task.IsCompleted);

        Host.RunFrames();
        Assert.True(task.IsCompletedSuccessfully);
    }

    [Fact]
    public void AnExceptionInANestedCoroutineFaultsTheTask()
    {
        var task = NexoTaskUtil.RunNexoCoroutine(Outer(Failing()));
        var invalid = NexoTaskUtil.RunNexoCoroutine(Outer("something"));
        Host.RunFrames(3);
        Assert.Equal("boom", task.Exception!.InnerException!.Message);
        Assert.True(invalid.IsFaulted);

        static IEnumerator Outer(object inner)
        {
            yield return null;
            yield return inner;
        }

        static IEnumerator Failing()
        {
            yield return null;
            throw new InvalidOperationException("boom");
        }
    }

    [Fact]
    public void ACancelledCoroutineStops()
    {
        using var cancellation = new CancellationTokenSource();
        var task = NexoTaskUtil.RunNexoCoroutine(RunSteps(9), cancellation.Token);
        Host.RunFrames();
        RunOnWorkerThread(cancellation.Cancel);
        Assert.True(task.IsCanceled);

        Host.RunFrames(5);
        Assert.Equal(2, _stepCount);
        Assert.True(NexoTaskUtil.RunNexoCoroutine(RunSteps(9), cancellation.Token).IsCanceled);
        Assert.Equal(2, _stepCount);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void DestroyingTheRunnerCancelsItsTasks()
    {
        var cleanedUp = NexoTaskUtil.RunNexoCoroutine(RunSteps(9));
        TaskUtil.Cleanup();
        Assert.True(cleanedUp.IsCanceled);

        var destroyed = NexoTaskUtil.RunNexoCoroutine(RunSteps(9));
        NexoTaskUtil.ToNexoCoroutine(destroyed);
        SceneObject.Find("Nexo Task Runner")!.Destroy();
        Assert.True(destroyed.IsCanceled);

        var next = NexoTaskUtil.RunNexoCoroutine(RunSteps(2));
        Host.RunFrames(2);
        Assert.True(next.IsCompletedSuccessfully);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void CoroutinesOverTheLimitAreRejectedUntilOneHasEnded()
    {
        var tasks = Enumerable.Range(1, 256).Select(i => NexoTaskUtil.RunNexoCoroutine(RunSteps(i))).ToArray();
        var refused = NexoTaskUtil.RunNexoCoroutine(RunSteps(1));
        Assert.Equal("Too many Nexo coroutines are created.", refused.Exception!.InnerException!.Message);
        Assert.Equal(["Precondition Failed! Statement is not true. Too many Nexo coroutines are created 256"], LoggedMessages);

        NexoTaskUtil.PumpNexoCoroutines();
        Assert.True(tasks[0].IsCompletedSuccessfully);
        Assert.False(NexoTaskUtil.RunNexoCoroutine(RunSteps(1)).IsCompleted);
    }

    [Fact]
    public void AStoppedWaitDoesNotCountTowardsTheLimit()
    {
        var pending = new TaskCompletionSource().Task;
        for (var i = 0; i < 256; i++)
        {
            NexoTaskUtil.ToNexoCoroutine(pending)!.Stop();
        }

        Assert.False(NexoTaskUtil.RunNexoCoroutine(RunSteps(2)).IsCompleted);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void CoroutinesRejectedOnOtherThreadsDoNotCountTowardsTheLimit()
    {
        NexoTaskUtil.RunNexoCoroutine(RunSteps(9));
        RunOnWorkerThread(() =>
        {
            for (var i = 0; i < 256; i++)
            {
                Assert.Throws<InvalidOperationException>(Run);
                Assert.Throws<InvalidOperationException>(Wait);
            }
        });

        Assert.False(NexoTaskUtil.RunNexoCoroutine(RunSteps(1)).IsCompleted);

        void Run() => NexoTaskUtil.RunNexoCoroutine(RunSteps(1));

        static void Wait() => NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask);
    }

    [Fact]
    public void ACoroutineWaitsForATaskOrItsTimeout()
    {
        var pending = new TaskCompletionSource().Task;
        Assert.True(NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask)!.IsDone);

        var limited = NexoTaskUtil.ToNexoCoroutine(pending, TimeSpan.FromSeconds(2))!;
        var unlimited = NexoTaskUtil.ToNexoCoroutine(pending)!;
        Host.Run(1.9);
        Assert.False(limited.IsDone);

        Host.Run(0.2);
        Assert.True(limited.IsDone);

        limited = NexoTaskUtil.ToNexoCoroutine(pending, TimeSpan.FromSeconds(2))!;
        Host.Now -= TimeSpan.FromDays(1);
        Host.Run(2.1);
        Assert.True(limited.IsDone);
        Assert.False(unlimited.IsDone);
    }

    private IEnumerator RunSteps(int count)
    {
        for (var i = 0; i < count; i++)
        {
            _stepCount++;
            yield return null;
        }
    }
}
