using System.Globalization;
using System.Numerics;

namespace Nexo;

/// <summary>Runs the engine without a window. The caller runs frames, simulates input and renders images.</summary>
public sealed class HeadlessHost : IGameHost, IDisposable
{
    /// <summary>The number of frames between the press and the release of a simulated tap.</summary>
    private const int PressFrameCount = 3;
    private readonly ManualClock _clock = new();
    private readonly bool _ownsFolder;

    /// <summary>Resets the state of the whole process and starts the engine with the given first scene, or with an empty scene.</summary>
    /// <remarks>Requests do not reach a real network unless <see cref="SharedHttp.Handler"/> is replaced afterwards.</remarks>
    public HeadlessHost(Action? buildFirstScene = null, string? dataFolder = null, int seed = 1)
    {
        StaticState.Reset();
        Clock.Source = _clock;
        Device.Culture = CultureInfo.GetCultureInfo("en-US");
        GameRandom.Source = new Random(seed);
        SharedHttp.Handler = new BlockedNetworkHandler();
        _ownsFolder = dataFolder == null;
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("orchado-").FullName;
        GameLoop.Start(this, buildFirstScene ?? (static () => { }));
    }

    public string DataFolder { get; }

    public string PicturesFolder => Path.Combine(DataFolder, "pictures");

    public SimulatedHardware Hardware { get; } = new();

    IHardware IGameHost.Hardware => Hardware;

    /// <summary>The duration of one frame, in seconds.</summary>
    public double FrameDuration { get; set; } = 1 / 60.0;

    public bool HasQuit { get; private set; }

    public string ClipboardText { get; set; } = "";

    public List<Uri> OpenedLinks { get; } = [];

    public List<string> ShownFiles { get; } = [];

    /// <summary>The desktop notifications that were shown. Call <c>OnClicked</c> to simulate a click on a notification.</summary>
    public List<(string Title, string Text, Action OnClicked)> Notifications { get; } = [];

    /// <summary>The simulated time. Frames and <see cref="PauseFor"/> advance the clock.</summary>
    public DateTimeOffset Now
    {
        get => _clock.Now;
        set => _clock.Now = value;
    }

    public void RunFrames(int count = 1)
    {
        for (var i = 0; i < count && !HasQuit; i++)
        {
            _clock.Now += TimeSpan.FromSeconds(FrameDuration);
            GameLoop.RunFrame(FrameDuration);
        }
    }

    /// <summary>Runs frames until the given game time has passed.</summary>
    public void Run(double seconds)
    {
        // The tolerance avoids an additional frame because of rounding errors.
        var frames = Math.Ceiling((seconds / FrameDuration) - 1e-6);
        RunFrames((int)frames);
    }

    /// <summary>Pauses the game, advances the clock and resumes the game, as if the player had minimised the window.</summary>
    public void PauseFor(TimeSpan duration)
    {
        GameLoop.Pause();
        _clock.Now += duration;
        GameLoop.Resume();
    }

    public void Press(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerDown, pointer, point));

    public void Move(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerMoved, pointer, point));

    public void Release(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerUp, pointer, point));

    /// <summary>Presses and releases at a point, and runs a few frames in between.</summary>
    public void Tap(Vector2 point)
    {
        Press(point);
        RunFrames(PressFrameCount);
        Release(point);
        RunFrames(HostInput.FramesUntilResponse);
    }

    /// <summary>Taps the centre of a scene object or UI element.</summary>
    public void Tap(SceneObject target)
    {
        var transform = target.Get<UiTransform>();
        var center = transform != null
            ? transform.ToScreen(transform.Area).Center
            : Camera.Main.WorldToScreen(Vector2.Transform(Vector2.Zero, target.WorldMatrix));
        Tap(center);
    }

    /// <summary>Presses keys one after another.</summary>
    public void PressKeys(params ReadOnlySpan<KeyPress> keys)
    {
        foreach (var key in keys)
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: key));
            RunFrames(HostInput.FramesUntilResponse);
        }
    }

    /// <summary>Types text into the focused text field.</summary>
    public void Type(string text)
    {
        HostInput.Add(new InputEvent(InputKind.Text, Text: text));
        RunFrames(HostInput.FramesUntilResponse);
    }

    /// <summary>Simulates text that an input method is still composing.</summary>
    public void Compose(string text, int caret = 0)
    {
        HostInput.Add(new InputEvent(InputKind.Composition, Text: text, Caret: caret));
        RunFrames(HostInput.FramesUntilResponse);
    }

    /// <summary>Drags from one point to another.</summary>
    public void Drag(Vector2 from, Vector2 to, double seconds = 0.3)
    {
        // The first movement only starts the drag, and the second one moves the dragged element.
        const int MinMoveCount = 2;
        Press(from);
        RunFrames();
        var frameCount = Math.Max(MinMoveCount, (int)(seconds / FrameDuration));
        for (var i = 1; i <= frameCount; i++)
        {
            var progress = i / (float)frameCount;
            Move(Vector2.Lerp(from, to, progress));
            RunFrames();
        }

        Release(to);
        RunFrames(HostInput.FramesUntilResponse);
    }

    /// <summary>Returns an image of the current frame, as a window of the given size would show it.</summary>
    public Texture RenderImage(int width = Screen.Width, int height = Screen.Height)
    {
        var image = new Texture(width, height);
        var previousWindow = Rendering.Window;
        var previousScale = Rendering.PixelScale;

        Rendering.SetWindow(width, height);
        SkiaPainter.Paint(Rendering.DrawList, image);
        Rendering.SetWindow(previousWindow, previousScale);
        return image;
    }

    /// <summary>Saves an image of the current frame as a PNG file.</summary>
    public void SaveImage(string path, int width = Screen.Width, int height = Screen.Height) =>
        File.WriteAllBytes(path, RenderImage(width, height).ToPng());

    public bool OpenLink(Uri link)
    {
        OpenedLinks.Add(link);
        return true;
    }

    public void ShowFile(string path) => ShownFiles.Add(path);

    public void ShowNotification(string title, string text, Action onClicked) => Notifications.Add((title, text, onClicked));

    public void Minimize() => GameLoop.Pause();

    public void RequestQuit() => HasQuit = true;

    /// <summary>Quits the engine, as if the player had closed the window, and deletes the temporary data folder.</summary>
    public void Dispose()
    {
        GameLoop.Quit();
        if (_ownsFolder)
        {
            DeleteDataFolder();
        }
    }

    private void DeleteDataFolder()
    {
        const int MaxRetryCount = 100;
        for (var retryCount = 0; Directory.Exists(DataFolder); retryCount++)
        {
            try
            {
                Directory.Delete(DataFolder, recursive: true);
            }
            catch (IOException) when (retryCount < MaxRetryCount)
            {
                // Another thread may still be writing to a file.
                Thread.Sleep(20);
            }
        }
    }
}
