namespace Nexo;

/// <summary>Runs the engine and defines the order of steps in a frame. Called by the host.</summary>
public static partial class GameLoop
{
    private static readonly List<Action> BeforeFirstSceneHooks = [];
    private static readonly List<Action> AfterFirstSceneHooks = [];
    private static readonly List<Action> DeferredActions = [];
    private static IGameHost? _host;
    private static bool _isInFrame;

    static GameLoop() => StaticState.OnReset(Reset);

    public static IGameHost Host => _host ?? throw new InvalidOperationException("The engine is not running.");

    /// <summary>Whether the engine is running: from <see cref="Start"/> until the end of <see cref="Quit"/>.</summary>
    public static bool IsPlaying { get; private set; }

    /// <summary>Registers a callback that runs once, before any component is created.</summary>
    public static void BeforeFirstScene(Action hook) => BeforeFirstSceneHooks.Add(hook);

    /// <summary>Registers a callback that runs once, after the first scene has been loaded.</summary>
    public static void AfterFirstScene(Action hook) => AfterFirstSceneHooks.Add(hook);

    /// <summary>Starts the engine on the calling thread and loads the first scene.</summary>
    public static void Start(IGameHost host, Action buildFirstScene)
    {
        MainThread.Claim();
        _host = host;
        Preferences.Open(host.DataFolder);
        IsPlaying = true;
        HasFocus = true;
        BeforeFirstSceneHooks.ForEach(SafeInvoker.Run);
        Scene.Load(buildFirstScene);
        AfterFirstSceneHooks.ForEach(SafeInvoker.Run);
    }

    /// <summary>Runs one frame of the game, or of the overlay above it. Does nothing while the window is minimised.</summary>
    /// <param name="seconds">The time since the last frame.</param>
    public static void RunFrame(double seconds)
    {
        if (!IsPlaying || Stage.Current.IsPaused)
        {
            return;
        }

        _isInFrame = true;
        try
        {
            Overlay.OpenRequested();
            RunFrameSteps(seconds);
        }
        finally
        {
            _isInFrame = false;
            DeferredActions.ForEach(static action => action());
            DeferredActions.Clear();
        }
    }

    /// <summary>Ends the program after the current frame.</summary>
    public static void RequestQuit() => Host.RequestQuit();

    /// <summary>Pauses the game, runs the quit callbacks and destroys all objects. Called by the host between frames.</summary>
    public static void Quit()
    {
        if (!IsPlaying)
        {
            return;
        }

        Pause();
        Overlay.DiscardAll();
        while (Stage.Current.Below != null)
        {
            EndStage();
            Stage.Pop();

            // The overlay may have posted its result, such as a reward. The stage below handles it while its services are still running.
            MainThread.RunPosted();
        }

        EndStage();
        Preferences.Close();
        IsPlaying = false;
    }

    private static void EndStage()
    {
        Scene.NotifyQuit();

        // An action posted in the last frame can post another one, which still needs the scene's objects.
        MainThread.RunPosted();
        MainThread.RunPosted();
        Scene.DestroyAll();

        // Runs the actions that the objects posted when they were destroyed.
        MainThread.RunPosted();
    }

    private static void RunFrameSteps(double seconds)
    {
        Time.Advance(seconds);
        MainThread.RunPosted();

        // New components start first, because the player can already see them and expects them to respond.
        Scene.StartNewComponents();
        EventSystem.Process();
        Touch.Process();

        // Components that the input has created must start before their first update.
        Scene.StartNewComponents();
        Scene.Update();
        Coroutines.RunDue();
        Tweens.Advance();
        AudioMixer.Advance(Time.UnscaledDeltaTime);
        Scene.LateUpdate();
        Layout.UpdateCanvases();
        Coroutines.RunEndOfFrame();
        Scene.RemoveDestroyed();
        Stage.Current.Focus.Update();
        Rendering.Invalidate();
        GarbageCollectionTrigger.CollectIfNeeded();
    }

    private static void Reset()
    {
        BeforeFirstSceneHooks.Clear();
        AfterFirstSceneHooks.Clear();
        DeferredActions.Clear();
        _host = null;
        IsPlaying = false;
        IsWindowHidden = false;
        _isInFrame = false;
    }
}
