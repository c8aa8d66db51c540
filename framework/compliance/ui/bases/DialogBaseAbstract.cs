using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// What all dialogs have in common. Each is made for one question, waits in the queue, and builds its window when its turn comes, and
/// again when the language changes; what the player has done so far is therefore kept in the dialog, not in the window.
/// </summary>
public abstract class DialogBaseAbstract : IDialogBase, ILocalizationView
{
    private ILocalization? _localization;

    public virtual string? TrackEventName => null;

    public virtual AnalyticsOptions TrackingOptions => AnalyticsOptions.Default;

    public bool IsVisible { get; private set; }

    /// <summary>Runs when the dialog has opened.</summary>
    public Action? OnOpen { get; init; }

    public DialogNavigatingOptions Navigating { get; init; }

    internal virtual string Name => GetType().Name;

    /// <summary>The queue, while it shows the dialog.</summary>
    internal Action<DialogReport>? Reported { private get; set; }

    protected IDialogRootViewController? Root { get; private set; }

    public void Localize(ILocalization localization)
    {
        _localization = localization;
        Root!.Show(Build());
    }

    internal virtual void Open(IDialogRootViewController root, ILocalization localization)
    {
        Root = root;
        localization.RegisterLocalizationView(this);
        Localize(localization);
        IsVisible = true;
    }

    internal void Close()
    {
        IsVisible = false;
        _localization?.UnregisterLocalizationView(this);
        Root?.Clear();
        Root = null;
    }

    /// <summary>Tells whoever asked that the question could not be put.</summary>
    internal virtual void Fail()
    {
    }

    /// <summary>The window, in the language of <see cref="Text"/> and with all that the player has done so far.</summary>
    protected abstract UiPart Build();

    protected string Text(string key) => _localization!.GetDefault(key);

    /// <summary>A window over the dimmed game.</summary>
    /// <param name="leave">What the cross and Escape do; without it, only an answer closes the window.</param>
    protected static UiPart Window(string title, Action? leave, params ReadOnlySpan<SceneObject?> parts) =>
        DialogWindow.Build(title, leave).Children(parts);

    /// <summary>A window that bears the name of the game in place of one of its own.</summary>
    protected UiPart Window(Action leave, params ReadOnlySpan<SceneObject?> parts) => Window("", leave, parts).WithLogo(Root!.Logo);

    /// <summary>A window at the foot of the first picture that a player sees of the game. Only an answer closes it.</summary>
    protected static UiPart Welcome(string title, params ReadOnlySpan<SceneObject?> parts) => Window(title, null, parts).AtFoot();

    /// <summary>A window that tells one thing; its answer, its cross and Escape close it.</summary>
    protected UiPart Message(string title, string body, string ok, Action close) =>
        Window(title, close, Reading(body), Ui.Answers(Ui.Button(ok, Looks.Green).OnClick(close)));

    /// <summary>A long text.</summary>
    protected UiPart Reading(string text) => Ui.Reading(Markup.ForPaper(text), RoomForReading.Least, Follow);

    /// <summary>What matters most on a sheet.</summary>
    protected static UiPart Headline(string text) => Ui.Text(Markup.ForPaper(text), Looks.Body).Wrap(DialogWindow.TextWidth);

    /// <summary>Something small beside the matter.</summary>
    protected UiPart Note(string text) => Ui.Linked(Markup.ForPaper(text), Looks.Small, Follow).Wrap(DialogWindow.TextWidth);

    private protected void Report(DialogReport report) => Reported?.Invoke(report);

    private void Follow(string link) => DialogLinkHandler.ProcessLinkId(link, this);
}

/// <summary>What a dialog has to say.</summary>
/// <param name="Type">None when the player has left without an answer.</param>
/// <param name="Tell">Hands it to whoever asked.</param>
internal readonly record struct DialogReport(ResultType? Type, Action Tell);
