/*
 * Pins down what a frame does and in which order: component callbacks, coroutines, tweens, posted
 * actions, error logging, time, pausing and quitting. Most tests attach an EventLogger, run frames
 * through the headless host and compare the shared static Events list with the expected sequence.
 * Clearing the list in the middle of a test limits the comparison to what happens afterwards. Some
 * calls report at once and others wait for a frame, so the place of RunFrames among the steps is
 * part of what is tested.
 */
using System.Collections;
using Xunit;

namespace Nexo.Tests;

public sealed class FrameTests : IDisposable
{
    /// <summary>
    /// Static because Add creates EventLogger without arguments, which leaves no way to hand it a
    /// list.
    /// </summary>
    private static readonly List<string> Events = [];
    private readonly HeadlessHost _host = new();

    /// <summary>
    /// xUnit creates a new instance for each test, but the static list survives, so it has to be
    /// emptied here.
    /// </summary>
    public FrameTests() => Events.Clear();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AFrameRunsItsCallbacksInAFixedOrder()
    {
        // Post queues the action even when called between frames, so "posted" comes after
        // "created" and "enabled" although it is requested first.
        MainThread.Post(() => Events.Add("posted"));
        var probe = SceneObject.Create("probe").Add<EventLogger>();
        probe.StartCoroutine(Steps());
        // A delay of 0 still waits for the tween step of the next frame, which follows the update
        // and the coroutines.
        Tweens.CallAfter(0, () => Events.Add("tween"));
        _host.RunFrames();

        // The component is created and the coroutine begins at once, before the frame.
        Assert.Equal(
            ["created", "enabled", "coroutine begins", "posted", "start", "update", "coroutine", "tween", "late update", "end of frame"],
            Events);
    }

    [Fact]
    public void DestroyedObjectsCannotBeFoundAndAreDestroyedOnceAfterTheFrame()
    {
        var parent = SceneObject.Create("parent");
        var probe = SceneObject.Create("probe", parent).Add<EventLogger>();
        _host.RunFrames();
        Events.Clear();

        // Destroying the parent disables the child at once and hides it from Find, but "destroyed"
        // waits for the next frame. The second call must not add another event.
        parent.Destroy();
        parent.Destroy();
        Assert.False(probe.IsAlive);
        Assert.Null(SceneObject.Find("probe"));
        Assert.Equal(["disabled"], Events);

        // Three frames rather than one, so that a repeated "destroyed" would show up.
        _host.RunFrames(3);
        Assert.Equal(["disabled", "destroyed"], Events);
    }

    [Fact]
    public void AComponentOfAnInactiveObjectIsCreatedWhenTheObjectIsFirstActivated()
    {
        var parent = SceneObject.Create("parent");
        parent.SetActive(false);
        // The probe itself is active; its inactive parent is enough to hold back even "created".
        SceneObject.Create("probe", parent).Add<EventLogger>();
        _host.RunFrames();
        Assert.Empty(Events);

        // Both callbacks run inside SetActive, before any frame.
        parent.SetActive(true);
        Assert.Equal(["created", "enabled"], Events);
        _host.RunFrames();
        // Switching off and on again repeats "disabled" and "enabled", but neither "created" nor
        // "start".
        parent.SetActive(false);
        parent.SetActive(true);
        Assert.Equal(["created", "enabled", "start", "update", "late update", "disabled", "enabled"], Events);
    }

    [Fact]
    public void AnObjectHiddenInItsFirstFrameStartsWhenItIsShown()
    {
        var probe = SceneObject.Create("probe").Add<EventLogger>();
        probe.Object.SetActive(false);
        _host.RunFrames();
        probe.Object.SetActive(true);
        // Drops the events of creating, hiding and showing, so the list below holds one frame.
        // "start" was still owed, because the object was hidden during the first frame.
        Events.Clear();
        _host.RunFrames();
        Assert.Equal(["start", "update", "late update"], Events);
    }

    [Fact]
    public void AFailingCallbackIsLoggedAndDoesNotStopTheFrame()
    {
        var errors = new List<string>();
        EngineConsole.MessageLogged += (text, _, kind) => errors.Add($"{kind}: {text}");
        SceneObject.Create("broken").Add<FailingComponent>();
        SceneObject.Create("probe").Add<EventLogger>();
        _host.RunFrames();

        Assert.Contains("update", Events);
        // One frame with one failing update gives exactly one message, made of the log kind, the
        // exception type and its text.
        Assert.Equal(["Exception: InvalidOperationException: broken"], errors);
    }

