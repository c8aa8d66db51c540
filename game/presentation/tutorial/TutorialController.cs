using System.Collections;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Guides new players through the game. Shows one lesson at a time, as soon as all of the lesson's conditions are met.</summary>
public sealed class TutorialController
{
    /// <summary>The lessons that have not been shown yet, in order.</summary>
    private readonly List<TutorialData> _pendingTutorials = [];

    /// <summary>The lessons that have been shown but not completed. The key is the trigger that completes them.</summary>
    private readonly Dictionary<string, List<TutorialData>> _awaitingTutorials = new(StringComparer.Ordinal);

    private readonly TutorialMilestones _milestones;
    private bool _isEnabled;
    private float _secondsUntilShown;

    static TutorialController() => StaticState.OnReset(static () => context = new TutorialContext());

    /// <param name="tutorials">All lessons in order. Lessons that the player has already completed are not shown again.</param>
    public TutorialController(TutorialData[] tutorials)
    {
        _milestones = new TutorialMilestones(_pendingTutorials, _awaitingTutorials);
        foreach (var tutorial in tutorials)
        {
            if (!tutorial.isCompleted)
            {
                _pendingTutorials.Add(tutorial);
                continue;
            }

            // Triggers are not saved, so those of completed lessons are added again.
            context.AddTrigger(GetCompletedTrigger(tutorial));
            context.AddTrigger(GetEndedTrigger(tutorial));
        }
    }

    /// <summary>Raised when a lesson is completed, with the lesson's ID.</summary>
    public event Action<string>? OnStepComplete;

    /// <summary>Raised when a lesson is completed and no other lesson is left to show.</summary>
    public event Action? OnComplete;

    /// <summary>The active triggers, which all instances of this class share.</summary>
    public static TutorialContext context { get; private set; } = new();

    /// <summary>The lesson that is shown or about to be shown, or null if there is none.</summary>
    public TutorialData? activeTutorial { get; private set; }

    /// <summary>Whether a lesson is visible.</summary>
    public bool isRunning { get; set; }

    /// <summary>
    /// Whether a lesson is visible or about to appear. False while the next lesson waits until the player has finished reading.
    /// </summary>
    internal bool IsLessonVisibleOrStarting => isRunning || (activeTutorial != null && !IsPlayerReading);

    /// <summary>Whether the current lesson can be dismissed only with the lesson's own button.</summary>
    public bool shouldDisableInput { get; set; }

    public bool isEnabled
    {
        get => _isEnabled;
        set
        {
            if (value && !_isEnabled)
            {
                Enable();
            }
            else if (!value && _isEnabled)
            {
                Disable();
            }
        }
    }

    /// <summary>Whether a lesson may start now. False while the player is touching the screen or reading.</summary>
    private static bool CanInterruptPlayer => !Touch.IsTouched && !IsPlayerReading;

    /// <summary>Whether the player is reading a menu or, after the lessons about orders, an open order.</summary>
    private static bool IsPlayerReading => Main.GetInstance().menuManager.activeMenu switch
    {
        null => false,
        InGameMenu display => display.IsOrderTooltipOpen && Lessons.IsDone(Lessons.Delivery),
        var menu => menu.type != MenuType.InGame,
    };

    public void Enable()
    {
        _isEnabled = true;
        context.OnTriggerAdd += OnTriggerAdd;
    }

    public void Disable()
    {
        _isEnabled = false;
        context.OnTriggerAdd -= OnTriggerAdd;
    }

    /// <summary>Returns the ID of the lesson that is shown or about to be shown, or null if there is none.</summary>
    public string? GetActiveTutorial() => activeTutorial?.id;

    /// <summary>Starts and continues the lessons. Must be called once per frame.</summary>
    public void Update(float deltaTime)
    {
        if (!_isEnabled)
        {
            return;
        }

        if (activeTutorial != null)
        {
            ContinueTutorial(activeTutorial, deltaTime);
        }
        else if (_pendingTutorials.Count == 0)
        {
            Disable();
        }
        else
        {
            _milestones.Update(deltaTime);
            CheckAwaitingTutorials();
        }
    }

    private static string GetCompletedTrigger(TutorialData tutorial) => tutorial.id + "_completed";

    private static string GetEndedTrigger(TutorialData tutorial) => "after_" + tutorial.id;

    private static bool CanStart(TutorialData tutorial)
    {
        foreach (var condition in tutorial.conditions ?? [])
        {
            if (!context.HasTrigger(condition))
            {
                return false;
            }
        }

        return !tutorial.isCompleted;
    }

    private static bool CanBeSkipped(TutorialData tutorial) => tutorial.skipWhen != null && context.HasTrigger(tutorial.skipWhen);

    /// <summary>
    /// Ripens the crops for the harvest lesson, and closes menus for the bakery lesson, so that the player can reach the shop.
    /// </summary>
    private static void EasyTutorialFixes(string triggerOrLessonId)
    {
        if (triggerOrLessonId == Lessons.Harvest)
        {
            RipenCrops();
        }
        else if (triggerOrLessonId == Lessons.Bakery)
        {
            Main.GetInstance().menuManager.PresentMenu(MenuType.InGame);
        }
    }

