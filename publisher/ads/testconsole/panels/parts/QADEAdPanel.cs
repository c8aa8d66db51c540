using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// Base class of test panels. Enables the buttons for the available steps, and reports the events of its ad while the panel is shown.
/// </summary>
public abstract class QADEAdPanel : Component, IQADEAdPanel
{
    public Label slotNameLabel = null!;

    /// <summary>Whether the ad is created as soon as the slot is set.</summary>
    public bool autoCreate = true;

    /// <summary>Whether the panel is shown together with other panels of the same placement.</summary>
    public bool isShared;
    public Button? impressionDataButton;
    private readonly Dictionary<PanelSteps, Button> _buttons = [];
    private readonly List<Action> _subscriptions = [];
    private Label? _adviceLabel;
    private string? slotName;

    public string? SlotName
    {
        get => slotName;
        set
        {
            slotName = value ?? "";
            slotNameLabel.Text = slotName;
            OnSlotNameSet();
        }
    }

    protected static QADEManager? Ads => QADEManager.Instance;

    /// <summary>The steps that are available while there is no ad.</summary>
    protected virtual PanelSteps InitialSteps => PanelSteps.Create;

    protected virtual bool DisposesWhenHidden => Commons.DestroyOnExitEnabled;

    public virtual void Create()
    {
    }

    public virtual void Precache()
    {
    }

    public virtual void Show()
    {
    }

    public virtual void Hide()
    {
    }

    public virtual void Dispose()
    {
    }

    protected virtual void OnSlotNameSet()
    {
        if (autoCreate)
        {
            Create();
        }
    }

    protected override void OnEnabled()
    {
        impressionDataButton?.IsInteractable = true;
        SetButtonInteractable(InitialSteps);
        var ads = Ads;
        if (ads != null)
        {
            SubscribeToEvents(ads);
        }
    }

    protected override void OnDisabled()
    {
        _subscriptions.ForEach(static unsubscribe => unsubscribe());
        _subscriptions.Clear();
        if (DisposesWhenHidden)
        {
            Dispose();
        }
    }

    /// <summary>Subscribes to the ad events that the panel needs while it is visible.</summary>
    protected abstract void SubscribeToEvents(QADEManager ads);

    /// <summary>Returns the slot of an ad, or null if this panel does not test this kind of ad.</summary>
    protected virtual string? GetSlotName(object? ad) => null;

    protected bool IsOwnAd(object? ad) => !string.IsNullOrEmpty(slotName) && GetSlotName(ad) == slotName;

    protected void Subscribe<TArgs>(AdEvent<TArgs> adEvent, Action<TArgs> listener)
    {
        adEvent.AddListener(listener);
        _subscriptions.Add(() => adEvent.RemoveListener(listener));
    }

    protected void Subscribe<TArgs>(AdEvent<object?, TArgs> adEvent, Action<object?, TArgs> listener)
    {
        adEvent.AddListener(listener);
        _subscriptions.Add(() => adEvent.RemoveListener(listener));
    }

    /// <summary>
    /// Subscribes to an ad event. Whenever the event is raised for this panel's ad, writes it to the log and displays it.
    /// </summary>
    /// <param name="logName">The name of the event in the log.</param>
    /// <param name="isForAutomatedTests">Whether automated tests wait for the message.</param>
    /// <param name="onEveryEvent">Called for every event, including those of other slots.</param>
    protected void SubscribeAndReport<TArgs>(
        AdEvent<object?, TArgs> adEvent,
        string logName,
        Func<TArgs, string> describeEvent,
        bool isForAutomatedTests = false,
        Action? onEveryEvent = null) =>
        Subscribe(adEvent, (ad, args) =>
        {
            if (IsOwnAd(ad))
            {
                Log(logName, describeEvent(args));
                ShowMessage(describeEvent(args), isForAutomatedTests);
            }

            onEveryEvent?.Invoke();
        });

    protected void Log(string name, string text) => AdLogger.Info($"{GetType().Name}: {name} {text}");

    protected static void ShowMessage(string text, bool isForAutomatedTests = false) =>
        Commons.ShowDebugUI(isForAutomatedTests ? Commons.GetAutomationUIType() : Commons.DebugUIType.Toast, text);

    protected void SetButtonInteractable(PanelSteps availableSteps)
    {
        // The buttons of shared panels are always enabled.
        if (isShared)
        {
            return;
        }

        foreach (var (step, button) in _buttons)
        {
            button.IsInteractable = availableSteps.HasFlag(step);
        }

        _adviceLabel?.Text = GetAdvice(availableSteps);
    }

    protected bool IsStepEnabled(PanelSteps step) => _buttons[step].IsInteractable;

