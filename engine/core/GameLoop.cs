namespace Nexo;

/// <summary>Runs the engine: hosts call it, and the order of a frame is fixed here.</summary>
public static partial class GameLoop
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

    /// <summary>Runs one frame of the game, or of what covers it. Nothing happens while the window is away.</summary>
    /// <param name="seconds">Time since the last frame.</param>
    public static void Frame(double seconds)
    {
        if (!IsPlaying || Stage.Current.IsPaused)
        {
            return;
        }

        _isInFrame = true;
        try
        {
            Cover.OpenAsked();
            RunFrame(seconds);
        }
        finally
        {
            _isInFrame = false;
            AfterFrame.ForEach(static change => change());
            AfterFrame.Clear();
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
        Cover.ForgetAll();
        while (Stage.Current.Below != null)
        {
            End();
            Stage.Drop();
        }

        End();
        Preferences.Close();
        IsPlaying = false;
    }

    private static void End()
    {
        Scene.Quit();
        MainThread.RunPosted();
        Scene.DestroyAll();
        MainThread.RunPosted();
    }

    private static void RunFrame(double seconds)
    {
        Time.Advance(seconds);
        MainThread.RunPosted();

        // What the player sees answers to him, also if it is new.
        Scene.StartNew();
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
        Stage.Current.Focus.Refresh();
        Drawing.Refresh();
        Garbage.Collect();
    }

    private static void Reset()
    {
        BeforeFirstSceneHooks.Clear();
        AfterFirstSceneHooks.Clear();
        AfterFrame.Clear();
        _host = null;
        IsPlaying = _isAway = _isInFrame = false;
    }
}
