/*
 * Checks how NexoTaskUtil turns an enumerator into a task with RunNexoCoroutine, and a task into
 * an engine coroutine with ToNexoCoroutine. Tests start coroutines, move the engine with
 * Host.RunFrames, Host.Run or PumpNexoCoroutines where time has to pass, and then look at the
 * state of the task or wait. RunSteps supplies coroutines of a known length and counts their steps
 * in _stepCount, while YieldAfterOneFrame supplies ones that yield a chosen object.
 */
using System.Collections;
using Nexo;
using Quenza.Core.Tasks;
using Xunit;

namespace Publisher.Tests.Kernel;

public class EngineCoroutineTests : PublisherTestBase
{
    /// <summary>The maximum number of coroutines that can run at the same time.</summary>
    private const int MaxCoroutineCount = 256;

    /// <summary>
    /// Shared by all RunSteps coroutines of a test. It starts at zero each time because xUnit
    /// creates a new instance of the class for every test.
    /// </summary>
    private int _stepCount;

    [Fact]
    public void ATaskEndsWithItsCoroutine()
    {
        // Step 1 runs at the start, steps 2 and 3 in frames 1 and 2. Frame 3 finds the loop
        // finished, and only then does the task end.
        var task = NexoTaskUtil.RunNexoCoroutine(RunSteps(3));
        Host.RunFrames(2);
        Assert.False(task.IsCompleted);

        Host.RunFrames();
        Assert.True(task.IsCompletedSuccessfully);
    }

    [Fact]
    public void AnExceptionInANestedCoroutineFaultsTheTask()
    {
        // The exception is thrown one level down and has to pass through the outer coroutine to
        // reach the task. Task.Exception wraps it in an AggregateException, hence the
        // InnerException below.
        var task = NexoTaskUtil.RunNexoCoroutine(YieldAfterOneFrame(ThrowAfterOneFrame()));
        Host.RunFrames(3);
        Assert.Equal("boom", task.Exception!.InnerException!.Message);

        static IEnumerator ThrowAfterOneFrame()
        {
            yield return null;
            throw new InvalidOperationException("boom");
        }
    }

    [Fact]
    public void AnUnsupportedYieldInstructionFaultsTheTask()
    {
        // The string is yielded only after the first frame, so the coroutine starts normally and
        // the task faults later.
        var task = NexoTaskUtil.RunNexoCoroutine(YieldAfterOneFrame("something"));
        Host.RunFrames(3);
        Assert.True(task.IsFaulted);
    }

