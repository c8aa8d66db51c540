/*
 * Checks how an overlay takes over from the game: who gets updates, time, input, sound, web
 * responses and tasks while it is open, and what the game receives once it closes. Overlay.Show
 * only requests the overlay. The next frame still belongs to the game, and the one after builds
 * the overlay and pauses the game, which is why many tests run two frames first. Close destroys
 * the content and resumes the scene below at once, but its callback waits for a frame.
 * ExpectEvents compares the events since its previous call and then empties the list.
 */
using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using Xunit;

namespace Nexo.Tests;

public sealed class OverlayTests : IDisposable
{
    /// <summary>
    /// The centre of the screen, for which these tests assume 1080 by 1920 pixels.
    /// </summary>
    private static readonly Vector2 Middle = new(540, 960);
    private static readonly Color Red = new(1, 0, 0);
    private static readonly Color Blue = new(0, 0, 1);
    private readonly List<string> _events = [];
    /// <summary>
    /// 0.125 is an exact binary fraction, so eight frames make exactly one second and event texts
    /// such as "tween at 2" need no rounding.
    /// </summary>
    private readonly HeadlessHost _host = new() { FrameDuration = 0.125 };

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheGameRunsPostedActionsThenPausesUntilTheOverlayCloses()
    {
        CreateLoggingObject("game");
        _host.RunFrames();
        _events.Clear();

        MainThread.Post(() => _events.Add("posted before"));
        var overlay = Overlay.Show(_ => CreateLoggingObject("overlay"));
        // The frame after the request still runs the game, including the action posted before.
        _host.RunFrames();
        ExpectEvents("posted before", "game update");

        _host.RunFrames();
        ExpectEvents("game focus False", "game pause True", "overlay start", "overlay update");

        // No frame runs between this post and the close, so the action is still waiting when the
        // game resumes. It then runs ahead of the close callback.
        MainThread.Post(() => _events.Add("posted meanwhile"));
        overlay.Close(() => _events.Add("close callback"));
        // The overlay is already closed, so this callback is dropped and missing from the events
        // below.
        overlay.Close(() => _events.Add("second close callback"));
        ExpectEvents("overlay destroyed", "game pause False", "game focus True");

        _host.RunFrames();
        ExpectEvents("posted meanwhile", "close callback", "game update");
    }

    [Fact]
    public void AnOverlayPausesTheWholeGameWhichThenContinues()
    {
        var farm = SceneObject.Create("farm").Add<MessageReceiver>();
        // Shares the list, so that messages are recorded in order with the other events.
        farm.Messages = _events;
        const float TimeScale = 0.5f;
        Time.TimeScale = TimeScale;
        Tweens.MoveX(farm.Object, x: 8, seconds: 4).OnComplete(() => _events.Add("tween"));
        Coroutines.Start(WaitThreeSeconds());
        _ = AwaitOneSecond();
        HostInput.KeyPressed += key => _events.Add($"game {key}");
        Touch.FingerDown += _ => _events.Add("game touched");

        // The game runs for one frame before the overlay is shown.
        var overlay = Overlay.Show(static _ => Ui.Box("empty"));
        _host.RunFrames(2);
        // Of the two frames one belongs to the game, so its time stops at 0.125 * 0.5 = 0.0625
        // seconds.
        var timeWhenPaused = _host.FrameDuration * TimeScale;
        var farmXWhenPaused = farm.Object.Position.X;

        // A message is kept for the game and arrives after closing. The key and the tap below go
        // to the overlay and are not repeated for the game.
        NativeMessages.Send("farm", "message", "");
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _host.Tap(Middle);
        // Far longer than the 1, 3 and 4 seconds that the game waits for, so a wait that went on
        // during the pause would end here.
        _host.Run(60);

        // Nothing has reached the game.
        ExpectEvents();
        Assert.Equal(farmXWhenPaused, farm.Object.Position.X);

        overlay.Close();
        // Read after closing, because an open overlay has a game time of its own.
        Assert.Equal(timeWhenPaused, Time.GameTime, 3);
        // At half speed, 8 seconds advance the game by 4, to 4.0625 seconds. That just covers the
        // tween of 4 seconds, which is why it comes last.
        _host.Run(8);
        ExpectEvents("message", "awaited", "coroutine", "tween");

        IEnumerator WaitThreeSeconds()
        {
            yield return Wait.Seconds(3);
            _events.Add("coroutine");
        }

        async Task AwaitOneSecond()
        {
            await Task.Delay(TimeSpan.FromSeconds(1), Clock.Source);
            _events.Add("awaited");
        }
    }

