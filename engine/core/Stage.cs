namespace Nexo;

/// <summary>The state of one running scene, such as its objects, time and input.</summary>
/// <remarks>
/// The game runs on the first stage, and each <see cref="Overlay"/> on a stage of its own above it. Only the top stage is running.
/// </remarks>
internal sealed class Stage
{
    static Stage() => StaticState.OnReset(static () =>
    {
        Game = new Stage(null);
        Current = Game;
    });

    private Stage(Stage? below) => Below = below;

    /// <summary>The stage on which the game itself runs. Overlays run on the stages above it.</summary>
    public static Stage Game { get; private set; } = new(null);

    /// <summary>The stage that is running. The static members of the engine refer to it.</summary>
    public static Stage Current { get; private set; } = Game;

    /// <summary>The stage below this one, or null for the game.</summary>
    public Stage? Below { get; }

    public bool IsPaused { get; set; }

    public Scene.State Scene { get; } = new();

    public Time.State Time { get; } = new();

    public Touch.State Touch { get; } = new();

    public HostInput.State Input { get; } = new();

    public StageSynchronizationContext SyncContext { get; } = new();

    public List<Coroutine> Coroutines { get; } = [];

    public List<Tween> Tweens { get; } = [];

    public List<Canvas> Canvases { get; } = [];

    /// <summary>The active components that adapt their objects to the shape of the window.</summary>
    public List<WindowSizeHandler> WindowSizeHandlers { get; } = [];

    public FocusState Focus { get; } = new();

    public List<Modal> Modals { get; } = [];

    public Camera? MainCamera { get; set; }

    /// <summary>Adds an empty stage above the current one and makes it the current stage.</summary>
    public static void Push() => MakeCurrent(new Stage(Current));

    /// <summary>
    /// Ends the current stage and returns to the stage below. Work that was posted to the ended stage runs on the stage below.
    /// </summary>
    public static void Pop()
    {
        var ended = Current;
        MakeCurrent(ended.Below!);
        ended.SyncContext.TransferTo(Current.SyncContext);
    }

    /// <summary>Runs an action with this stage as the current one.</summary>
    public void RunAsCurrent(Action action)
    {
        var previous = Current;
        MakeCurrent(this);
        try
        {
            action();
        }
        finally
        {
            MakeCurrent(previous);
        }
    }

    private static void MakeCurrent(Stage stage)
    {
        Current = stage;
        SynchronizationContext.SetSynchronizationContext(stage.SyncContext);
        Nexo.Scene.MarkChanged();
    }
}
