/*
 * Checks the bridge between tasks and engine routines: when a task ends, fails or is cancelled
 * with its routine, how many routines may exist at once, and how long a routine waits for a task.
 * The Steps iterator gives routines of a chosen length and counts their progress in _steps. Time
 * passes only when a test moves the Host or pumps the routines, so the frame counts in the tests
 * are exact. The log is compared too, because a refused routine leaves a line there.
 */
using System.Collections;
using Nexo;
using Quenza.Core.Tasks;
using Xunit;

namespace Publisher.Tests.Kernel;

public class EngineRoutineTests : KernelTest
{
    /// <summary>
    /// Adds up the steps of every routine a test starts, so tests that check it run just one at a
    /// time.
    /// </summary>
    private int _steps;

    [Fact]
    public void ATaskEndsWithItsRoutine()
    {
        // A routine of n steps needs n frames: the first step is taken at the start, and the frame
        // after the last step ends it. Here two frames are too few and the third completes the
        // task.
        var task = NexoTaskUtil.RunNexoCoroutine(Steps(3));
        Host.RunFrames(2);
        Assert.False(task.IsCompleted);
        Host.RunFrames();
        Assert.True(task.IsCompletedSuccessfully);
    }

    [Fact]
    public void AFailureAnywhereInARoutineReachesTheTask()
    {
        var task = NexoTaskUtil.RunNexoCoroutine(Outer(Failing()));
        // Both routines run side by side, so the failure of one must not keep the other from
        // ending.
        var unfit = NexoTaskUtil.RunNexoCoroutine(Outer("something"));
        Host.RunFrames(3);
        Assert.Equal("boom", task.Exception!.InnerException!.Message);
        Assert.True(unfit.IsFaulted);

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
    public void ACancelledRoutineTakesNoFurtherStep()
    {
        using var cancellation = new CancellationTokenSource();
        var task = NexoTaskUtil.RunNexoCoroutine(Steps(9), cancellation.Token);
        // This frame takes the second step. The five frames after the cancellation must add none.
        Host.RunFrames();
        OnWorker(cancellation.Cancel);
        Assert.True(task.IsCanceled);

        Host.RunFrames(5);
        Assert.Equal(2, _steps);
        // The token is already cancelled, so the routine must not take even its first step.
        Assert.True(NexoTaskUtil.RunNexoCoroutine(Steps(9), cancellation.Token).IsCanceled);
        Assert.Equal(2, _steps);
        Assert.Empty(Logged);
    }

    [Fact]
    public void TasksOfRoutinesEndCancelledWhenTheirRunnerGoes()
    {
        var cleaned = NexoTaskUtil.RunNexoCoroutine(Steps(9));
        TaskUtil.Cleanup();
        Assert.True(cleaned.IsCanceled);

        var destroyed = NexoTaskUtil.RunNexoCoroutine(Steps(9));
        // Leaves a second routine waiting on the same runner, so destroying it has to deal with a
        // wait as well as a task, without logging anything.
        NexoTaskUtil.ToNexoCoroutine(destroyed);
        SceneObject.Find("Nexo Task Runner")!.Destroy();
        Assert.True(destroyed.IsCanceled);

        var next = NexoTaskUtil.RunNexoCoroutine(Steps(2));
        Host.RunFrames(2);
        Assert.True(next.IsCompletedSuccessfully);
        Assert.Empty(Logged);
    }

    [Fact]
    public void TooManyRoutinesAreRefusedUntilOneHasEnded()
    {
        // ToArray starts the routines now; without it, Select would start them only when read.
        // Routine i has i steps, so the pump below ends the first alone.
        var tasks = Enumerable.Range(1, 256).Select(i => NexoTaskUtil.RunNexoCoroutine(Steps(i))).ToArray();
        var refused = NexoTaskUtil.RunNexoCoroutine(Steps(1));
        Assert.Equal("Too many Nexo coroutines are created.", refused.Exception!.InnerException!.Message);
        Assert.Equal(["Precondition Failed! Statement is not true. Too many Nexo coroutines are created 256"], Logged);

        NexoTaskUtil.PumpNexoCoroutines();
        Assert.True(tasks[0].IsCompletedSuccessfully);
        Assert.False(NexoTaskUtil.RunNexoCoroutine(Steps(1)).IsCompleted);
    }

    [Fact]
    public void AWaitThatItsCallerStopsGivesItsPlaceBack()
    {
        var pending = new TaskCompletionSource().Task;
        for (var i = 0; i < 256; i++)
        {
            // The pending task never ends, so each wait would hold its place for good without
            // Stop.
            NexoTaskUtil.ToNexoCoroutine(pending)!.Stop();
        }

        Assert.False(NexoTaskUtil.RunNexoCoroutine(Steps(2)).IsCompleted);
        Assert.Empty(Logged);
    }

    [Fact]
    public void RoutinesThatOtherThreadsTryToStartTakeNoRoom()
    {
        // This routine makes sure that a runner exists before the other thread makes its calls.
        NexoTaskUtil.RunNexoCoroutine(Steps(9));
        OnWorker(() =>
        {
            for (var i = 0; i < 256; i++)
            {
                Assert.Throws<InvalidOperationException>(Run);
                Assert.Throws<InvalidOperationException>(Wait);
            }
        });

        // The 512 refused calls above exceed the limit of 256, so this one is accepted only if
        // none of them was counted.
        Assert.False(NexoTaskUtil.RunNexoCoroutine(Steps(1)).IsCompleted);

        void Run() => NexoTaskUtil.RunNexoCoroutine(Steps(1));

        static void Wait() => NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask);
    }

    [Fact]
    public void ARoutineWaitsForATaskOrTheTimeLimit()
    {
        var pending = new TaskCompletionSource().Task;
        Assert.True(NexoTaskUtil.ToNexoCoroutine(Task.CompletedTask)!.IsDone);
        var limited = NexoTaskUtil.ToNexoCoroutine(pending, TimeSpan.FromSeconds(2))!;
        var unlimited = NexoTaskUtil.ToNexoCoroutine(pending)!;
        Host.Run(1.9);
        Assert.False(limited.IsDone);
        Host.Run(0.2);
        Assert.True(limited.IsDone);

        // Starts a new wait, then moves the clock back a day. The wait must still end after 2.1
        // seconds of running time, while the wait without a limit goes on.
        limited = NexoTaskUtil.ToNexoCoroutine(pending, TimeSpan.FromSeconds(2))!;
        Host.Now -= TimeSpan.FromDays(1);
        Host.Run(2.1);
        Assert.True(limited.IsDone);
        Assert.False(unlimited.IsDone);
    }

    private IEnumerator Steps(int count)
    {
        for (var i = 0; i < count; i++)
        {
            _steps++;
            yield return null;
        }
    }
}
