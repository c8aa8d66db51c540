using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The game's entry in the scene.</summary>
public class Main : Component
{
    private static Main? _instance;

    static Main() => ProcessState.OnReset(static () =>
    {
        _instance = null;
        DEBUG_MODE = false;
        tutorialController = null;
    });

    /// <summary>Runs crops, pens and buildings faster and lets orders come quickly.</summary>
    public static bool DEBUG_MODE { get; set; }

    public MenuManager menuManager { get; set; } = null!;

    public static Main GetInstance() => _instance ?? throw new InvalidOperationException("The game's entry is not in the scene.");

    /// <summary>The lessons of the running game.</summary>
    public static TutorialController? tutorialController { get; set; }

    /// <summary>Lies over the farm and takes all touches while it is active.</summary>
    public SceneObject? inputDisabler { get; set; }

    public void SetInputDisabler(bool val) => inputDisabler?.SetActive(val);

    protected override void OnCreated()
    {
        _instance = this;
        GameLoop.AfterFirstScene(DebugOptions.Create);
    }
}
