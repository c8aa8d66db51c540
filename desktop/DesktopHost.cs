using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Runs the engine in a window, from the first picture to the last saved file. Lives on the main thread.</summary>
internal sealed unsafe class DesktopHost(string dataFolder, GameWindow window, SoundOutput sound) : IHost
{
    private readonly DeviceEvents _devices = new(window);
    private readonly DesktopMachine _machine = new(window);
    private readonly FramePace _pace = new();
    private readonly ConcurrentQueue<Task> _requests = new();
    private readonly DesktopNotices _notices = new();
    private Action? _onNoticeAnswered;
    private bool _isAway;
    private bool _isEnding;

    public string DataFolder => dataFolder;

    public string PicturesFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures) is { Length: > 0 } pictures ? pictures : dataFolder, Application.ProductName);

    public IMachine Machine => _machine;

    public string CopiedText
    {
        get => SDL_GetClipboardText() ?? "";
        set
        {
            if (!SDL_SetClipboardText(value))
            {
                EngineConsole.LogWarning($"Nothing could be copied: {SDL_GetError()}");
            }
        }
    }

    /// <summary>Plays from the first scene until the player or the system ends the program.</summary>
    /// <param name="firstScene">Builds it.</param>
    /// <param name="onFirstPicture">What can wait until there is something to see.</param>
    public void Run(Action firstScene, Action onFirstPicture)
    {
        try
        {
            GameLoop.Start(this, firstScene);
            _pace.Restart();
            ShowFrame(0);
            onFirstPicture();
            sound.Start();
            FollowDisplay();
            using var resizing = new LiveResize(ShowFrameWhileResizing);
            using var session = OperatingSystem.IsWindows() ? new SessionEnd(window.SystemHandle, End) : null;
            while (!_isEnding)
            {
                TakeEvents();
                if (_pace.AsleepSince is { } moment)
                {
                    GameLoop.MakeUpPause(moment);
                }

                ShowFrame(_pace.Next());
            }
        }
        finally
        {
            End();
        }
    }

    /// <summary>The way out, also after an error: what the player has reached is saved, and how he leaves the window. More than once is no harm.</summary>
    internal void End()
    {
        _isEnding = true;
        if (GameLoop.IsPlaying)
        {
            GameLoop.Quit();
            window.Shape.Write(dataFolder);
        }
    }

    /// <summary>Has something done on the main thread before the next frame, also while the program is paused. Any thread.</summary>
    /// <returns>Ends when it was done.</returns>
    public Task Request(Action action)
    {
        var request = new Task(action, TaskCreationOptions.RunContinuationsAsynchronously);
        _requests.Enqueue(request);
        var wake = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
        SDL_PushEvent(&wake);
        return request;
    }

    /// <summary>Ends the program with an error that happened on another thread.</summary>
    public void Fail(Exception error) => Request(() => ExceptionDispatchInfo.Throw(error));

    public void BringToFront() => window.BringToFront();

    public bool OpenLink(Uri link)
    {
        if (link.Scheme is not ("https" or "http" or "mailto"))
        {
            EngineConsole.LogWarning($"A link of the kind '{link.Scheme}' is not opened.");
            return false;
        }

        if (!SDL_OpenURL(link.AbsoluteUri))
        {
            EngineConsole.LogWarning($"The system could not open a link: {SDL_GetError()}");
            return false;
        }

        return true;
    }

    public void ShowFile(string path)
    {
        // Windows does not find a folder behind a link with encoded letters.
        var folder = Path.GetDirectoryName(path)!;
        if (!SDL_OpenURL(OperatingSystem.IsWindows() ? folder : new Uri(folder).AbsoluteUri))
        {
            EngineConsole.LogWarning($"The picture lies at {path}; the system could not show it: {SDL_GetError()}");
        }
    }

    public void ShowNotice(string title, string text, Action onAnswered)
    {
        if (OperatingSystem.IsLinux())
        {
            _ = _notices.Show(title, text, () => Request(() => Answer(onAnswered)));
        }

        // The list of windows shows it on every desktop.
        Request(() =>
        {
            if (window.IsMinimised)
            {
                _onNoticeAnswered = onAnswered;
                window.Call(text);
            }
        });
    }

    public void Minimise() => window.Minimise();

    public void RequestQuit() => _isEnding = true;

    private void Answer(Action onAnswered)
    {
        if (window.IsMinimised)
        {
            _onNoticeAnswered = onAnswered;
        }
        else
        {
            onAnswered();
        }

        window.BringToFront();
    }

    /// <summary>Who comes back while a message draws attention has answered it.</summary>
    private void EndNotices()
    {
        if (_onNoticeAnswered is { } onAnswered)
        {
            _onNoticeAnswered = null;
            window.Call(null);
            _ = _notices.Clear();
            onAnswered();
        }
    }

    private void FollowDisplay()
    {
        _pace.Period = window.FollowDisplay();
        _machine.Look();
    }

    private void ShowFrameWhileResizing()
    {
        try
        {
            window.Measure();
            ShowFrame(_pace.Next());
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    private void ShowFrame(double seconds)
    {
        if (!GameLoop.IsPlaying)
        {
            return;
        }

        window.TakeText(Focus.Writer);
        GameLoop.Frame(seconds);
        window.Paint(Drawing.Frame);
    }

    /// <summary>Takes what has happened since the last frame; while the window is minimised, waits until it is wanted again.</summary>
    private void TakeEvents()
    {
        // Not every window system sends an event when nobody sees the window any more.
        FollowWindow();
        SDL_Event happened;
        while (SDL_PollEvent(&happened) || (window.IsMinimised && !_isEnding && SDL_WaitEvent(&happened)))
        {
            if (!GameLoop.IsPlaying)
            {
                return;
            }

            Take(happened);
            FollowWindow();
        }

        // Not before the events are taken: the window already knows that its focus is gone, and a press among them would never be let go.
        GameLoop.SetFocus(window.HasFocus);
        _devices.Look();
        if (!_isAway)
        {
            sound.Look();
        }
    }

    private void Take(in SDL_Event happened)
    {
        switch ((SDL_EventType)happened.type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_TERMINATING:
                _isEnding = true;
                break;
            case SDL_EventType.SDL_EVENT_USER:
                while (_requests.TryDequeue(out var request))
                {
                    request.RunSynchronously();
                    request.GetAwaiter().GetResult();
                }

                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                _devices.Forget();
                GameLoop.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                window.Measure();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_ADDED or SDL_EventType.SDL_EVENT_DISPLAY_REMOVED:
                FollowDisplay();
                break;
            case SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET or SDL_EventType.SDL_EVENT_RENDER_DEVICE_LOST:
                window.RenewPainter();
                FollowDisplay();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !_isAway:
                sound.Start();
                break;
            default:
                _devices.Take(happened);
                break;
        }
    }

    /// <summary>Nothing runs while the window is minimised.</summary>
    private void FollowWindow()
    {
        if (window.IsMinimised == _isAway)
        {
            return;
        }

        _isAway = window.IsMinimised;
        if (_isAway)
        {
            _devices.Forget();
            GameLoop.Pause();
            sound.Stop();
        }
        else
        {
            _pace.Restart();
            _devices.Return();
            EndNotices();
            sound.Start();
            GameLoop.SetFocus(window.HasFocus);
            GameLoop.Resume();
        }
    }
}