    [Fact]
    public void FireAndForgetLogsErrorsButNoCancellations()
    {
        var errors = new List<string>();
        EngineConsole.MessageLogged += (text, trace, kind) =>
        {
            // The trace has to name the method that threw, not just the place where the error was
            // logged.
            var hasStackTrace = trace.Contains(nameof(FailWith), StringComparison.Ordinal);
            errors.Add($"{kind}: {text} ({(hasStackTrace ? "with" : "without")} stack trace)");
        };
        var delay = new TaskCompletionSource();
        // Awaiting a completed task does not suspend, so this task has already failed when it is
        // passed on, and its error is logged before any frame.
        SafeInvoker.FireAndForget(FailWith(new InvalidOperationException("at once"), Task.CompletedTask));
        SafeInvoker.FireAndForget(FailWith(new TimeoutException("later"), delay.Task));
        SafeInvoker.FireAndForget(FailWith(new OperationCanceledException("cancelled"), delay.Task));
        // An async method that throws this exception ends as cancelled, but Task.FromException
        // gives a faulted task that holds it. Both forms must stay out of the log.
        SafeInvoker.FireAndForget(Task.FromException(new OperationCanceledException("cancelled by another task")));
        Assert.Equal(["Exception: InvalidOperationException: at once (with stack trace)"], errors);

        delay.SetResult();
        // Gives continuations that are queued for the main thread a frame to run in before the
        // check.
        _host.RunFrames();
        Assert.Equal(
            [
                "Exception: InvalidOperationException: at once (with stack trace)",
                "Exception: TimeoutException: later (with stack trace)",
            ],
            errors);

        static async Task FailWith(Exception error, Task delay)
        {
            await delay;
            throw error;
        }
    }

    [Fact]
    public void AFrameContinuesIfACallbackAndALogListenerFail()
    {
        // The error of the failing component is itself logged, so this listener throws while the
        // first failure is being handled.
        EngineConsole.MessageLogged += static (_, _, _) => throw new InvalidOperationException("broken listener");
        SceneObject.Create("broken").Add<FailingComponent>();
        SceneObject.Create("probe").Add<EventLogger>();
        _host.RunFrames();
        Assert.Contains("late update", Events);
    }

    /// <summary>
    /// Exceptions that a write to the console may throw; the test below runs once for each.
    /// </summary>
    public static TheoryData<Exception> ConsoleErrors =>
    [
        new IOException("No space left on device"),
        new ObjectDisposedException("output"),
        new InvalidOperationException("There is no currently active test."),
    ];

    [Theory]
    [MemberData(nameof(ConsoleErrors))]
    public void LoggingWorksWithoutAConsole(Exception consoleError)
    {
        // The console output belongs to the whole process, so it is put back in the finally block
        // even if logging throws.
        var originalOutput = Console.Out;
        var loggedText = "";
        EngineConsole.MessageLogged += (text, _, _) => loggedText = text;
        try
        {
            Console.SetOut(new FailingOutput(consoleError));
            EngineConsole.Log("hello");
        }
        finally
        {
            Console.SetOut(originalOutput);
        }

        // The text starts out empty, so this also fails if the listener is never called.
        Assert.Equal("hello", loggedText);
    }

    [Fact]
    public void GameTimeStopsAtTimeScaleZero()
    {
        _host.Run(1);
        Assert.Equal(1, Time.GameTime, 3);

        // Scale 0 stops the game time at 1 second, while the real time goes on from 1 to 2.
        Time.TimeScale = 0;
        _host.Run(1);
        Assert.Equal(1, Time.GameTime, 3);
        Assert.Equal(2, Time.RealTime, 3);
    }

    [Fact]
    public void TheTimeOfALongFrameIsLimited()
    {
        // Calls the loop directly to pass an hour as a single frame, which the game sees as
        // MaxDeltaTime.
        GameLoop.RunFrame(seconds: 3600);
        Assert.Equal(Time.MaxDeltaTime, Time.DeltaTime);
    }

    [Fact]
    public void NoFrameRunsWhilePausedAndEachPauseIsReportedOnce()
    {
        SceneObject.Create("probe").Add<EventLogger>();
        _host.RunFrames();
        Events.Clear();

        GameLoop.Pause();
        GameLoop.Pause();
        // This would add "update" and "late update" if the pause did not hold.
        _host.RunFrames();
        GameLoop.Resume();
        GameLoop.Resume();
        Assert.Equal(["focus False", "pause True", "pause False", "focus True"], Events);
    }

    [Fact]
    public void QuittingPausesTheGameAndIsReportedOnce()
    {
        SceneObject.Create("probe").Add<EventLogger>();
        _host.RunFrames();
        Events.Clear();

        GameLoop.Quit();
        GameLoop.Quit();
        // No frame runs after Quit, so the whole sequence down to "destroyed" happens inside the
        // first call.
        Assert.Equal(["focus False", "pause True", "quit", "disabled", "destroyed"], Events);
    }

