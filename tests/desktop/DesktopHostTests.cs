using System.Diagnostics;
using System.Net.Sockets;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using Xunit;
using static SDL.SDL3;

namespace Orchado.Tests;

/// <summary>Runs scenes in an invisible window, and sends it the events that a window system would send.</summary>
public sealed unsafe class DesktopHostTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-");
    private readonly VideoSystem _video;
    private readonly GameWindow _window;
    private readonly SoundOutput _sound = new();

    /// <summary>The lifecycle events that occur when the player quits, in this order.</summary>
    private static readonly string[] QuitEvents = ["pause", "quit", "destroyed"];

    private static DesktopHost? _hostOfEndingSession;
    private readonly DesktopHost _host;

    public DesktopHostTests()
    {
        StaticState.Reset();
        SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
        SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        _video = new VideoSystem();
        _window = new GameWindow(new WindowSize(540, 960));
        _host = new DesktopHost(_folder.FullName, _window, _sound);
    }

    public void Dispose()
    {
        _sound.Dispose();
        _window.Dispose();
        _video.Dispose();
        StaticState.Reset();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void FingersGetTheLowestFreeNumberAndAScreenPosition()
    {
        // SDL gives each touch an arbitrary ID. Its positions are fractions of the window, measured from the upper-left corner.
        const ulong Thumb = 700;
        const ulong IndexFinger = 900;
        const ulong MiddleFinger = 800;

        // The game converts them to units of its screen, which are measured from the lower-left corner.
        var center = new Vector2(540, 960);
        var lowerLeft = Vector2.Zero;
        var upperRight = new Vector2(1080, 1920);
        var events = new List<string>();
        Touch.FingerDown += finger => events.Add($"{finger.Id} down {finger.Position}");
        Touch.FingerUp += finger => events.Add($"{finger.Id} up {finger.Position}");

        RunSteps(
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN, Thumb, 0.5f, 0.5f),
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN, IndexFinger, 0, 1),
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_MOTION, Thumb, 1, 0),
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_UP, Thumb, 1, 0),
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN, MiddleFinger, 0.5f, 0.5f),
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_CANCELED, IndexFinger, 0, 1));

        // The middle finger is still down when the game quits, which ends its touch.
        Assert.Equal(
            [
                $"1 down {center}", $"2 down {lowerLeft}", $"1 up {upperRight}",
                $"1 down {center}", $"2 up {lowerLeft}", $"1 up {center}",
            ],
            events);
    }

    [Fact]
    public void TheEscapeKeyIsReported()
    {
        var keys = new List<Key>();
        HostInput.KeyPressed += keys.Add;

        RunSteps(() => PushPress(SDL_Keycode.SDLK_ESCAPE));

        Assert.Equal([Key.Escape], keys);
    }

    [Fact]
    public void TheDeviceReportsItsHardware()
    {
        RunSteps(() => Assert.True(Device.Displays.Count > 0));

        Assert.Equal(Environment.ProcessorCount, Device.Processor.Count);
        Assert.True(Device.MemoryMegabytes > 100);
        Assert.NotEmpty(Device.Graphics.Name);

        // The level is negative if there is no battery.
        Assert.InRange(Device.Battery.Level, -1, 1);
        Assert.Empty(Device.Controllers.Joysticks);
    }

    [Fact]
    public void OnlyTheLeftMouseButtonAndTheWheelAreReported()
    {
        var events = new List<string>();
        var wheelTurn = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, x = 1, y = 2 };
        Touch.FingerDown += _ => events.Add("down");
        Touch.WheelTurned += turn => events.Add($"wheel {turn}");

        RunSteps(
            () => PushPress(SDLButton.SDL_BUTTON_RIGHT),
            () => PushEvent(new SDL_Event { wheel = wheelTurn }),
            () => PushPress(SDLButton.SDL_BUTTON_LEFT),
            WaitOneFrame);

        Assert.Equal([$"wheel {new Vector2(1, 2)}", "down"], events);
    }

    [Fact]
    public void AMouseDragContinuesOutsideTheWindowUntilTheFocusIsLost()
    {
        var events = new List<string>();
        Touch.FingerDown += _ => events.Add("down");
        Touch.FingerUp += finger => events.Add(finger.IsCanceled ? "cancelled" : "up");

        RunSteps(
            () => PushPress(SDLButton.SDL_BUTTON_LEFT),
            () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE }),
            () => events.Add("outside"),
            () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST }),
            () => events.Add("next frame"));

        Assert.Equal(["down", "outside", "cancelled", "next frame"], events);
    }

    /// <summary>On a slow machine, the touch and the loss of focus may both arrive between two frames.</summary>
    [Fact]
    public void AFingerThatArrivesWithTheLossOfFocusIsIgnored()
    {
        var events = new List<string>();
        Touch.FingerDown += _ => events.Add("down");
        Touch.FingerUp += finger => events.Add(finger.IsCanceled ? "cancelled" : "up");
        const ulong Finger = 700;
        SDL_Window* otherWindow = null;

        RunSteps(
            WaitOneFrame,
            () =>
            {
                PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_ENTER });
                PushFinger(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger, 0.5f, 0.5f);
                otherWindow = SDL_CreateWindow("another program that takes the focus", 100, 100, 0);
            },
            () => PushFinger(SDL_EventType.SDL_EVENT_FINGER_UP, Finger, 0.5f, 0.5f),
            () => events.Add("next frame"),
            () => SDL_DestroyWindow(otherWindow));

        Assert.Equal(["next frame"], events);
    }

    [Fact]
    public void AButtonIsEnlargedOnlyUntilTheMouseLeavesTheWindow()
    {
        Button button = null!;
        var scaleUnderMouse = 0f;
        var scaleAfterwards = 0f;
        var waitForAnimation = Enumerable.Repeat<Action>(WaitOneFrame, 30);
        var moveToWindowCenter = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 270, y = 480 };
        RunSteps([
            () => Ui.Canvas("menu").Children(Ui.Button("Yes", new BoxStyle("")).Size(200, 200).StoreIn(out button)).AddToScene(),
            () => PushEvent(new SDL_Event { motion = moveToWindowCenter }),
            .. waitForAnimation,
            () => scaleUnderMouse = GetScale(),
            () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE }),
            .. waitForAnimation,
            () => scaleAfterwards = GetScale(),
        ]);

        Assert.Equal(1.05f, scaleUnderMouse, 2);
        Assert.Equal(1, scaleAfterwards, 2);

        float GetScale() => button.Object.Get<GraphicGroup>()!.VisualScale.Y;
    }

    /// <summary>
    /// The mouse position is measured from the upper-left corner, in units of two pixels. The screen position is measured from the
    /// lower-left corner, in pixels.
    /// </summary>
    [Fact]
    public void MousePositionsAreCorrectOnAHighDensityDisplay() =>
        Assert.Equal(new Vector2(270, 1440), new Viewport(1080, 1920, Density: 2).MouseToScreen(135, 240));

    [Fact]
    public void TheLaunchLinkIsAvailableInTheFirstFrame()
    {
        var link = new Uri("orchado:shop");
        DeepLinks.HandleLink(link);
        Uri? launchLink = null;
        RunSteps(() => launchLink = DeepLinks.LaunchLink);
        Assert.Equal(link, launchLink);
    }

    [Fact]
    public void TheFrameIsDrawnAgainAfterAGraphicsDeviceReset()
    {
        using var windows = SDL_GetWindows()!;
        var window = windows[0];
        var colorBeforeReset = "";
        var colorAfterReset = "";
        RunSteps(
            () => Ui.Canvas("page").Children(Ui.Box("colour", new BoxStyle("") { Color = Color.Parse("#ff8000") }).Fill()).AddToScene(),
            WaitOneFrame,
            () => colorBeforeReset = ReadMiddleColor(window),
            () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET }),
            WaitOneFrame,
            () => colorAfterReset = ReadMiddleColor(window));

        Assert.Equal("#ff8000", colorBeforeReset);
        Assert.Equal("#ff8000", colorAfterReset);
    }

    /// <summary>Many laptops lower the refresh rate while they run on battery.</summary>
    [Fact]
    public void FramesAreSynchronisedAgainWhenTheRefreshRateChanges()
    {
        using var windows = SDL_GetWindows()!;
        var renderer = SDL_GetRenderer(windows[0]);
        var refreshesPerFrame = 0;
        RunSteps(
            WaitOneFrame,
            () => SDL_SetRenderVSync(renderer, 0),
            () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED }),
            WaitOneFrame,
            () => refreshesPerFrame = ReadRefreshesPerFrame(renderer));

        Assert.Equal(1, refreshesPerFrame);
    }

    [Fact]
    public void HidingTheWindowPausesTheGameOnce()
    {
        var runner = RunSteps(WaitOneFrame, HideWindowBriefly, WaitOneFrame);
        Assert.Equal(["pause", "resume", .. QuitEvents], runner.Events);
    }

    [Fact]
    public void SoundsArePlayedAfterTheWindowWasHidden()
    {
        var soundAfterwards = Path.Combine(_folder.FullName, "after.raw");
        var bell = AudioClip.FromSamples("bell", [.. Enumerable.Repeat(0.5f, 48_000)]);

        // This driver writes all sound to a file instead of playing it.
        SetHint(SDL_HINT_AUDIO_DRIVER, "disk");
        SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, Path.Combine(_folder.FullName, "before.raw"));

        RunSteps(
            WaitOneFrame,
            () =>
            {
                // SDL writes the sound to this file only if the sound output is closed and reopened.
                SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, soundAfterwards);
                HideWindowBriefly();
            },
            () => SceneObject.Create("bell").Add<AudioSource>().PlayOnce(bell),

            // SDL requests the sound on another thread.
            () => Thread.Sleep(300));

        _sound.Dispose();
        Assert.Contains(File.ReadAllBytes(soundAfterwards), static sampleByte => sampleByte != 0);
    }

    [Fact]
    public void AStalledSoundOutputIsOpenedAgain()
    {
        var stalledOutput = Path.Combine(_folder.FullName, "stalled.raw");
        var reopenedOutput = Path.Combine(_folder.FullName, "reopened.raw");

        // This driver writes all sound to a file. At a hundredth of its normal speed, it hardly ever requests samples.
        SetHint(SDL_HINT_AUDIO_DRIVER, "disk");
        SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, stalledOutput);
        SetHint(SDL_HINT_AUDIO_DISK_TIMESCALE, "100");

        const int MaxFrames = 400;
        RunSteps([.. Enumerable.Repeat(WaitForReopening, MaxFrames)]);

        Assert.True(File.Exists(reopenedOutput));

        void WaitForReopening()
        {
            if (File.Exists(reopenedOutput))
            {
                _host.RequestQuit();
            }
            else if (File.Exists(stalledOutput))
            {
                // The new settings apply as soon as the output is opened again.
                SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, reopenedOutput);
                SetHint(SDL_HINT_AUDIO_DISK_TIMESCALE, "1");
            }

            Thread.Sleep(50);
        }
    }

    [Fact]
    public void AHangingSoundSystemDelaysNeitherStartNorExit()
    {
        var socketPath = Path.Combine(_folder.FullName, "server");
        using var silentServer = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        silentServer.Bind(new UnixDomainSocketEndPoint(socketPath));
        silentServer.Listen();
        SetHint(SDL_HINT_AUDIO_DRIVER, "pulseaudio");
        SDL_setenv_unsafe("PULSE_SERVER", $"unix:{socketPath}", 1);
        SDL_setenv_unsafe("PULSE_COOKIE", Path.Combine(_folder.FullName, "cookie"), 1);
        var stopwatch = Stopwatch.StartNew();

        RunSteps();
        _sound.Dispose();

        Assert.InRange(stopwatch.Elapsed, TimeSpan.Zero, TimeSpan.FromSeconds(15));
    }

    [Fact]
    public void ATextFieldReceivesKeysTextAndCompositionsWhileItHasTheFocus()
    {
        const SDL_Keymod AltGr = SDL_Keymod.SDL_KMOD_LCTRL | SDL_Keymod.SDL_KMOD_RALT;
        var field = new TextRecorder();
        RunSteps(
            () => PushText("before"),
            () =>
            {
                var box = Ui.Box("field", new BoxStyle("")).Size(100, 100).With(field);
                Ui.Canvas("page").Children(box).AddToScene();
                Focus.MoveTo(field);
            },
            WaitOneFrame,
            () => PushComposition("のう", 1),
            () => PushText("農"),
            () => PushPress(SDL_Keycode.SDLK_V, SDL_Keymod.SDL_KMOD_LCTRL),

            // AltGr types characters, so this is not a shortcut.
            () => PushPress(SDL_Keycode.SDLK_V, AltGr),
            () => PushPress(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_LSHIFT),
            () => field.Object.Destroy(),
            WaitOneFrame,
            () => PushText("after"));

        Assert.Equal(
            ["composed のう 1", "typed 農", $"{new KeyPress(Key.Paste, ByWord: true)}", $"{new KeyPress(Key.Left, WithShift: true)}"],
            field.Events);
    }

    [Fact]
    public void TheClipboardReturnsCopiedText()
    {
        var pasted = "";
        RunSteps(() => Clipboard.Text = "äpfel\n農", () => pasted = Clipboard.Text);
        Assert.Equal("äpfel\n農", pasted);
    }

    [Fact]
    public void TheGameRunsWhileTheWindowIsResized()
    {
        const int DuringResize = 1;
        var redrawRequest = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED, data1 = DuringResize };
        var framesWhileResizing = 0;
        RunSteps(
            () => _host.RunOnMainThread(() =>
            {
                // Some systems block the frame loop while the player resizes the window, and only request that it is redrawn.
                var firstFrame = Time.Frame;
                PushEvent(new SDL_Event { window = redrawRequest });
                framesWhileResizing = Time.Frame - firstFrame;
            }),
            WaitOneFrame,
            WaitOneFrame);

        Assert.Equal(1, framesWhileResizing);
    }

    /// <param name="delay">
    /// How long after an update the machine falls asleep, in milliseconds. After a few milliseconds, the game waits for the next frame.
    /// </param>
    /// <param name="isHiddenOnWaking">Whether the window is hidden when the machine wakes up, as on a locked screen.</param>
    [Theory]
    [InlineData(0, false)]
    [InlineData(5, false)]
    [InlineData(0, true)]
    public void SleepingPausesTheGameFromTheMomentTheMachineFellAsleep(int delay, bool isHiddenOnWaking)
    {
        var sleepTime = DateTime.MinValue;
        var sleep = new Thread(() =>
        {
            Thread.Sleep(delay);

            // When a machine wakes up, the clock has jumped.
            sleepTime = Clock.UtcNow;
            Clock.Source = new ShiftedClock(TimeSpan.FromHours(8));
        });
        var runner = RunSteps(
            WaitOneFrame,
            () =>
            {
                sleep.Start();
                if (delay == 0)
                {
                    sleep.Join();
                }

                if (isHiddenOnWaking)
                {
                    HideWindowBriefly();
                }
            },
            sleep.Join,
            WaitOneFrame);

        string[] sleepEvents = ["pause", "resume"];
        Assert.Equal([.. sleepEvents, .. isHiddenOnWaking ? sleepEvents : [], .. QuitEvents], runner.Events);
        Assert.Equal(sleepTime, runner.FirstPauseTime, TimeSpan.FromSeconds(5));
    }

    [Fact]
    public void HidingTheWindowPausesAnOverlayToo()
    {
        var overlayEvents = new List<string>();
        var runner = RunSteps(
            () => Overlay.Show(overlay =>
            {
                var overlayRunner = new StepRunner([HideWindowBriefly, WaitOneFrame, () => overlay.Close()]);
                overlayEvents = overlayRunner.Events;
                return Ui.Box("advertisement").With(overlayRunner);
            }),
            WaitOneFrame,
            WaitOneFrame);

        Assert.Equal(["pause", "resume", "destroyed"], overlayEvents);
        Assert.Equal(["pause", "resume", .. QuitEvents], runner.Events);
    }

    [Fact]
    public void ClosingTheWindowPausesQuitsAndDestroysOnce()
    {
        var runner = RunSteps(WaitOneFrame);

        Assert.Equal(QuitEvents, runner.Events);
    }

    [Fact]
    public void EverythingIsSavedBeforeTheSystemEndsTheSession()
    {
        var isSaved = false;
        var windowSizeFile = Path.Combine(_folder.FullName, "window");
        var runner = RunSteps(() => _host.RunOnMainThread(() =>
        {
            Preferences.SetText("farm", "thirty tomatoes");
            _host.QuitGame();
            isSaved = Preferences.LastSaveSucceeded && File.Exists(windowSizeFile);
        }));

        Assert.True(isSaved);
        Assert.Equal(QuitEvents, runner.Events);
    }

    /// <summary>Windows reports the end of the session while SDL waits for an event, and SDL creates no event for it.</summary>
    [Fact]
    public void TheProgramEndsWithTheSessionWhileTheWindowIsHidden()
    {
        using var windows = SDL_GetWindows()!;
        var window = windows[0];
        using var hasEnded = new ManualResetEventSlim();
        var hasEndedInTime = false;
        _hostOfEndingSession = _host;
        var system = new Thread(() =>
        {
            Thread.Sleep(100);
            SDL_RunOnMainThread(&EndSession, 0, wait_complete: false);
            hasEndedInTime = hasEnded.Wait(TimeSpan.FromSeconds(10));

            // Any event ends a program that is still waiting, so that the test does not hang.
            PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER });
        });
        RunSteps(() =>
        {
            SDL_HideWindow(window);
            system.Start();
        });
        hasEnded.Set();
        system.Join();

        Assert.True(hasEndedInTime);
    }

    [Fact]
    public void AnErrorOnAnotherThreadIsThrownAfterTheGameHasQuit()
    {
        var failingThread = new Thread(() => _host.ThrowOnMainThread(new TimeoutException("lost")));
        var error = Assert.Throws<TimeoutException>(() => RunSteps(failingThread.Start, failingThread.Join));

        Assert.Equal("lost", error.Message);
        Assert.Equal(QuitEvents, StepRunner.LastCreated!.Events);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void EndSession(nint state) => _hostOfEndingSession!.HandleSessionEnd();

    /// <summary>Sets an SDL hint, even if the environment of the tests sets another value.</summary>
    private static void SetHint(ReadOnlySpan<byte> hint, string value) =>
        SDL_SetHintWithPriority(hint, value, SDL_HintPriority.SDL_HINT_OVERRIDE);

    private static void PushFinger(SDL_EventType type, ulong finger, float x, float y)
    {
        var touch = new SDL_TouchFingerEvent { type = type, touchID = (SDL_TouchID)1, fingerID = (SDL_FingerID)finger, x = x, y = y };
        PushEvent(new SDL_Event { tfinger = touch });
    }

    private static void PushPress(SDLButton button)
    {
        var press = new SDL_MouseButtonEvent { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = (byte)button };
        PushEvent(new SDL_Event { button = press });
    }

    /// <summary>Returns the colour in the middle of the window as hexadecimal RGB.</summary>
    private static string ReadMiddleColor(SDL_Window* window)
    {
        var surface = SDL_RenderReadPixels(SDL_GetRenderer(window), null);
        byte red, green, blue, alpha;
        SDL_ReadSurfacePixel(surface, surface->w / 2, surface->h / 2, &red, &green, &blue, &alpha);
        SDL_DestroySurface(surface);
        return $"#{red:x2}{green:x2}{blue:x2}";
    }

    /// <summary>Returns the number of refreshes that each frame waits for, or 0 without vertical sync.</summary>
    private static int ReadRefreshesPerFrame(SDL_Renderer* renderer)
    {
        int refreshesPerFrame;
        SDL_GetRenderVSync(renderer, &refreshesPerFrame);
        return refreshesPerFrame;
    }

    private static void PushText(string text) =>
        PushEvent(new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = Utf8(text) } });

    private static void PushComposition(string text, int caret)
    {
        var composition = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = Utf8(text), start = caret };
        PushEvent(new SDL_Event { edit = composition });
    }

    private static void PushPress(SDL_Keycode key, SDL_Keymod modifiers = default) =>
        PushEvent(new SDL_Event { key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = key, mod = modifiers } });

    /// <summary>Returns the text as an unmanaged string. Tests never free it, because SDL reads it later.</summary>
    private static byte* Utf8(string text) => (byte*)System.Runtime.InteropServices.Marshal.StringToCoTaskMemUTF8(text);

    /// <summary>
    /// Hides the window for 0.1 seconds, during which the clock advances by eight hours. The game must not mistake this for sleep.
    /// </summary>
    private void HideWindowBriefly()
    {
        using var windows = SDL_GetWindows()!;
        var window = windows[0];
        SDL_HideWindow(window);
        new Thread(() =>
        {
            Thread.Sleep(100);
            Clock.Source = new ShiftedClock(TimeSpan.FromHours(8));
            _host.RunOnMainThread(() => SDL_ShowWindow(window));
        }).Start();
    }

    private static void PushEvent(SDL_Event sdlEvent) => SDL_PushEvent(&sdlEvent);

    /// <summary>A step that only waits for the next frame.</summary>
    private static void WaitOneFrame()
    {
    }

    /// <summary>Runs the game with one step in each frame, and then closes the window.</summary>
    private StepRunner RunSteps(params Action[] steps)
    {
        var runner = new StepRunner([.. steps, () => PushEvent(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT })]);
        _host.Run(() => SceneObject.Create("witness").Add(runner), () => { });
        return runner;
    }

    /// <summary>Runs one step in each frame and records lifecycle events.</summary>
    private sealed class StepRunner(Queue<Action> steps) : Component
    {
        public StepRunner(Action[] steps)
            : this(new Queue<Action>(steps))
        {
            LastCreated = this;
        }

        public static StepRunner? LastCreated { get; private set; }

        public List<string> Events { get; } = [];

        protected override void OnUpdate()
        {
            if (steps.TryDequeue(out var step))
            {
                step();
            }
        }

        /// <summary>The time of the first pause.</summary>
        public DateTime FirstPauseTime { get; private set; }

        protected override void OnPause(bool paused)
        {
            if (Events.Count == 0)
            {
                FirstPauseTime = Clock.UtcNow;
            }

            Events.Add(paused ? "pause" : "resume");
        }

        protected override void OnQuit() => Events.Add("quit");

        protected override void OnDestroyed() => Events.Add("destroyed");
    }

    /// <summary>Receives text input and records it.</summary>
    private sealed class TextRecorder : Component, ITextReceiver
    {
        public List<string> Events { get; } = [];

        public Rect CaretArea => default;

        public int FocusStopCount => 1;

        public Rect GetFocusArea(int stop) => default;

        public bool OnKey(KeyPress press, int stop)
        {
            Events.Add($"{press}");
            return true;
        }

        public void OnText(string text) => Events.Add($"typed {text}");

        public void OnComposition(string text, int caret) => Events.Add($"composed {text} {caret}");
    }

    /// <summary>A clock that is ahead of the system clock by the given time.</summary>
    private sealed class ShiftedClock(TimeSpan offset) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + offset;
    }
}
