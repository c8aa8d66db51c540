namespace Nexo;

/// <summary>Runs the engine: hosts call it, and the order of a frame is fixed here.</summary>
public static class GameLoop
{
    private static readonly List<Action> BeforeFirstSceneHooks = [];
    private static readonly List<Action> AfterFirstSceneHooks = [];
    private static readonly List<Action> AfterFrame = [];
    private static IHost? _host;
    private static bool _isInFrame;

    static GameLoop() => ProcessState.OnReset(Reset);

    public static IHost Host => _host ?? throw new InvalidOperationException("No host runs the engine.");

    /// <summary>True between <see cref="Start"/> and the end of <see cref="Quit"/>.</summary>
    public static bool IsPlaying { get; private set; }

    public static bool IsPaused { get; private set; }

    public static bool HasFocus { get; private set; }

    /// <summary>Runs once before any component wakes.</summary>
    public static void BeforeFirstScene(Action hook) => BeforeFirstSceneHooks.Add(hook);

    /// <summary>Runs once after the first scene has loaded.</summary>
    public static void AfterFirstScene(Action hook) => AfterFirstSceneHooks.Add(hook);

    /// <summary>Starts the engine on the calling thread with its first scene.</summary>
    public static void Start(IHost host, Action firstScene)
    {
        MainThread.Claim();
        _host = host;
        Preferences.Open(host.DataFolder);
        IsPlaying = true;
        HasFocus = true;
        BeforeFirstSceneHooks.ForEach(Guard.Run);
        Scene.Load(firstScene);
        AfterFirstSceneHooks.ForEach(Guard.Run);
    }

    /// <summary>Runs one frame. Nothing happens while paused.</summary>
    /// <param name="seconds">Time since the last frame.</param>
    public static void Frame(double seconds)
    {
        if (!IsPlaying || IsPaused)
        {
            return;
        }

        _isInFrame = true;
        try
        {
            RunFrame(seconds);
        }
        finally
        {
            _isInFrame = false;
            AfterFrame.ForEach(static change => change());
            AfterFrame.Clear();
        }
    }

    /// <summary>
    /// Pauses between frames, as minimising and full-screen advertisements do: focus goes first. Asked for within a frame, it
    /// waits for the end of that frame, and so do <see cref="Resume"/> and <see cref="SetFocus"/>.
    /// </summary>
    public static void Pause() => BetweenFrames(PauseNow);

    public static void Resume() => BetweenFrames(ResumeNow);

    /// <summary>Makes up for a pause that nobody announced, as when the machine slept: the game is paused as of that moment, then resumed.</summary>
    public static void MakeUpPause(DateTimeOffset since)
    {
        if (IsPlaying && !IsPaused)
        {
            Clock.RunAt(since, PauseNow);
            ResumeNow();
        }
    }

    public static void SetFocus(bool focused) => BetweenFrames(focused ? GainFocus : LoseFocus);

    /// <summary>Ends the program after the running frame.</summary>
    public static void RequestQuit() => Host.RequestQuit();

    /// <summary>The way out, called by the host between frames: pause, quit callbacks, then everything is destroyed.</summary>
    public static void Quit()
    {
        if (!IsPlaying)
        {
            return;
        }

        Pause();
        Scene.Quit();
        MainThread.RunPosted();
        Scene.DestroyAll();
        MainThread.RunPosted();
        Preferences.Close();
        IsPlaying = false;
    }

    private static void RunFrame(double seconds)
    {
        Time.Advance(seconds);
        MainThread.RunPosted();
        EventSystem.Process();
        Touch.Process();
        Scene.StartNew();
        Scene.Update();
        Routines.RunDue();
        Tweens.Advance();
        AudioMixer.Advance(Time.UnscaledDeltaTime);
        Scene.LateUpdate();
        Layout.Refresh();
        Routines.RunFrameEnd();
        Scene.RemoveDestroyed();
        Drawing.Refresh();
        Garbage.Collect();
    }

    private static void BetweenFrames(Action change)
    {
        if (_isInFrame)
        {
            AfterFrame.Add(change);
        }
        else
        {
            change();
        }
    }

    private static void PauseNow()
    {
        if (IsPlaying && !IsPaused)
        {
            LoseFocus();
            HostInput.ReleaseAll();
            IsPaused = true;
            Scene.Pause(true);
            Preferences.Save();
        }
    }

    private static void ResumeNow()
    {
        if (IsPlaying && IsPaused)
        {
            IsPaused = false;
            Scene.Pause(false);
            GainFocus();
        }
    }

    private static void GainFocus()
    {
        if (IsPlaying && !HasFocus)
        {
            HasFocus = true;
            Scene.Focus(true);
        }
    }

    private static void LoseFocus()
    {
        if (IsPlaying && HasFocus)
        {
            HasFocus = false;
            HostInput.ReleaseAll();
            Scene.Focus(false);
        }
    }

    private static void Reset()
    {
        BeforeFirstSceneHooks.Clear();
        AfterFirstSceneHooks.Clear();
        AfterFrame.Clear();
        _host = null;
        IsPlaying = IsPaused = HasFocus = _isInFrame = false;
    }
}