    [Fact]
    public void AnOverlayHasItsOwnTimeKeysTweensAndCoroutines()
    {
        // Neither the time nor the time scale of the game applies to the overlay.
        Time.TimeScale = 0;
        // Gives the game 10 seconds of real time that must not show up in the times of the
        // overlay.
        _host.Run(10);
        Overlay.Show(overlay =>
        {
            HostInput.KeyPressed += key => _events.Add($"{key} at {Time.GameTime}");
            Tweens.CallAfter(2, () => _events.Add($"tween at {Time.GameTime}"));
            Coroutines.Start(WaitFourSeconds());
            _ = AwaitThreeSeconds();
            return Ui.Box("empty");
        });
        // The last frame of the game. The time of the overlay starts at 0 in the run that follows.
        _host.RunFrames();
        _host.Run(1);

        // The key is handled in the next frame, which takes 0.125 seconds.
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        // Takes the overlay from 1 to 5 seconds, past the waits of 2, 3 and 4 seconds.
        _host.Run(4);
        ExpectEvents("Enter at 1.125", "tween at 2", "delay at 3, on main thread: True", "coroutine at 4");

        IEnumerator WaitFourSeconds()
        {
            yield return Wait.Seconds(4);
            _events.Add($"coroutine at {Time.GameTime}");
        }

        async Task AwaitThreeSeconds()
        {
            await Task.Delay(TimeSpan.FromSeconds(3), Clock.Source);
            _events.Add($"delay at {Time.GameTime}, on main thread: {MainThread.IsCurrent}");
        }
    }

    [Fact]
    public void AWebResponseReachesTheOverlayAtOnceAndTheGameAfterClosing()
    {
        var serverDelay = new TaskCompletionSource();
        // Set before the coroutines start, because their first step sends the request at once.
        SharedHttp.Handler = new DelayedServer(serverDelay.Task);
        Coroutines.Start(SendRequest("game"));
        var overlay = Overlay.Show(_ =>
        {
            Coroutines.Start(SendRequest("overlay"));
            return Ui.Box("empty");
        });
        _host.RunFrames(2);
        // Releases both requests together, so the order of the events depends on the engine and
        // not on the server.
        serverDelay.SetResult();
        WaitForResponse("overlay");
        // Extra frames in which the response of the game could wrongly arrive while the overlay is
        // still open.
        _host.RunFrames(5);
        ExpectEvents("overlay");

        overlay.Close();
        WaitForResponse("game");

        IEnumerator SendRequest(string sender)
        {
            // The coroutine keeps the request open across the yield and disposes it after the
            // event is added.
            using var request = new WebRequest("GET", "https://farm.test/");
            request.Send();
            yield return request;
            _events.Add(sender);
        }

        // The response may arrive from another thread at any moment, so frames run until the event
        // appears, for at most 20 seconds of real time.
        void WaitForResponse(string sender)
        {
            var hasResponse = SpinWait.SpinUntil(
                () =>
                {
                    _host.RunFrames();
                    return _events.Contains(sender);
                },
                TimeSpan.FromSeconds(20));
            Assert.True(hasResponse);
        }
    }

    [Fact]
    public void TasksOfAClosedOverlayContinueInTheGame()
    {
        var completedBeforeClosing = new TaskCompletionSource();
        var completedAfterClosing = new TaskCompletionSource();
        var overlay = Overlay.Show(overlay =>
        {
            _ = LogWhenCompleted(completedBeforeClosing.Task, "completed before closing");
            _ = LogWhenCompleted(completedAfterClosing.Task, "completed after closing");
            return Ui.Box("empty");
        });
        _host.RunFrames(2);
        // The task completes while the overlay is open, but no frame runs before the close. Its
        // continuation must therefore pass to the game.
        RunOnAnotherThread(completedBeforeClosing.SetResult);
        overlay.Close();
        RunOnAnotherThread(completedAfterClosing.SetResult);
        // One frame of the game has to run both continuations, in the order in which the tasks
        // completed.
        _host.RunFrames();
        ExpectEvents("completed before closing", "completed after closing");

        async Task LogWhenCompleted(Task task, string name)
        {
            await task;
            _events.Add(name);
        }
    }