    /// <summary>Runs all finalisers, so that ads that were not disposed log a warning now.</summary>
    protected static void LogLeakedAds()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
    }

    /// <summary>Builds the panel, with its title and the name of its ad slot above the other elements.</summary>
    /// <param name="title">The kind of ad.</param>
    protected UiBuilder BuildPanel(string title, params ReadOnlySpan<SceneObject?> elements)
    {
        var header = Ui.Column(gap: 4).FillWidth().Children(
            Ui.Heading(title),
            Ui.InfoText("").StoreIn(out slotNameLabel));
        return Ui.Column(gap: 26).FillWidth().With(this).Children(header).Children(elements);
    }

    /// <summary>Builds a compact panel, with its title and the name of its ad slot on a single line.</summary>
    protected UiBuilder BuildSmallPanel(string title, params ReadOnlySpan<SceneObject?> elements)
    {
        var header = Ui.Row(gap: 24).FillWidth().Children(
            Ui.Text(title, Styles.Headline with { Size = 46 }),
            Ui.InfoText("").Grow().StoreIn(out slotNameLabel));
        return Ui.Column(gap: 18).FillWidth().With(this).Children(header).Children(elements);
    }

    protected UiBuilder BuildStepButtons(int columns, params ReadOnlySpan<PanelSteps> steps)
    {
        var hasManyColumns = columns > 3;
        var buttonHeight = hasManyColumns ? 104 : 124;
        var gap = hasManyColumns ? 10 : 18;
        var fontSize = hasManyColumns ? 30 : 40;
        var buttons = new SceneObject?[steps.Length];
        for (var i = 0; i < steps.Length; i++)
        {
            var step = steps[i];
            buttons[i] = Ui.ActionButton(GetCaption(step), GetButtonStyle(step), () => RunStep(step), fontSize).StoreIn(out Button button);
            _buttons[step] = button;
        }

        return Ui.Box("steps").FillWidth().Grid(columns, buttonHeight, gap).Children(buttons);
    }

    /// <summary>
    /// Builds a label that tells the tester what to do next. Returns null if the panel shares the screen with other panels.
    /// </summary>
    protected SceneObject? BuildAdviceLine()
    {
        if (isShared)
        {
            return null;
        }

        var adviceLine = Ui.InfoText("").Height(92).StoreIn(out Label adviceLabel);
        _adviceLabel = adviceLabel;
        return adviceLine;
    }

    protected virtual string GetCaption(PanelSteps step) => $"{step}";

    protected UiBuilder BuildImpressionButton()
    {
        var impressionButton = Ui.ActionButton(
            "Last impression", Styles.Cream, () => Object.GetInParents<QADEUIManager>()?.OnImpressionDataButtonPressed());
        impressionButton.FillWidth().Height(110).StoreIn(out Button button);
        impressionDataButton = button;
        return impressionButton;
    }

    private static BoxStyle GetButtonStyle(PanelSteps step) => step switch
    {
        PanelSteps.Hide or PanelSteps.Dispose => Styles.Wood,
        PanelSteps.Show => Styles.Green,
        _ => Styles.Orange,
    };

    private static string GetAdvice(PanelSteps availableSteps) => availableSteps switch
    {
        PanelSteps.None => "",
        PanelSteps.Create => "Press Create to start with a new ad.",
        PanelSteps.Dispose => "An ad can be shown only once. Dispose it, then create a new one.",
        _ when availableSteps.HasFlag(PanelSteps.Precache) => "Precache loads the ad. Show it when it is loaded.",
        _ when availableSteps.HasFlag(PanelSteps.Hide) => "If no ad appears, dispose it. Then create and precache a new one.",
        _ => "Show the ad when it is loaded.",
    };

    private static void RunSharedStep(IQADESharedAdPanel panel, PanelSteps step)
    {
        switch (step)
        {
            case PanelSteps.Create:
                panel.CreateForShared();
                break;
            case PanelSteps.Precache:
                panel.PrecacheForShared();
                break;
            case PanelSteps.Show:
                panel.ShowForShared();
                break;
            case PanelSteps.Hide:
                panel.HideForShared();
                break;
            case PanelSteps.Dispose:
                panel.DisposeForShared();
                break;
        }
    }

    private void RunStep(PanelSteps step)
    {
        if (isShared && this is IQADESharedAdPanel sharedPanel)
        {
            RunSharedStep(sharedPanel, step);
            return;
        }

        switch (step)
        {
            case PanelSteps.Create:
                Create();
                break;
            case PanelSteps.Precache:
                Precache();
                break;
            case PanelSteps.Show:
                Show();
                break;
            case PanelSteps.Hide:
                Hide();
                break;
            case PanelSteps.Dispose:
                Dispose();
                break;
        }
    }
}
