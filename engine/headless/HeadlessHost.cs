using System.Globalization;
using System.Numerics;

namespace Nexo;

/// <summary>Runs the engine without a window: the caller moves the clock, touches the screen and asks for pictures.</summary>
public sealed class HeadlessHost : IHost, IDisposable
{
    private readonly MovableClock _clock = new();
    private readonly bool _ownsFolder;

    /// <summary>
    /// Brings the whole process back to its start and runs an empty first scene, or the given one. Nothing goes out to a real network
    /// unless <see cref="WebGateway.Handler"/> is told so.
    /// </summary>
    public HeadlessHost(Action? firstScene = null, string? dataFolder = null, int seed = 1)
    {
        ProcessState.Reset();
        Clock.Source = _clock;
        Device.Culture = CultureInfo.GetCultureInfo("en-US");
        GameRandom.Source = new Random(seed);
        WebGateway.Handler = new BlockedNetworkHandler();
        _ownsFolder = dataFolder == null;
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("orchado-").FullName;
        GameLoop.Start(this, firstScene ?? (static () => { }));
    }

    public string DataFolder { get; }

    public string PicturesFolder => Path.Combine(DataFolder, "pictures");

    public FixedMachine Machine { get; } = new();

    IMachine IHost.Machine => Machine;

    /// <summary>Seconds that one frame takes.</summary>
    public double Step { get; set; } = 1 / 60.0;

    public bool HasQuit { get; private set; }

    public string ClipboardText { get; set; } = "";

    public List<Uri> OpenedLinks { get; } = [];

    public List<string> ShownFiles { get; } = [];

    /// <summary>What was shown on the desktop, and how the player answers it.</summary>
    public List<(string Title, string Text, Action Answer)> Notices { get; } = [];

    /// <summary>The wall clock; it moves with the frames, and by <see cref="Sleep"/>.</summary>
    public DateTimeOffset Now
    {
        get => _clock.Now;
        set => _clock.Now = value;
    }

    public void Frame(int count = 1)
    {
        for (var i = 0; i < count && !HasQuit; i++)
        {
            _clock.Now += TimeSpan.FromSeconds(Step);
            GameLoop.RunFrame(Step);
        }
    }

    /// <summary>Plays for that many seconds of game time.</summary>
    public void Run(double seconds) => Frame((int)Math.Ceiling((seconds / Step) - 1e-6));

    /// <summary>Pauses, lets time pass, and resumes, as when the player puts the game away.</summary>
    public void Sleep(TimeSpan away)
    {
        GameLoop.Pause();
        _clock.Now += away;
        GameLoop.Resume();
    }

    public void Press(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerDown, pointer, point));

    public void Move(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerMoved, pointer, point));

    public void Release(Vector2 point, int pointer = 0) => HostInput.Add(new InputEvent(InputKind.PointerUp, pointer, point));

    /// <summary>Presses and releases at a point, with frames between as at a real screen.</summary>
    public void Tap(Vector2 point)
    {
        Press(point);
        Frame(3);
        Release(point);
        Frame(2);
    }

    /// <summary>Taps the middle of an object, in the world or in the interface.</summary>
    public void Tap(SceneObject target)
    {
        Tap(target.Get<Rectangle>() is { } part ? part.OnScreen(part.Area).Center : Camera.Main.WorldToScreen(Vector2.Transform(Vector2.Zero, target.World)));
    }

    /// <summary>Presses keys one after another.</summary>
    public void PressKeys(params ReadOnlySpan<KeyPress> keys)
    {
        foreach (var key in keys)
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: key));
            Frame(2);
        }
    }

    /// <summary>Types a text into what has the focus.</summary>
    public void Type(string text)
    {
        HostInput.Add(new InputEvent(InputKind.Text, Text: text));
        Frame(2);
    }

    /// <summary>Shows what an input method is going to write.</summary>
    public void Compose(string text, int caret = 0)
    {
        HostInput.Add(new InputEvent(InputKind.Composition, Text: text, Caret: caret));
        Frame(2);
    }

    /// <summary>Drags from one point to another in that many seconds.</summary>
    public void Drag(Vector2 from, Vector2 to, double seconds = 0.3)
    {
        Press(from);
        Frame();
        var frames = Math.Max(2, (int)(seconds / Step));
        for (var i = 1; i <= frames; i++)
        {
            Move(Vector2.Lerp(from, to, i / (float)frames));
            Frame();
        }

        Release(to);
        Frame(2);
    }

    /// <summary>What a window of that many pixels would show now.</summary>
    public Texture Picture(int width = Screen.Width, int height = Screen.Height)
    {
        var picture = new Texture(width, height);
        var (window, scale) = (Drawing.Window, Drawing.PixelScale);
        Drawing.SetWindow(width, height);
        SkiaPainter.Paint(Drawing.Frame, picture);
        Drawing.SetWindow(window, scale);
        return picture;
    }

    /// <summary>Writes what a window of that many pixels would show now as a PNG file.</summary>
    public void SavePicture(string path, int width = Screen.Width, int height = Screen.Height) =>
        File.WriteAllBytes(path, Picture(width, height).ToPng());

    public bool OpenLink(Uri link)
    {
        OpenedLinks.Add(link);
        return true;
    }

    public void ShowFile(string path) => ShownFiles.Add(path);

    public void ShowNotification(string title, string text, Action onClicked) => Notices.Add((title, text, onClicked));

    public void Minimize() => GameLoop.Pause();

    public void RequestQuit() => HasQuit = true;

    /// <summary>Ends the engine as closing the window does.</summary>
    public void Dispose()
    {
        GameLoop.Quit();
        for (var tries = 0; _ownsFolder && tries <= 100 && Directory.Exists(DataFolder); tries++)
        {
            try
            {
                Directory.Delete(DataFolder, true);
            }
            catch (IOException) when (tries < 100)
            {
                // Another thread is still writing its last lines.
                Thread.Sleep(20);
            }
        }
    }
}
