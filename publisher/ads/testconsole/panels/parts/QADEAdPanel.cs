using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>What all panels do alike: they offer the steps that make sense now, and tell what happens to their ad while they are shown.</summary>
public abstract class QADEAdPanel : Component, IQADEAdPanel
{
    public Label slotNameLabel = null!;

    /// <summary>Whether the ad is created as soon as its slot is known.</summary>
    public bool autoCreate = true;

    /// <summary>Whether the panel stands beside others of one placement.</summary>
    public bool isShared;
    public Button? impressionDataButton;
    private readonly Dictionary<PanelSteps, Button> _buttons = [];
    private readonly List<Action> _subscriptions = [];
    private Label? _advice;
    private string? slotName;

    public string? SlotName
    {
        get => slotName;
        set
        {
            slotName = slotNameLabel.Text = value ?? "";
            OnSlotNamed();
        }
    }

    protected static QADEManager? Ads => QADEManager.Instance;

    /// <summary>What can be done while there is no ad.</summary>
    protected virtual PanelSteps FirstSteps => PanelSteps.Create;

    protected virtual bool EndsWhenHidden => Commons.DestroyOnExitEnabled;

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

    protected virtual void OnSlotNamed()
    {
        if (autoCreate)
        {
            Create();
        }
    }

    protected override void OnEnabled()
    {
        impressionDataButton?.IsInteractable = true;
        SetButtonInteractable(FirstSteps);
        if (Ads is { } ads)
        {
            Listen(ads);
        }
    }

    protected override void OnDisabled()
    {
        _subscriptions.ForEach(static unsubscribe => unsubscribe());
        _subscriptions.Clear();
        if (EndsWhenHidden)
        {
            Dispose();
        }
    }

    /// <summary>Subscribes what the panel wants to hear while it is shown.</summary>
    protected abstract void Listen(QADEManager ads);

    /// <summary>The slot of the ad that something has happened to; none when it is of another kind.</summary>
    protected virtual string? SlotOf(object? ad) => null;

    protected bool IsOwn(object? ad) => !string.IsNullOrEmpty(slotName) && SlotOf(ad) == slotName;

    protected void Hear<TArgs>(AdEvent<TArgs> told, Action<TArgs> hear)
    {
        told.AddListener(hear);
        _subscriptions.Add(() => told.RemoveListener(hear));
    }

    protected void Hear<TArgs>(AdEvent<object?, TArgs> told, Action<object?, TArgs> hear)
    {
        told.AddListener(hear);
        _subscriptions.Add(() => told.RemoveListener(hear));
    }

    /// <summary>Reports what happens to the panel's own ad.</summary>
    /// <param name="name">Stands in the log.</param>
    /// <param name="isAutomation">Whether automated tests wait for it.</param>
    /// <param name="always">What happens for the ads of other slots too.</param>
    protected void Report<TArgs>(
        AdEvent<object?, TArgs> told, string name, Func<TArgs, string> describe, bool isAutomation = false, Action? always = null) =>
        Hear(told, (ad, args) =>
        {
            if (IsOwn(ad))
            {
                Log(name, describe(args));
                Tell(describe(args), isAutomation);
            }

            always?.Invoke();
        });

    protected void Log(string name, string text) => AdLogger.Info($"{GetType().Name}: {name} {text}");

    protected static void Tell(string text, bool isAutomation = false) =>
        Commons.ShowDebugUI(isAutomation ? Commons.GetAutomationUIType() : Commons.DebugUIType.Toast, text);

    protected void SetButtonInteractable(PanelSteps enabled)
    {
        if (isShared)
        {
            return;
        }

        foreach (var (step, button) in _buttons)
        {
            button.IsInteractable = enabled.HasFlag(step);
        }

        _advice?.Text = AdviceFor(enabled);
    }

    protected bool IsOffered(PanelSteps step) => _buttons[step].IsInteractable;

    /// <summary>Ads that nobody holds any more complain now.</summary>
    protected static void CollectGarbage()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
    }

    /// <summary>The whole panel, with its slot above the given parts.</summary>
    /// <param name="title">What kind of ad it is for.</param>
    protected UiBuilder Body(string title, params ReadOnlySpan<SceneObject?> parts) => Ui.Column(gap: 26).Wide().With(this).Children(
        Ui.Column(gap: 4).Wide().Children(
            Ui.Heading(title),
            Ui.Fact("").Out(out slotNameLabel)))
        .Children(parts);

    /// <summary>The body of a panel that has little room.</summary>
    protected UiBuilder SmallBody(string title, params ReadOnlySpan<SceneObject?> parts) => Ui.Column(gap: 18).Wide().With(this).Children(
        Ui.Row(gap: 24).Wide().Children(
            Ui.Text(title, Styles.Headline with { Size = 46 }),
            Ui.Fact("").Grow().Out(out slotNameLabel)))
        .Children(parts);

    protected UiBuilder Steps(int columns, params ReadOnlySpan<PanelSteps> steps)
    {
        var (height, gap, letters) = columns > 3 ? (104, 10, 30) : (124, 18, 40);
        var buttons = new SceneObject?[steps.Length];
        for (var i = 0; i < steps.Length; i++)
        {
            var step = steps[i];
            var look = step is PanelSteps.Hide or PanelSteps.Dispose ? Styles.Wood : step == PanelSteps.Show ? Styles.Green : Styles.Orange;
            buttons[i] = Ui.Action(CaptionOf(step), look, () => Run(step), letters).Out(out Button button);
            _buttons[step] = button;
        }

        return Ui.Box("steps").Wide().Grid(columns, height, gap).Children(buttons);
    }

    /// <summary>Leads whoever does not know the life of an ad that has to be loaded first.</summary>
    protected SceneObject? Advice()
    {
        if (isShared)
        {
            return null;
        }

        var part = Ui.Fact("").Height(92).Out(out Label advice);
        _advice = advice;
        return part;
    }

    protected virtual string CaptionOf(PanelSteps step) => $"{step}";

    protected UiBuilder ImpressionButton()
    {
        var part = Ui.Action("Last impression", Styles.Cream, () => Object.GetInParents<QADEUIManager>()?.OnImpressionDataButtonPressed()).Wide().Height(110)
            .Out(out Button button);
        impressionDataButton = button;
        return part;
    }

    private static string AdviceFor(PanelSteps offered) => offered switch
    {
        PanelSteps.None => "",
        PanelSteps.Create => "Create begins with a new ad.",
        PanelSteps.Dispose => "Each ad has one try to be shown. Dispose it, and create a new one.",
        _ when offered.HasFlag(PanelSteps.Precache) => "Precache loads the ad. Show it when it is loaded.",
        _ when offered.HasFlag(PanelSteps.Hide) => "Nothing to see? Dispose it, create it anew, and precache it first.",
        _ => "Show it when it is loaded.",
    };

    private void Run(PanelSteps step)
    {
        var shared = isShared ? this as IQADESharedAdPanel : null;
        Action run = step switch
        {
            PanelSteps.Create => shared == null ? Create : shared.CreateForShared,
            PanelSteps.Precache => shared == null ? Precache : shared.PrecacheForShared,
            PanelSteps.Show => shared == null ? Show : shared.ShowForShared,
            PanelSteps.Hide => shared == null ? Hide : shared.HideForShared,
            _ => shared == null ? Dispose : shared.DisposeForShared,
        };
        run();
    }
}