    [Fact]
    public void AnOverlayIsDrawnOverTheLastFrameOfTheGameAndReceivesTaps()
    {
        Camera.Main.Background = Red;
        // The box reaches 200 pixels from the centre and the button 50. A distance of 0 therefore
        // hits the button, 80 the farm beside it, and 440 the background.
        var farm = CreateBox(Blue, size: 400);
        Templates.Instantiate(() => farm, Ui.Canvas("farm").AddToScene());
        UiBuilder? button = null;
        Overlay.Show(overlay =>
        {
            button = CreateBox(Color.White, size: 100).OnClick(() => overlay.Close(() => farm.Tint(Color.Black)));
            return button;
        });
        _host.RunFrames(2);

        // The middle of the screen, a point beside the button, and a point beside the farm.
        int[] distancesFromCenter = [0, 80, 440];
        Assert.Equal([Color.White, Blue, Red], GetColorsLeftOfCenter(distancesFromCenter));
        // Drawing again must not change the picture of the game behind the overlay.
        _host.RunFrames(2);
        Assert.Equal([Color.White, Blue, Red], GetColorsLeftOfCenter(distancesFromCenter));

        // The last frame adapts to the size of the window.
        var smallImage = _host.RenderImage(Screen.Width / 2, Screen.Height / 2);
        // At half the size, the point 80 pixels left of the centre moves from (460, 960) to (230,
        // 480).
        Assert.Equal(Blue, smallImage.GetPixel((540 - 80) / 2, 960 / 2));

        _host.Tap(button!);
        // Black shows that the close callback ran and that the game is drawn afresh, not as its
        // stored last frame. The button no longer covers the centre.
        Assert.Equal([Color.Black, Color.Black, Red], GetColorsLeftOfCenter(distancesFromCenter));
    }

    [Fact]
    public void OpeningOrClosingAnOverlayIgnoresOnlyTheSecondClickOfADoubleClick()
    {
        // Short frames keep the two taps close enough together to count as a double click.
        _host.FrameDuration = 1 / 60.0;
        var opener = CreateBox(Blue, size: 400).OnClick(() =>
        {
            _events.Add("opened");
            // The box lies exactly over the opener, so the second tap would close the overlay at
            // once if it were not ignored. After closing, it would likewise open a new one.
            Overlay.Show(overlay => CreateBox(Color.White, size: 400).OnClick(() => overlay.Close(() => _events.Add("closed"))));
        });
        Templates.Instantiate(() => opener, Ui.Canvas("farm").AddToScene());

        // The second round shows that the opener still works after an overlay was closed.
        for (var i = 0; i < 2; i++)
        {
            DoubleClickAfterAPause();
            ExpectEvents("opened");
            DoubleClickAfterAPause();
            ExpectEvents("closed");
        }

        void DoubleClickAfterAPause()
        {
            // Separates this double click from the previous one, so that its first tap counts.
            _host.Run(10);
            _host.Tap(Middle);
            _host.Tap(Middle);
        }
    }

    [Fact]
    public void HidingTheWindowPausesTheOverlayAndResumesTheGameOnce()
    {
        CreateLoggingObject("game");
        var overlay = Overlay.Show(_ => CreateLoggingObject("overlay"));
        _host.RunFrames(2);
        _events.Clear();

        _host.PauseFor(TimeSpan.FromMinutes(1));
        // The game is already paused by the overlay, so hiding the window must not report anything
        // to it.
        ExpectEvents("overlay focus False", "overlay pause True", "overlay pause False", "overlay focus True");

        GameLoop.Pause();
        _host.RunFrames(5);
        // Closing while the window is hidden removes the overlay, but the game stays paused until
        // Resume.
        overlay.Close();
        ExpectEvents("overlay focus False", "overlay pause True", "overlay destroyed");

        GameLoop.Resume();
        ExpectEvents("game pause False", "game focus True");
    }

    [Fact]
    public void LosingTheFocusDoesNotPauseAndTheTopmostSceneRegainsIt()
    {
        CreateLoggingObject("game");
        var overlay = Overlay.Show(_ => CreateLoggingObject("overlay"));
        _host.RunFrames(2);
        _events.Clear();

        GameLoop.SetFocus(hasFocus: false);
        _host.RunFrames();
        overlay.Close();
        // Without the focus the overlay still updates. The game resumes on closing but is told
        // that the focus is missing, and gets it back with the call below.
        ExpectEvents("overlay focus False", "overlay update", "overlay destroyed", "game pause False", "game focus False");

        GameLoop.SetFocus(hasFocus: true);
        ExpectEvents("game focus True");
    }

