namespace Nexo;

/// <summary>
/// What a running scene has for itself: its objects, its time, what moves and waits in it, and who hears of touches and keys. The game
/// plays on the first stage. Each <see cref="Cover"/> has one of its own above it, and only the uppermost runs.
/// </summary>
internal sealed class Stage
{
    static Stage() => ProcessState.OnReset(static () => Current = Game = new Stage(null));

    private Stage(Stage? below) => Below = below;

    /// <summary>The first stage.</summary>
    public static Stage Game { get; private set; } = new(null);

    /// <summary>The one that runs; all that is static in the engine speaks of it.</summary>
    public static Stage Current { get; private set; } = Game;

    /// <summary>What this one covers; none for the game.</summary>
    public Stage? Below { get; }

    public bool IsPaused { get; set; }

    public Scene.State Scene { get; } = new();

    public Time.State Time { get; } = new();

    public Touch.State Touch { get; } = new();

    public HostInput.State Keys { get; } = new();

    public PostedWork Posted { get; } = new();

    public List<Routine> Routines { get; } = [];

    public List<Tween> Tweens { get; } = [];

    public List<Canvas> Canvases { get; } = [];

    /// <summary>What is shown now and follows the shape of the window.</summary>
    public List<WindowFit> Fits { get; } = [];

    public FocusState Focus { get; } = new();

    public List<Modal> Modals { get; } = [];

    public Camera? MainCamera { get; set; }

    /// <summary>Goes on with an empty stage above the present one.</summary>
    public static void Raise() => Enter(new Stage(Current));

    /// <summary>Goes back to the stage below, which also takes over what still comes for the one that ends.</summary>
    public static void Drop()
    {
        var ended = Current;
        Enter(ended.Below!);
        ended.Posted.HandOver(Current.Posted);
    }

    /// <summary>Does something as if this stage were the present one.</summary>
    public void Visit(Action action)
    {
        var present = Current;
        Enter(this);
        try
        {
            action();
        }
        finally
        {
            Enter(present);
        }
    }

    private static void Enter(Stage stage)
    {
        Current = stage;
        SynchronizationContext.SetSynchronizationContext(stage.Posted);
        Nexo.Scene.Changed();
    }
}