    private static void RipenCrops()
    {
        foreach (var entity in Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop).Entities)
        {
            var crop = entity.crop.data;
            if (crop.fruitAmount == 0)
            {
                crop.fruitAmount = CropUtils.GetCropConfig(crop).capacity[crop.level - 1];
                crop.timer = 0;
            }

            entity.FindView<CropViewController>()?.UpdateVisual();
        }
    }

    private void OnTriggerAdd(string triggerName)
    {
        if (activeTutorial == null)
        {
            CheckAwaitingTutorials();
        }

        if (_awaitingTutorials.Remove(triggerName, out var completedTutorials))
        {
            completedTutorials.ForEach(CompleteTutorial);
        }

        // This has an effect only for a trigger that is named like the harvest or bakery lesson. Currently, there is none.
        EasyTutorialFixes(triggerName);
    }

    /// <summary>
    /// Completes lessons that are no longer needed, and selects the next lesson. If that lesson blocks the game, also blocks input until
    /// the lesson appears.
    /// </summary>
    private void CheckAwaitingTutorials()
    {
        while (activeTutorial == null && _pendingTutorials.Find(CanBeSkipped) is { } unneeded)
        {
            _pendingTutorials.Remove(unneeded);
            context.AddTrigger(GetEndedTrigger(unneeded));
            CompleteTutorial(unneeded);
        }

        if (activeTutorial != null || !CanInterruptPlayer)
        {
            return;
        }

        var next = _pendingTutorials.Find(CanStart);
        if (next == null)
        {
            return;
        }

        activeTutorial = next;
        _secondsUntilShown = next.delay;
        Main.GetInstance().SetInputDisabler(TutorialMilestones.IsBlocking(next));
    }

    private void ContinueTutorial(TutorialData tutorial, float deltaTime)
    {
        if (tutorial.loop != null)
        {
            tutorial.loop.MoveNext();
            return;
        }

        // A blocking lesson blocks input even before it appears. If a menu opens in the meantime, the player must be able to close it.
        _secondsUntilShown -= deltaTime;
        if (_secondsUntilShown > 0 || !CanInterruptPlayer)
        {
            Main.GetInstance().SetInputDisabler(!IsPlayerReading && TutorialMilestones.IsBlocking(tutorial));
            return;
        }

        try
        {
            // The conditions may have changed during the delay.
            _milestones.UpdateTriggers();
            if (!CanStart(tutorial))
            {
                activeTutorial = null;
                return;
            }

            _pendingTutorials.Remove(tutorial);
            _milestones.RestartLessonInterval();
            tutorial.loop = TutorialLoop(tutorial);
            tutorial.loop.MoveNext();
        }
        finally
        {
            Main.GetInstance().SetInputDisabler(false);
        }
    }

    /// <summary>Shows a lesson until the player dismisses it. Runs one step per frame.</summary>
    private IEnumerator TutorialLoop(TutorialData tutorial)
    {
        SafeInvoker.Run(LessonPreparation.Prepare, tutorial);
        if (tutorial.pauseGame)
        {
            Time.TimeScale = 0;
        }

        isRunning = true;
        shouldDisableInput = tutorial.dismissWhen == "button_click";
        var step = TutorialStep.Show(tutorial);
        EngineConsole.Log($"The lesson {tutorial.id} begins.");
        SafeInvoker.Run(EasyTutorialFixes, tutorial.id);
        yield return null;

        while (!step.IsDismissed)
        {
            step.Update();
            yield return null;
        }

        isRunning = false;
        shouldDisableInput = false;
        activeTutorial = null;
        tutorial.loop = null;
        if (tutorial.pauseGame)
        {
            Time.TimeScale = 1;
        }

        step.ShowHiddenObjects();
        context.AddTrigger(GetEndedTrigger(tutorial));
        CompleteOrAwaitTrigger(tutorial);
        step.Close();
        AnalyticsUtils.SendTutorialEvent(tutorial.step, tutorial.id, tutorial.type);
    }

    private void CompleteOrAwaitTrigger(TutorialData tutorial)
    {
        if (string.IsNullOrEmpty(tutorial.completeWhen))
        {
            CompleteTutorial(tutorial);
        }
        else if (_awaitingTutorials.TryGetValue(tutorial.completeWhen, out var tutorialsWithSameTrigger))
        {
            tutorialsWithSameTrigger.Add(tutorial);
        }
        else
        {
            _awaitingTutorials[tutorial.completeWhen] = [tutorial];
        }
    }

    private void CompleteTutorial(TutorialData tutorial)
    {
        tutorial.isCompleted = true;
        context.AddTrigger(GetCompletedTrigger(tutorial));
        PlayerUtils.Save();
        SafeInvoker.Raise(OnStepComplete, tutorial.id);
        if (activeTutorial == null && _pendingTutorials.Count == 0)
        {
            SafeInvoker.Raise(OnComplete);
        }
    }
}