    [Fact]
    public void FocusChangesAreNotReportedWhileTheGameIsPaused()
    {
        CreateLoggingObject("game");
        _host.RunFrames();
        _events.Clear();

        GameLoop.Pause();
        ExpectEvents("game focus False", "game pause True");

        // Neither change is reported, because the pause has already taken the focus from the game.
        GameLoop.SetFocus(hasFocus: false);
        GameLoop.SetFocus(hasFocus: true);
        ExpectEvents();
    }

    [Fact]
    public void QuittingDoesNotRunTheCloseCallbacksOfOverlays()
    {
        CreateLoggingObject("game");
        // Declared first so that the callback below can capture it. It is assigned before Quit,
        // which is when the callback runs.
        Overlay? requestedOverlay = null;
        Overlay.Show(overlay => CreateLoggingObject("overlay", onDestroyed: () =>
        {
            overlay.Close(() => _events.Add("close callback"));
            requestedOverlay!.Close(() => _events.Add("close callback of the requested overlay"));
        }));
        _host.RunFrames(2);
        // No frame follows, so this overlay is still just a request when the game quits.
        requestedOverlay = Overlay.Show(static _ => Ui.Box("never shown"));
        _events.Clear();

        GameLoop.Quit();
        // Scenes end from the top down. The game was paused by the overlay before, so it gets
        // "quit" without another focus or pause event.
        ExpectEvents("overlay focus False", "overlay pause True", "overlay quit", "overlay destroyed", "game quit", "game destroyed");
    }

    [Fact]
    public void ClosingANestedOverlayResumesTheOverlayBelow()
    {
        Overlay? dialog = null;
        var shop = Overlay.Show(_ =>
        {
            // Requested while the shop is being built, so the shop still gets a frame of its own
            // before the dialog covers it.
            dialog = Overlay.Show(_ => CreateLoggingObject("dialog"));
            return CreateLoggingObject("shop");
        });
        // One frame each for the game, the shop and the dialog.
        _host.RunFrames(3);
        ExpectEvents("shop start", "shop update", "shop focus False", "shop pause True", "dialog start", "dialog update");

        dialog!.Close(() => _events.Add("dialog closed"));
        _host.RunFrames();
        shop.Close(() => _events.Add("shop closed"));
        _host.RunFrames();
        // The dialog resumes the shop, not the game, and its callback runs at the start of the
        // shop's next frame.
        ExpectEvents(
            "dialog destroyed", "shop pause False", "shop focus True", "dialog closed", "shop update", "shop destroyed", "shop closed");
    }

    [Fact]
    public void AnOverlayThatFailsOrClosesWhileItIsBuiltIsRemoved()
    {
        Overlay.Show(static _ => throw new InvalidOperationException("no picture"));
        Overlay.Show(overlay =>
        {
            // Closes before the content exists. The object returned afterwards has to be removed
            // too.
            overlay.Close();
            return CreateLoggingObject("overlay");
        });
        _host.RunFrames(2);
        // Neither overlay may leave the game paused, or it would stay so with nothing on the
        // screen to close.
        Assert.False(GameLoop.IsPaused);
        Assert.Null(SceneObject.Find("overlay"));
    }

    [Fact]
    public void TheSoundsOfTheGamePauseWhileTheOverlayPlaysItsOwn()
    {
        CreateSpeaker("farm", 0.5f).AddToScene();
        Assert.Equal(0.5f, MixSound());

        var overlay = Overlay.Show(static _ => CreateSpeaker("advertisement", 0.25f));
        _host.RunFrames(2);
        // A mix of both speakers would give 0.75, so 0.25 shows that the farm is silent.
        Assert.Equal(0.25f, MixSound());

        GameLoop.Pause();
        Assert.Equal(0, MixSound());

        GameLoop.Resume();
        overlay.Close();
        Assert.Equal(0.5f, MixSound());
    }

