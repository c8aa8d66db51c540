using System.Diagnostics;
using System.Net.Sockets;
using System.Numerics;
using Nexo;
using SDL;
using Xunit;
using static SDL.SDL3;

namespace Orchado.Tests;

/// <summary>Plays a scene in a window that nobody sees, with events as a window system sends them.</summary>
public sealed unsafe class DesktopHostTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-");
    private readonly VideoSystem _video;
    private readonly GameWindow _window;
    private readonly SoundOutput _sound = new();
    private readonly DesktopHost _host;

    public DesktopHostTests()
    {
        ProcessState.Reset();
        Set(SDL_HINT_VIDEO_DRIVER, "dummy");
        Set(SDL_HINT_AUDIO_DRIVER, "dummy");
        _video = new VideoSystem();
        _window = new GameWindow(new WindowShape(540, 960));
        _host = new DesktopHost(_folder.FullName, _window, _sound);
    }

    public void Dispose()
    {
        _sound.Dispose();
        _window.Dispose();
        _video.Dispose();
        ProcessState.Reset();
        _folder.Delete(true);
    }

    [Fact]
    public void NumbersFingersAndPlacesThemInTheView()
    {
        var seen = new List<string>();
        Touch.FingerDown += finger => seen.Add($"{finger.Id} down {finger.Position}");
        Touch.FingerUp += finger => seen.Add($"{finger.Id} up {finger.Position}");

        Play(
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 700, 0.5f, 0.5f),
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 900, 0, 1),
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_MOTION, 700, 1, 0),
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 700, 1, 0),
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 800, 0.5f, 0.5f),
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_CANCELED, 900, 0, 1));

        Assert.Equal(
            [
                $"1 down {new Vector2(540, 960)}", $"2 down {Vector2.Zero}", $"1 up {new Vector2(1080, 1920)}",
                $"1 down {new Vector2(540, 960)}", $"2 up {Vector2.Zero}", $"1 up {new Vector2(540, 960)}",
            ],
            seen);
    }

    [Fact]
    public void EscapeIsTheBackKey()
    {
        var keys = new List<Key>();
        HostInput.KeyPressed += keys.Add;

        Play(() => Press(SDL_Keycode.SDLK_ESCAPE));

        Assert.Equal([Key.Back], keys);
    }

    [Fact]
    public void TellsWhatTheMachineIsMadeOf()
    {
        Play(() => Assert.True(Device.Displays.Count > 0));

        Assert.Equal(Environment.ProcessorCount, Device.Processor.Count);
        Assert.True(Device.MemoryMegabytes > 100);
        Assert.NotEmpty(Device.Graphics.Name);
        Assert.InRange(Device.Battery.Level, -1, 1);
        Assert.Empty(Device.Controllers.Joysticks);
    }

    [Fact]
    public void AMouseActsWithItsLeftButtonAndItsWheelAndLetsGoWithTheFocus()
    {
        var seen = new List<string>();
        Touch.FingerDown += _ => seen.Add("down");
        Touch.FingerUp += finger => seen.Add(finger.IsCanceled ? "lost" : "up");
        Touch.WheelTurned += turn => seen.Add($"wheel {turn}");

        Play(
            () => Press(SDLButton.SDL_BUTTON_RIGHT),
            () => Push(new SDL_Event { wheel = new SDL_MouseWheelEvent { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, x = 1, y = 2 } }),
            () => Press(SDLButton.SDL_BUTTON_LEFT),

            // Who drags something may get beyond the edge, and come back.
            () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE }),
            () => seen.Add("outside"),
            () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST }),
            () => seen.Add("next"));

        Assert.Equal([$"wheel {new Vector2(1, 2)}", "down", "outside", "lost", "next"], seen);
    }

    /// <summary>On a slow machine all of it happens between two frames.</summary>
    [Fact]
    public void AFingerThatComesAsTheFocusGoesIsLetGo()
    {
        var seen = new List<string>();
        Touch.FingerDown += _ => seen.Add("down");
        Touch.FingerUp += finger => seen.Add(finger.IsCanceled ? "lost" : "up");
        SDL_Window* other = null;

        Play(
            () => { },
            () =>
            {
                Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_ENTER });
                Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 700, 0.5f, 0.5f);
                other = SDL_CreateWindow("another program", 100, 100, 0);
            },
            () => Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 700, 0.5f, 0.5f),
            () => seen.Add("next"),
            () => SDL_DestroyWindow(other));

        Assert.Equal(["next"], seen);
    }

    [Fact]
    public void AButtonIsLargerOnlyUntilTheMouseHasLeftTheWindow()
    {
        var heights = new List<float>();
        Button button = null!;
        var wait = Enumerable.Repeat<Action>(static () => { }, 30);
        Play([
            () => Ui.Canvas("menu").Children(Ui.Button("Yes", new BoxStyle("")).Size(200, 200).StoreIn(out button)).AddToScene(),
            () => Push(new SDL_Event { motion = new SDL_MouseMotionEvent { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 270, y = 480 } }),
            .. wait,
            () => heights.Add(button.Object.Get<GraphicGroup>()!.VisualScale.Y),
            () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE }),
            .. wait,
            () => heights.Add(button.Object.Get<GraphicGroup>()!.VisualScale.Y),
        ]);
        Assert.Equal([1.05f, 1], heights.Select(static height => MathF.Round(height, 2)));
    }

    [Fact]
    public void AMouseActsWhereItPointsOnADenseDisplayToo() =>
        Assert.Equal(new Vector2(270, 1440), new ViewFit(1080, 1920, Density: 2).MouseToScreen(135, 240));

    [Fact]
    public void TheLinkThatStartsTheGameIsThereFromTheBeginning()
    {
        var link = new Uri("orchado:shop");
        DeepLinks.HandleLink(link);
        Uri? seen = null;
        Play(() => seen = DeepLinks.LaunchLink);
        Assert.Equal(link, seen);
    }

    [Fact]
    public void AfterAResetOfTheGraphicsCardThePictureIsThereAgain()
    {
        using var windows = SDL_GetWindows()!;
        var window = windows[0];
        var before = "";
        var after = "";
        Play(
            () => Ui.Canvas("page").Children(Ui.Box("colour", new BoxStyle("") { Color = Color.Parse("#ff8000") }).Fill()).AddToScene(),
            () => { },
            () => before = MiddleOf(window),
            () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET }),
            () => { },
            () => after = MiddleOf(window));

        Assert.Equal(("#ff8000", "#ff8000"), (before, after));
    }

    [Fact]
    public void AMinimisedGameCountsTheTimeAwayOnceAndSoundsAgain()
    {
        var record = Path.Combine(_folder.FullName, "record.raw");
        Set(SDL_HINT_AUDIO_DRIVER, "disk");
        Set(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, Path.Combine(_folder.FullName, "before.raw"));

        var witness = Play(
            () => { },
            () =>
            {
                // Only loudspeakers that were let go are opened again, and then write here.
                Set(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, record);
                PutAwayForAMoment();
            },
            () => SceneObject.Create("bell").Add<AudioSource>().PlayOnce(AudioClip.FromSamples("bell", [.. Enumerable.Repeat(0.5f, 48_000)])),
            () => Thread.Sleep(300));

        Assert.Equal(["pause", "resume", "pause", "quit", "destroyed"], witness.Seen);
        _sound.Dispose();
        Assert.Contains(File.ReadAllBytes(record), sample => sample != 0);
    }

    [Fact]
    public void LoudspeakersThatFetchNothingAnyMoreAreOpenedAnew()
    {
        var silent = Path.Combine(_folder.FullName, "silent.raw");
        var record = Path.Combine(_folder.FullName, "record.raw");
        Set(SDL_HINT_AUDIO_DRIVER, "disk");
        Set(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, silent);
        Set(SDL_HINT_AUDIO_DISK_TIMESCALE, "100");

        Play([.. Enumerable.Repeat(Listen, 400)]);

        Assert.True(File.Exists(record));

        void Listen()
        {
            if (File.Exists(record))
            {
                _host.RequestQuit();
            }
            else if (File.Exists(silent))
            {
                Set(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, record);
                Set(SDL_HINT_AUDIO_DISK_TIMESCALE, "1");
            }

            Thread.Sleep(50);
        }
    }

    [Fact]
    public void ASoundSystemThatHangsHoldsUpNeitherTheGameNorItsEnd()
    {
        var address = Path.Combine(_folder.FullName, "server");
        using var silentServer = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        silentServer.Bind(new UnixDomainSocketEndPoint(address));
        silentServer.Listen();
        Set(SDL_HINT_AUDIO_DRIVER, "pulseaudio");
        SDL_setenv_unsafe("PULSE_SERVER", $"unix:{address}", 1);
        SDL_setenv_unsafe("PULSE_COOKIE", Path.Combine(_folder.FullName, "cookie"), 1);
        var start = Stopwatch.StartNew();

        Play();
        _sound.Dispose();

        Assert.InRange(start.Elapsed, TimeSpan.Zero, TimeSpan.FromSeconds(15));
    }

    [Fact]
    public void AFieldIsWrittenWithKeysTextAndInputMethods()
    {
        var field = new TextRecorder();
        Play(
            () => Type("a"),
            () => Focus.MoveTo(Ui.Canvas("page").Children(Ui.Box("field", new BoxStyle("")).Size(100, 100).With(field)).AddToScene().GetInChildren<TextRecorder>()!),
            () => { },
            () => Compose("のう", 1),
            () => Type("農"),
            () => Press(SDL_Keycode.SDLK_V, SDL_Keymod.SDL_KMOD_LCTRL),
            () => Press(SDL_Keycode.SDLK_V, SDL_Keymod.SDL_KMOD_LCTRL | SDL_Keymod.SDL_KMOD_RALT),
            () => Press(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_LSHIFT),
            () => field.Object.Destroy(),
            () => { },
            () => Type("z"));

        Assert.Equal(["composed のう 1", "typed 農", $"{new KeyPress(Key.Paste, ByWord: true)}", $"{new KeyPress(Key.Left, WithShift: true)}"], field.Seen);
    }

    [Fact]
    public void WhatIsCopiedCanBePasted()
    {
        var pasted = "";
        Play(() => Clipboard.Text = "äpfel\n農", () => pasted = Clipboard.Text);
        Assert.Equal("äpfel\n農", pasted);
    }

    [Fact]
    public void TheGameGoesOnWhileTheWindowIsResized()
    {
        var frames = 0;
        Play(
            () => _host.RunOnMainThread(() =>
            {
                var before = Time.Frame;
                Push(new SDL_Event { window = new SDL_WindowEvent { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED, data1 = 1 } });
                frames = Time.Frame - before;
            }),
            () => { },
            () => { });

        Assert.Equal(1, frames);
    }

    [Fact]
    public void AMachineThatSleptPausedTheGameWhenItFellAsleep()
    {
        var before = DateTime.MinValue;
        var witness = Play(
            () => { },
            () =>
            {
                before = Clock.UtcNow;
                Clock.Source = new LaterClock(TimeSpan.FromHours(8));
            },
            () => { });

        Assert.Equal(["pause", "resume", "pause", "quit", "destroyed"], witness.Seen);
        Assert.Equal(before, witness.FirstPause, TimeSpan.FromSeconds(5));
    }

    [Fact]
    public void AWindowThatIsAwayStopsWhatCoversTheGameToo()
    {
        var advertisement = new List<string>();
        var witness = Play(
            () => Overlay.Show(overlay =>
            {
                var steps = new Witness([PutAwayForAMoment, () => { }, () => overlay.Close()]);
                advertisement = steps.Seen;
                return Ui.Box("advertisement").With(steps);
            }),
            () => { },
            () => { });

        Assert.Equal(["pause", "resume", "destroyed"], advertisement);
        Assert.Equal(["pause", "resume", "pause", "quit", "destroyed"], witness.Seen);
    }

    [Fact]
    public void ClosingPausesQuitsAndDestroysOnce()
    {
        var witness = Play(() => { });

        Assert.Equal(["pause", "quit", "destroyed"], witness.Seen);
    }

    [Fact]
    public void WhenTheSessionEndsAllIsSavedBeforeTheSystemHearsOfIt()
    {
        var saved = false;
        var witness = Play(() => _host.RunOnMainThread(() =>
        {
            Preferences.SetText("farm", "thirty tomatoes");
            _host.EndGame();
            saved = Preferences.AreSaved && File.Exists(Path.Combine(_folder.FullName, "window"));
        }));

        Assert.True(saved);
        Assert.Equal(["pause", "quit", "destroyed"], witness.Seen);
    }

    [Fact]
    public void AnErrorOfAnotherThreadEndsTheRunAfterTheGameCouldSave()
    {
        var other = new Thread(() => _host.ThrowOnMainThread(new TimeoutException("lost")));
        var error = Assert.Throws<TimeoutException>(() => Play(other.Start, other.Join));

        Assert.Equal("lost", error.Message);
        Assert.Equal(["pause", "quit", "destroyed"], Witness.Last!.Seen);
    }

    /// <summary>Chooses a device, whatever the environment of the tests says.</summary>
    private static void Set(ReadOnlySpan<byte> hint, string value) => SDL_SetHintWithPriority(hint, value, SDL_HintPriority.SDL_HINT_OVERRIDE);

    private static void Finger(SDL_EventType type, ulong finger, float x, float y) =>
        Push(new SDL_Event { tfinger = new SDL_TouchFingerEvent { type = type, touchID = (SDL_TouchID)1, fingerID = (SDL_FingerID)finger, x = x, y = y } });

    private static void Press(SDLButton button) =>
        Push(new SDL_Event { button = new SDL_MouseButtonEvent { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = (byte)button } });

    private static string MiddleOf(SDL_Window* window)
    {
        var picture = SDL_RenderReadPixels(SDL_GetRenderer(window), null);
        byte red, green, blue, alpha;
        SDL_ReadSurfacePixel(picture, picture->w / 2, picture->h / 2, &red, &green, &blue, &alpha);
        SDL_DestroySurface(picture);
        return $"#{red:x2}{green:x2}{blue:x2}";
    }

    private static void Type(string text) =>
        Push(new SDL_Event { text = new SDL_TextInputEvent { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = Utf8(text) } });

    private static void Compose(string text, int caret) =>
        Push(new SDL_Event { edit = new SDL_TextEditingEvent { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = Utf8(text), start = caret } });

    private static void Press(SDL_Keycode key, SDL_Keymod held = default) =>
        Push(new SDL_Event { key = new SDL_KeyboardEvent { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = key, mod = held } });

    private static byte* Utf8(string text) => (byte*)System.Runtime.InteropServices.Marshal.StringToCoTaskMemUTF8(text);

    /// <summary>A moment for the test, and eight hours by the clock.</summary>
    private void PutAwayForAMoment()
    {
        using var windows = SDL_GetWindows()!;
        var window = windows[0];
        SDL_HideWindow(window);
        new Thread(() =>
        {
            Thread.Sleep(100);
            Clock.Source = new LaterClock(TimeSpan.FromHours(8));
            _host.RunOnMainThread(() => SDL_ShowWindow(window));
        }).Start();
    }

    private static void Push(SDL_Event happened) => SDL_PushEvent(&happened);

    /// <summary>Runs one step a frame, and then closes the window.</summary>
    private Witness Play(params Action[] steps)
    {
        var witness = new Witness([.. steps, () => Push(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT })]);
        _host.Run(() => SceneObject.Create("witness").Add(witness), () => { });
        return witness;
    }

    private sealed class Witness(Queue<Action> steps) : Component
    {
        public Witness(Action[] steps)
            : this(new Queue<Action>(steps))
        {
            Last = this;
        }

        public static Witness? Last { get; private set; }

        public List<string> Seen { get; } = [];

        protected override void OnUpdate()
        {
            if (steps.TryDequeue(out var step))
            {
                step();
            }
        }

        public DateTime FirstPause { get; private set; }

        protected override void OnPause(bool paused)
        {
            FirstPause = Seen.Count == 0 ? Clock.UtcNow : FirstPause;
            Seen.Add(paused ? "pause" : "resume");
        }

        protected override void OnQuit() => Seen.Add("quit");

        protected override void OnDestroyed() => Seen.Add("destroyed");
    }

    /// <summary>Takes text and tells what has come.</summary>
    private sealed class TextRecorder : Component, ITextReceiver
    {
        public List<string> Seen { get; } = [];

        public Rect CaretArea => default;

        public int FocusStopCount => 1;

        public Rect GetFocusArea(int stop) => default;

        public bool OnKey(KeyPress press, int stop)
        {
            Seen.Add($"{press}");
            return true;
        }

        public void OnText(string text) => Seen.Add($"typed {text}");

        public void OnComposition(string text, int caret) => Seen.Add($"composed {text} {caret}");
    }

    private sealed class LaterClock(TimeSpan by) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + by;
    }
}
