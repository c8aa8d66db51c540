namespace Nexo;

/// <summary>Runs the engine: hosts call it, and the order of a frame is fixed here.</summary>
public static class GameLoop
{
    private static readonly List<Action> BeforeFirstSceneHooks = [];
    private static readonly List<Action> AfterFirstSceneHooks = [];
    private static IHost? _host;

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

    /// <summary>Pauses between frames, as minimising and full-screen advertisements do: focus goes first.</summary>
    public static void Pause()
    {
        if (IsPlaying && !IsPaused)
        {
            SetFocus(false);
            HostInput.ReleaseAll();
            IsPaused = true;
            Scene.Pause(true);
            Preferences.Save();
        }
    }

    public static void Resume()
    {
        if (IsPlaying && IsPaused)
        {
            IsPaused = false;
            Scene.Pause(false);
            SetFocus(true);
        }
    }

    public static void SetFocus(bool focused)
    {
        if (IsPlaying && HasFocus != focused)
        {
            HasFocus = focused;
            if (!focused)
            {
                HostInput.ReleaseAll();
            }

            Scene.Focus(focused);
        }
    }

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

    private static void Reset()
    {
        BeforeFirstSceneHooks.Clear();
        AfterFirstSceneHooks.Clear();
        _host = null;
        IsPlaying = IsPaused = HasFocus = false;
    }
}