    [Fact]
    public void APauseRequestedDuringAFrameStartsAfterTheFrame()
    {
        SceneObject.Create("probe").Add<EventLogger>().StartCoroutine(SendToBackground());
        _host.RunFrames();
        // The last four events leave out creation and start. "late update" comes before the pause,
        // so the frame in progress is completed.
        Assert.Equal(["update", "late update", "focus False", "pause True"], Events[^4..]);

        static IEnumerator SendToBackground()
        {
            // The first step runs inside StartCoroutine, before the frame. This wait moves the
            // request into the frame itself.
            yield return null;
            Application.SendToBackground();
        }
    }

    /// <summary>
    /// The text names the test case and also becomes the name of the object.
    /// </summary>
    public static TheoryData<string, Action<Component>> WaysToStopCoroutines => new()
    {
        { "switched off", static owner => owner.Object.SetActive(false) },
        { "destroyed", static owner => owner.Object.Destroy() },
        { "stopped", static owner => owner.StopCoroutines() },
        { "removed", static owner => owner.Remove() },
    };

    [Theory]
    [MemberData(nameof(WaysToStopCoroutines))]
    public void ACoroutineCanStopItselfInItsFirstStep(string wayToStop, Action<Component> stop)
    {
        var probe = SceneObject.Create(wayToStop).Add<EventLogger>();
        // Steps runs up to its first yield inside this call, so the owner is stopped before the
        // coroutine is even returned.
        var coroutine = probe.StartCoroutine(Steps());
        _host.RunFrames(3);
        Assert.True(coroutine.IsDone);
        Assert.DoesNotContain("second step", Events);

        // Hides the static method of the same name, because this version needs the probe and the
        // way to stop it.
        IEnumerator Steps()
        {
            stop(probe);
            yield return null;
            Events.Add("second step");
        }
    }

    [Fact]
    public void ACoroutineWaitsForSecondsAndOtherCoroutines()
    {
        // Eight frames of 0.125 seconds add up to exactly 1 second, without a rounding error.
        _host.FrameDuration = 0.125;
        Coroutines.Start(Outer());
        _host.Run(1);
        // The inner wait ends after frame 4 at 0.5 seconds and the outer one after frame 8 at 1
        // second. Passing control from Inner to Outer must not cost a frame, or the second event
        // would miss the end of the run.
        Assert.Equal(["inner 0.50", "outer 1.00"], Events);

        static IEnumerator Outer()
        {
            // Yields a plain enumerator, while Inner yields a coroutine that is already started.
            // Both must hold up the caller until they end.
            yield return Inner();
            yield return Wait.Seconds(0.5f);
            Events.Add(FormattableString.Invariant($"outer {Time.GameTime:F2}"));
        }

        static IEnumerator Inner()
        {
            yield return Coroutines.Start(WaitForHalfASecond());
            Events.Add(FormattableString.Invariant($"inner {Time.GameTime:F2}"));
        }

        static IEnumerator WaitForHalfASecond()
        {
            yield return Wait.Seconds(0.5f);
        }
    }

    [Fact]
    public void ACoroutineEndsWhenItsObjectIsDeactivated()
    {
        var probe = SceneObject.Create("probe").Add<EventLogger>();
        probe.StartCoroutine(TickForever());
        _host.RunFrames(2);
        Assert.Contains("tick", Events);

        Events.Clear();
        // Off and on again without a frame in between: the coroutine must end for good, not carry
        // on with the object active again.
        probe.Object.SetActive(false);
        probe.Object.SetActive(true);
        _host.RunFrames(2);
        Assert.DoesNotContain("tick", Events);

        static IEnumerator TickForever()
        {
            while (true)
            {
                Events.Add("tick");
                yield return null;
            }
        }
    }

    /// <summary>
    /// Marks three points: inside StartCoroutine, after the update of the next frame, and at the
    /// end of that frame.
    /// </summary>
    private static IEnumerator Steps()
    {
        Events.Add("coroutine begins");
        yield return null;
        Events.Add("coroutine");
        yield return Wait.EndOfFrame;
        Events.Add("end of frame");
    }

    private sealed class EventLogger : Component
    {
        protected override void OnCreated() => Events.Add("created");

        protected override void OnEnabled() => Events.Add("enabled");

        protected override void OnStart() => Events.Add("start");

        protected override void OnUpdate() => Events.Add("update");

        protected override void OnLateUpdate() => Events.Add("late update");

        protected override void OnDisabled() => Events.Add("disabled");

        protected override void OnDestroyed() => Events.Add("destroyed");

        protected override void OnPause(bool paused) => Events.Add($"pause {paused}");

        protected override void OnFocus(bool focused) => Events.Add($"focus {focused}");

        protected override void OnQuit() => Events.Add("quit");
    }

    /// <summary>
    /// Throws from the string overload of WriteLine alone; other writes go to the base class.
    /// </summary>
    private sealed class FailingOutput(Exception fault) : StringWriter
    {
        public override void WriteLine(string? value) => throw fault;
    }

    private sealed class FailingComponent : Component
    {
        protected override void OnUpdate() => throw new InvalidOperationException("broken");
    }
}
