using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Runs the game in a desktop window. Must be used on the main thread.</summary>
internal sealed unsafe class DesktopHost(string dataFolder, GameWindow window, SoundOutput sound) : IGameHost
{
    private readonly SdlInputHandler _inputHandler = new(window);
    private readonly DesktopHardware _hardware = new(window);
    private readonly FramePacer _framePacer = new();
    private readonly ConcurrentQueue<Task> _mainThreadTasks = new();
    private readonly DesktopNotifications _notifications = new();
    private Action? _onWindowRestored;
    private bool _isWindowHidden;
    private bool _isEnding;

    public string DataFolder => dataFolder;

    public string PicturesFolder
    {
        get
        {
            // The system may have no folder for pictures.
            var systemFolder = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures);
            var parentFolder = systemFolder.Length > 0 ? systemFolder : dataFolder;
            return Path.Combine(parentFolder, Application.ProductName);
        }
    }

    public IHardware Hardware => _hardware;

    public string ClipboardText
    {
        get => SDL_GetClipboardText() ?? "";
        set
        {
            if (!SDL_SetClipboardText(value))
            {
                EngineConsole.LogWarning($"The text could not be copied to the clipboard: {SDL_GetError()}");
            }
        }
    }

    /// <summary>Runs the game until the player or the system ends it.</summary>
    /// <param name="buildFirstScene">Builds the first scene.</param>
    /// <param name="onFirstFrame">Called after the first frame has been shown, for work that can wait until then.</param>
    public void Run(Action buildFirstScene, Action onFirstFrame)
    {
        try
        {
            GameLoop.Start(this, buildFirstScene);
            _framePacer.Restart();
            ShowFrame(secondsSinceLastFrame: 0);
            onFirstFrame();
            sound.Start();
            SyncToDisplay();
            using var liveResize = new LiveResize(ShowFrameWhileResizing);
            using var sessionEndHandler = OperatingSystem.IsWindows() ? new SessionEndHandler(window.Handle, HandleSessionEnd) : null;
            using var x11SessionEndHandler = VideoSystem.IsX11 ? new X11SessionEndHandler(QuitGame) : null;
            while (!_isEnding)
            {
                HandleEvents();
                ShowNextFrame();
            }
        }
        finally
        {
            QuitGame();
        }
    }

    /// <summary>
    /// Ends the game, and saves the player's progress and the window's size and state, even after an error. Further calls have no effect.
    /// </summary>
    internal void QuitGame()
    {
        _isEnding = true;
        if (GameLoop.IsPlaying)
        {
            GameLoop.Quit();
            window.Size.Write(dataFolder);
        }
    }

    /// <summary>Quits the game when Windows ends the session, and then ends the program.</summary>
    internal void HandleSessionEnd()
    {
        QuitGame();

        // While the window is minimised, Windows calls this method within the event loop, which continues to wait for an event.
        WakeEventLoop();
    }

    /// <summary>
    /// Runs an action on the main thread before the next frame, even if the game is paused. Can be called from any thread.
    /// </summary>
    /// <returns>A task that completes when the action has run.</returns>
    public Task RunOnMainThread(Action action)
    {
        var task = new Task(action, TaskCreationOptions.RunContinuationsAsynchronously);
        _mainThreadTasks.Enqueue(task);
        WakeEventLoop();
        return task;
    }

    /// <summary>Rethrows an exception from another thread on the main thread. This ends the program.</summary>
    public void ThrowOnMainThread(Exception error) => RunOnMainThread(() => ExceptionDispatchInfo.Throw(error));

    public void BringToFront() => window.BringToFront();

    public bool OpenLink(Uri link)
    {
        if (link.Scheme is not ("https" or "http" or "mailto"))
        {
            EngineConsole.LogWarning($"Links with the scheme '{link.Scheme}' are not opened.");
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
        var folder = Path.GetDirectoryName(path)!;

        // Windows cannot open a file URL that contains percent-encoded characters.
        var url = OperatingSystem.IsWindows() ? folder : new Uri(folder).AbsoluteUri;
        if (!SDL_OpenURL(url))
        {
            EngineConsole.LogWarning($"The system could not open the folder of {path}: {SDL_GetError()}");
        }
    }

    public void ShowNotification(string title, string text, Action onClicked)
    {
        if (OperatingSystem.IsLinux())
        {
            _ = _notifications.Show(title, text, () => RunOnMainThread(() => OnNotificationClicked(onClicked)));
        }

        // The taskbar shows the text as well, because not every desktop shows notifications.
        RunOnMainThread(() =>
        {
            if (window.IsHidden)
            {
                _onWindowRestored = onClicked;
                window.RequestAttention(text);
            }
        });
    }

    public void Minimize() => window.Minimize();

    public void RequestQuit() => _isEnding = true;

    /// <summary>Wakes the event loop, which blocks while the window is minimised. Can be called from any thread.</summary>
    private static void WakeEventLoop()
    {
        var wakeUp = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
        SDL_PushEvent(&wakeUp);
    }

    private void OnNotificationClicked(Action onClicked)
    {
        if (window.IsHidden)
        {
            // The game is paused while the window is hidden, so the action runs after the window has been restored.
            _onWindowRestored = onClicked;
        }
        else
        {
            onClicked();
        }

        window.BringToFront();
    }

    /// <summary>
    /// If a notification was shown while the window was hidden, treats the player's return to the window as a click on the notification.
    /// </summary>
    private void HandleWindowRestored()
    {
        if (_onWindowRestored is not { } onClicked)
        {
            return;
        }

        _onWindowRestored = null;
        window.CancelAttention();
        _ = _notifications.CloseAll();
        onClicked();
    }

    private void SyncToDisplay()
    {
        _framePacer.FrameDuration = window.SyncToDisplay();
        _hardware.UpdateDisplayInfo();
    }

    private void ShowFrameWhileResizing()
    {
        try
        {
            window.UpdateSize();
            ShowNextFrame();
        }
        catch (Exception e)
        {
            // This method is called by native code, which exceptions must not pass through.
            ThrowOnMainThread(e);
        }
    }

    private void ShowNextFrame()
    {
        _framePacer.WaitForNextFrame();
        MakeUpForSleep();
        ShowFrame(_framePacer.StartFrame());
    }

    /// <summary>Pauses the game for the time that the machine has slept since the last frame.</summary>
    /// <remarks>The system does not announce that it is going to sleep, so this is only possible after it has woken up.</remarks>
    private void MakeUpForSleep()
    {
        if (_framePacer.SleepStart is { } sleepStart)
        {
            GameLoop.ApplyMissedPause(sleepStart);
        }
    }

    private void ShowFrame(double secondsSinceLastFrame)
    {
        if (!GameLoop.IsPlaying)
        {
            return;
        }

        window.UpdateTextInput(Focus.TextReceiver);
        GameLoop.RunFrame(secondsSinceLastFrame);
        window.Paint(Rendering.DrawList);
    }

    /// <summary>Handles all window and input events since the last frame. Blocks while the window is minimised.</summary>
    private void HandleEvents()
    {
        // Not every window system sends an event when the window is no longer visible.
        UpdateVisibility();
        SDL_Event sdlEvent;
        while (TryGetNextEvent(&sdlEvent))
        {
            if (!GameLoop.IsPlaying)
            {
                return;
            }

            HandleEvent(sdlEvent);
            UpdateVisibility();
        }

        // Must be called after all events have been handled. Losing the focus releases all pressed buttons, so a press that is handled
        // later would never be released.
        GameLoop.SetFocus(window.HasFocus);
        _inputHandler.Update();
        if (!_isWindowHidden)
        {
            sound.Update();
        }
    }

    /// <summary>Gets the next event. Waits for an event if the window is minimised and the game is not ending.</summary>
    private bool TryGetNextEvent(SDL_Event* sdlEvent)
    {
        if (SDL_PollEvent(sdlEvent))
        {
            return true;
        }

        var canWait = window.IsHidden && !_isEnding;
        return canWait && SDL_WaitEvent(sdlEvent);
    }

    private void HandleEvent(in SDL_Event sdlEvent)
    {
        switch ((SDL_EventType)sdlEvent.type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_TERMINATING:
                _isEnding = true;
                break;
            case SDL_EventType.SDL_EVENT_USER:
                RunMainThreadTasks();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                // The focus may return before all events have been handled, but the pressed buttons must be released in any case.
                _inputHandler.Reset();
                GameLoop.SetFocus(hasFocus: false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                window.UpdateSize();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
            case SDL_EventType.SDL_EVENT_DISPLAY_ADDED or SDL_EventType.SDL_EVENT_DISPLAY_REMOVED:
                SyncToDisplay();
                break;
            case SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET or SDL_EventType.SDL_EVENT_RENDER_DEVICE_LOST:
                window.RecreateRenderer();
                SyncToDisplay();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !_isWindowHidden:
                sound.Start();
                break;
            default:
                _inputHandler.Handle(sdlEvent);
                break;
        }
    }

    private void RunMainThreadTasks()
    {
        while (_mainThreadTasks.TryDequeue(out var task))
        {
            task.RunSynchronously();

            // Throws the exception of a failed action.
            task.GetAwaiter().GetResult();
        }
    }

    /// <summary>Pauses the game and the sound while the window is minimised.</summary>
    private void UpdateVisibility()
    {
        if (window.IsHidden == _isWindowHidden)
        {
            return;
        }

        _isWindowHidden = window.IsHidden;
        if (_isWindowHidden)
        {
            _inputHandler.Reset();

            // Many systems lock the screen before they sleep, so the window may be hidden when the machine wakes up.
            MakeUpForSleep();
            GameLoop.Pause();
            sound.Stop();
        }
        else
        {
            _framePacer.Restart();
            _inputHandler.DetectMissedRelease();
            HandleWindowRestored();
            sound.Start();
            GameLoop.SetFocus(window.HasFocus);
            GameLoop.Resume();
        }
    }
}