    [Fact]
    public void ACancelledCoroutineStops()
    {
        using var cancellation = new CancellationTokenSource();
        var task = NexoTaskUtil.RunNexoCoroutine(RunSteps(9), cancellation.Token);
        Host.RunFrames();
        // The task must be cancelled as soon as this returns, since no frame runs before the
        // check.
        RunOnWorkerThread(cancellation.Cancel);
        Assert.True(task.IsCanceled);

        // The first step runs immediately, the second in the first frame.
        Host.RunFrames(5);
        Assert.Equal(2, _stepCount);

        // With a cancelled token, a coroutine does not start.
        Assert.True(NexoTaskUtil.RunNexoCoroutine(RunSteps(9), cancellation.Token).IsCanceled);
        Assert.Equal(2, _stepCount);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void CleaningUpCancelsAllTasks()
    {
        var task = NexoTaskUtil.RunNexoCoroutine(RunSteps(9));
        // No frame follows, so Cleanup itself has to end the task.
        TaskUtil.Cleanup();
        Assert.True(task.IsCanceled);
    }

    [Fact]
    public void DestroyingTheRunnerCancelsItsTasks()
    {
        var cancelledTask = NexoTaskUtil.RunNexoCoroutine(RunSteps(9));

        // Another coroutine waits for the task.
        NexoTaskUtil.ToNexoCoroutine(cancelledTask);

        SceneObject.Find("Nexo Task Runner")!.Destroy();
        Assert.True(cancelledTask.IsCanceled);

        // The next coroutine creates a new runner.
        var nextTask = NexoTaskUtil.RunNexoCoroutine(RunSteps(2));
        Host.RunFrames(2);
        Assert.True(nextTask.IsCompletedSuccessfully);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void CoroutinesOverTheLimitAreRejectedUntilOneHasEnded()
    {
        // The array forces all 256 coroutines to start here. Their lengths run from 1 to 256
        // steps, so one pump ends only the first and frees a single place.
        Task[] tasks =
            [.. Enumerable.Range(1, MaxCoroutineCount).Select(stepCount => NexoTaskUtil.RunNexoCoroutine(RunSteps(stepCount)))];
        // The refusal comes back as a faulted task and is also logged; it is not thrown at the
        // caller.
        var rejectedTask = NexoTaskUtil.RunNexoCoroutine(RunSteps(1));
        Assert.Equal("Too many Nexo coroutines are created.", rejectedTask.Exception!.InnerException!.Message);
        Assert.Equal(["Precondition Failed! Statement is not true. Too many Nexo coroutines are created 256"], LoggedMessages);

        NexoTaskUtil.PumpNexoCoroutines();
        Assert.True(tasks[0].IsCompletedSuccessfully);

        var acceptedTask = NexoTaskUtil.RunNexoCoroutine(RunSteps(1));
        Assert.False(acceptedTask.IsCompleted);
    }

    [Fact]
    public void AStoppedWaitDoesNotCountTowardsTheLimit()
    {
        var pendingTask = new TaskCompletionSource().Task;
        for (var i = 0; i < MaxCoroutineCount; i++)
        {
            // The task never completes, so only Stop can give the place back.
            NexoTaskUtil.ToNexoCoroutine(pendingTask)!.Stop();
        }

        Assert.False(NexoTaskUtil.RunNexoCoroutine(RunSteps(2)).IsCompleted);
        Assert.Empty(LoggedMessages);
    }

    [Fact]
    public void CoroutinesRejectedOnOtherThreadsDoNotCountTowardsTheLimit()
    {
        // Without a running coroutine, there is no runner, and the calls below would fail before they are counted.
        NexoTaskUtil.RunNexoCoroutine(RunSteps(9));
        // Two refused calls in each of 256 rounds would use up the limit twice over if they kept
        // their places.
        RunOnWorkerThread(() =>
        {
            for (var i = 0; i < MaxCoroutineCount; i++)
            {
                Assert.Throws<InvalidOperationException>(RunCoroutine);
                Assert.Throws<InvalidOperationException>(WaitForTask);
            }
        });

        Assert.False(NexoTaskUtil.RunNexoCoroutine(RunSteps(1)).IsCompleted);

        void RunCoroutine() => NexoTaskUtil.RunNexoCoroutine(RunSteps(1));

        static void WaitForTask() => NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask);
    }

    [Fact]
    public void ACoroutineWaitsForATaskOrItsTimeout()
    {
        var pendingTask = new TaskCompletionSource().Task;
        Assert.True(NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask)!.IsDone);

        var limitedWait = NexoTaskUtil.ToNexoCoroutine(pendingTask, TimeSpan.FromSeconds(2))!;
        var unlimitedWait = NexoTaskUtil.ToNexoCoroutine(pendingTask)!;
        Host.Run(1.9);
        Assert.False(limitedWait.IsDone);

        Host.Run(0.2);
        Assert.True(limitedWait.IsDone);
        Assert.False(unlimitedWait.IsDone);
    }

    [Fact]
    public void SettingTheClockBackDoesNotExtendATimeout()
    {
        var wait = NexoTaskUtil.ToNexoCoroutine(new TaskCompletionSource().Task, TimeSpan.FromSeconds(2))!;
        // A deadline read from this clock would now be more than a day away.
        Host.Now -= TimeSpan.FromDays(1);
        Host.Run(2.1);
        Assert.True(wait.IsDone);
    }

    private static IEnumerator YieldAfterOneFrame(object instruction)
    {
        yield return null;
        yield return instruction;
    }

    /// <summary>
    /// Yields once per step and ends on the advance after the last yield. As an iterator it runs
    /// nothing until it is first advanced, so a coroutine that is never started leaves _stepCount
    /// unchanged.
    /// </summary>
    private IEnumerator RunSteps(int count)
    {
        for (var i = 0; i < count; i++)
        {
            _stepCount++;
            yield return null;
        }
    }
}