    /// <summary>Without a sound output, the mixer never plays the rest of a sound that has been stopped.</summary>
    [Fact]
    public void AClosedOverlayWithASoundIsReleasedWithoutASoundOutput()
    {
        var content = ShowAndCloseSpeaker();
        // Frames without any call to the mixer, so the stopped sound has to be let go without its
        // help.
        _host.RunFrames(10);
        GC.Collect();
        Assert.False(content.IsAlive);

        // The JIT compiler may keep references until the end of a method, so the overlay has a method of its own.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ShowAndCloseSpeaker()
        {
            var content = new WeakReference(null);
            var overlay = Overlay.Show(_ =>
            {
                // The explicit type converts the builder to its object. With var, the weak
                // reference would track the builder instead.
                SceneObject speaker = CreateSpeaker("advertisement", 0.25f);
                content.Target = speaker;
                return speaker;
            });
            _host.RunFrames(2);
            // Proves that the reference was set, as an empty one would pass the final check as
            // well.
            Assert.True(content.IsAlive);
            overlay.Close();
            return content;
        }
    }

    /// <summary>
    /// Returns when the action has finished, so a test can rely on the order of its steps.
    /// </summary>
    private static void RunOnAnotherThread(Action action)
    {
        var thread = new Thread(() => action());
        thread.Start();
        thread.Join();
    }

    private static UiBuilder CreateBox(Color color, float size) => Ui.Box("area", new BoxStyle("")).Tint(color).Size(size, size);

    /// <summary>Creates an object that continuously plays a constant signal with the given level.</summary>
    private static UiBuilder CreateSpeaker(string name, float level)
    {
        // Each sample has the same value, so neither the position nor the loop point affects the
        // measured level.
        var clip = AudioClip.FromSamples(name, [.. Enumerable.Repeat(level, 4800)]);
        return Ui.Box(name)
            .With<AudioSource>(source =>
            {
                source.Clip = clip;
                source.IsLooping = true;
            })
            .With<PlaysWhenEnabled>();
    }

    /// <summary>Mixes sound for 0.2 seconds and returns the last sample, after all sounds have faded in or out.</summary>
    private static float MixSound()
    {
        var samples = new float[9600];
        AudioMixer.Fill(samples);
        // The second half is measured after the fades, which take place in the first.
        AudioMixer.Fill(samples);
        return samples[^1];
    }

    /// <summary>Creates an object that adds its lifecycle events to the list of events.</summary>
    private SceneObject CreateLoggingObject(string name, Action? onDestroyed = null)
    {
        var result = SceneObject.Create(name);
        result.Add(new LifecycleLogger(lifecycleEvent => _events.Add($"{name} {lifecycleEvent}"), onDestroyed));
        return result;
    }

    /// <summary>Returns the colours at the given distances to the left of the screen's centre, in pixels.</summary>
    private Color[] GetColorsLeftOfCenter(params int[] distances)
    {
        // All points are read from one image, in the row through the centre of the screen.
        var image = _host.RenderImage();
        return [.. distances.Select(distance => image.GetPixel(540 - distance, 960))];
    }

    private void ExpectEvents(params string[] events)
    {
        Assert.Equal(events, _events);
        // Emptied after a successful comparison, so the next call expects just the newer events.
        _events.Clear();
    }

    /// <summary>
    /// Leaves out creation, enabling, disabling and the late update, so the expected lists of these
    /// tests do not contain them.
    /// </summary>
    private sealed class LifecycleLogger(Action<string> logEvent, Action? onDestroyed) : Component
    {
        protected override void OnStart() => logEvent("start");

        protected override void OnUpdate() => logEvent("update");

        protected override void OnPause(bool paused) => logEvent($"pause {paused}");

        protected override void OnFocus(bool focused) => logEvent($"focus {focused}");

        protected override void OnQuit() => logEvent("quit");

        protected override void OnDestroyed()
        {
            // Logged first, so that "destroyed" precedes anything the callback adds.
            logEvent("destroyed");
            onDestroyed?.Invoke();
        }
    }

    /// <summary>Responds to requests when the given task has completed.</summary>
    private sealed class DelayedServer(Task delay) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            await delay;
            return new HttpResponseMessage();
        }
    }

    private sealed class MessageReceiver : Component, INativeMessageReceiver
    {
        public List<string> Messages { get; set; } = [];

        public bool TryHandleMessage(string method, string text)
        {
            // Records the name of the method and not the text, so the test expects "message".
            Messages.Add(method);
            return true;
        }
    }

    private sealed class PlaysWhenEnabled : Component
    {
        /// <summary>
        /// Needs an AudioSource on the same object, with its clip already set when the object is
        /// enabled.
        /// </summary>
        protected override void OnEnabled() => Object.Get<AudioSource>()!.Play();
    }
}
