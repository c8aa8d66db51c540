using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Leads a new player through the first steps, one lesson after the other.</summary>
public sealed class TutorialController
{
    private readonly List<TutorialData> _tutorials = [];
    private bool _isEnabled;

    static TutorialController() => ProcessState.OnReset(static () => context = new TutorialContext());

    /// <param name="tutorials">All lessons in their order; those that the player has had count as done.</param>
    public TutorialController(TutorialData[] tutorials)
    {
        foreach (var tutorial in tutorials)
        {
            if (tutorial.isCompleted)
            {
                context.AddTrigger($"{tutorial.id}_completed");
                context.AddTrigger($"after_{tutorial.id}");
            }
            else
            {
                _tutorials.Add(tutorial);
            }
        }
    }

    /// <summary>Told the id of each lesson that is done.</summary>
    public event Action<string>? OnStepComplete;

    /// <summary>Raised when the last lesson is done.</summary>
    public event Action? OnComplete;

    /// <summary>What has happened so far; the same for all games of a process.</summary>
    public static TutorialContext context { get; private set; } = new();

    /// <summary>The lesson that is shown or about to be shown.</summary>
    public TutorialData? activeTutorial { get; private set; }

    /// <summary>Whether a lesson is on screen.</summary>
    public bool isRunning { get; set; }

    /// <summary>Whether the lesson on screen waits for its own button.</summary>
    public bool shouldDisableInput { get; set; }

    public bool isEnabled
    {
        get => _isEnabled;
        set
        {
            if (value != _isEnabled)
            {
                if (value)
                {
                    Enable();
                }
                else
                {
                    Disable();
                }
            }
        }
    }

    public void Enable() => _isEnabled = true;

    public void Disable() => _isEnabled = false;

    /// <summary>The id of the lesson that is shown or about to be shown.</summary>
    public string? GetActiveTutorial() => activeTutorial?.id;

    /// <summary>Goes on with the lessons; called once a frame.</summary>
    public void Update(float deltaTime)
    {
    }

    private void CompleteTutorial(TutorialData tutorial)
    {
        tutorial.isCompleted = true;
        context.AddTrigger($"{tutorial.id}_completed");
        Guard.Raise(OnStepComplete, tutorial.id);
        if (activeTutorial == null && _tutorials.Count == 0)
        {
            Guard.Raise(OnComplete);
        }
    }
}
