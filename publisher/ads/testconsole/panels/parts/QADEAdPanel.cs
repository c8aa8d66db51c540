using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// Base class of test panels. Enables the buttons for the available actions, and reports the events of its ad while the panel is shown.
/// </summary>
public abstract class QADEAdPanel : Component, IQADEAdPanel
{
    public Label slotNameLabel = null!;

    /// <summary>Whether the ad is created as soon as the slot is set.</summary>
    public bool autoCreate = true;

    /// <summary>Whether the panel is shown together with other panels of the same placement.</summary>
    public bool isShared;
    public Button? impressionDataButton;
    private readonly Dictionary<PanelActions, Button> _buttons = [];
    private readonly List<Action> _unsubscribeActions = [];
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

    /// <summary>The actions that are available while there is no ad.</summary>
    protected virtual PanelActions InitialActions => PanelActions.Create;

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
        SetButtonInteractable(InitialActions);
        var ads = Ads;
        if (ads != null)
        {
            SubscribeToEvents(ads);
        }
    }

    protected override void OnDisabled()
    {
        _unsubscribeActions.ForEach(static unsubscribe => unsubscribe());
        _unsubscribeActions.Clear();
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
        _unsubscribeActions.Add(() => adEvent.RemoveListener(listener));
    }

    protected void Subscribe<TArgs>(AdEvent<object?, TArgs> adEvent, Action<object?, TArgs> listener)
    {
        adEvent.AddListener(listener);
        _unsubscribeActions.Add(() => adEvent.RemoveListener(listener));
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

    protected void SetButtonInteractable(PanelActions availableActions)
    {
        // The buttons of shared panels are always enabled.
        if (isShared)
        {
            return;
        }

        foreach (var (action, button) in _buttons)
        {
            button.IsInteractable = availableActions.HasFlag(action);
        }

        _adviceLabel?.Text = GetAdvice(availableActions);
    }

    protected bool IsActionEnabled(PanelActions action) => _buttons[action].IsInteractable;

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

    protected UiBuilder BuildActionButtons(int columns, params ReadOnlySpan<PanelActions> actions)
    {
        var hasManyColumns = columns > 3;
        var buttonHeight = hasManyColumns ? 104 : 124;
        var gap = hasManyColumns ? 10 : 18;
        var fontSize = hasManyColumns ? 30 : 40;
        var buttons = new SceneObject?[actions.Length];
        for (var i = 0; i < actions.Length; i++)
        {
            var action = actions[i];
            buttons[i] = Ui.ActionButton(GetCaption(action), GetButtonStyle(action), () => RunAction(action), fontSize)
                .StoreIn(out Button button);
            _buttons[action] = button;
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

    protected virtual string GetCaption(PanelActions action) => $"{action}";

    protected UiBuilder BuildImpressionButton()
    {
        var impressionButton = Ui.ActionButton(
            "Last impression", Styles.Cream, () => Object.GetInParents<QADEUIManager>()?.OnImpressionDataButtonPressed());
        impressionButton.FillWidth().Height(110).StoreIn(out Button button);
        impressionDataButton = button;
        return impressionButton;
    }

    private static BoxStyle GetButtonStyle(PanelActions action) => action switch
    {
        PanelActions.Hide or PanelActions.Dispose => Styles.Wood,
        PanelActions.Show => Styles.Green,
        _ => Styles.Orange,
    };

    private static string GetAdvice(PanelActions availableActions) => availableActions switch
    {
        PanelActions.None => "",
        PanelActions.Create => "Press Create to start with a new ad.",
        PanelActions.Dispose => "An ad can be shown only once. Dispose it, then create a new one.",
        _ when availableActions.HasFlag(PanelActions.Precache) => "Precache loads the ad. Show it when it is loaded.",
        _ when availableActions.HasFlag(PanelActions.Hide) => "If no ad appears, dispose it. Then create and precache a new one.",
        _ => "Show the ad when it is loaded.",
    };

    private static void RunSharedAction(IQADESharedAdPanel panel, PanelActions action)
    {
        switch (action)
        {
            case PanelActions.Create:
                panel.CreateForShared();
                break;
            case PanelActions.Precache:
                panel.PrecacheForShared();
                break;
            case PanelActions.Show:
                panel.ShowForShared();
                break;
            case PanelActions.Hide:
                panel.HideForShared();
                break;
            case PanelActions.Dispose:
                panel.DisposeForShared();
                break;
        }
    }

    private void RunAction(PanelActions action)
    {
        if (isShared && this is IQADESharedAdPanel sharedPanel)
        {
            RunSharedAction(sharedPanel, action);
            return;
        }

        switch (action)
        {
            case PanelActions.Create:
                Create();
                break;
            case PanelActions.Precache:
                Precache();
                break;
            case PanelActions.Show:
                Show();
                break;
            case PanelActions.Hide:
                Hide();
                break;
            case PanelActions.Dispose:
                Dispose();
                break;
        }
    }
}
