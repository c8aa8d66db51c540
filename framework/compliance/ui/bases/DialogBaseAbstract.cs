using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// What all dialogs have in common. Each is made for one question, waits in the queue, and builds its window when its turn comes, and
/// again when the language changes; what the player has done so far is therefore kept in the dialog, not in the window.
/// </summary>
public abstract class DialogBaseAbstract : IDialogBase, ILocalizationView
{
    private const float TextWidth = 780;
    private IDialogRootViewController? _root;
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

    public void Localize(ILocalization localization)
    {
        _localization = localization;
        _root!.Show(Build);
    }

    internal virtual void Open(IDialogRootViewController root, ILocalization localization)
    {
        _root = root;
        localization.RegisterLocalizationView(this);
        Localize(localization);
        IsVisible = true;
    }

    internal void Close()
    {
        IsVisible = false;
        _localization?.UnregisterLocalizationView(this);
        _root?.Clear();
    }

    /// <summary>Tells whoever asked that the question could not be put.</summary>
    internal virtual void Fail()
    {
    }

    /// <summary>The window, in the language of <see cref="Text"/> and with all that the player has done so far.</summary>
    protected abstract UiPart Build();

    protected string Text(string key) => _localization!.GetDefault(key);

    private protected void Report(DialogReport report) => Reported?.Invoke(report);

    /// <summary>A window with a name, and with a cross when the player may leave it without an answer.</summary>
    protected static UiPart Window(string title, Action? leave, params ReadOnlySpan<SceneObject?> parts) =>
        new Dialog(title) { Refused = leave }.Build(parts).With<RoomForReading>();

    /// <summary>A window that tells one thing; its answer, its cross and Escape close it.</summary>
    protected UiPart Message(string title, string body, string ok, Action close) =>
        Window(title, close, Reading(body), Ui.Answers(Ui.Button(ok, Looks.Green).OnClick(close)));

    /// <summary>What matters most on a sheet.</summary>
    protected static UiPart Headline(string text) => Ui.Text(Markup.ForPaper(text), Looks.Body).Wrap(TextWidth);

    /// <summary>Something small beside the matter, which may have links.</summary>
    protected UiPart Note(string text)
    {
        var note = Ui.Text(Markup.ForPaper(text), Looks.Small).Wrap(TextWidth).Out(out Label label);
        if (text.Contains("<link=", StringComparison.Ordinal))
        {
            label.LinkClicked += link => DialogLinkHandler.ProcessLinkId(link, this);
        }

        return note;
    }

    /// <summary>A long text whose links lead to the pages of the publisher.</summary>
    protected UiPart Reading(string text) =>
        Ui.Reading(Markup.ForPaper(text), RoomForReading.Least, link => DialogLinkHandler.ProcessLinkId(link, this));
}

/// <summary>What a dialog has to say.</summary>
/// <param name="Type">None when the player has left without an answer.</param>
/// <param name="Tell">Hands it to whoever asked.</param>
internal readonly record struct DialogReport(ResultType? Type, Action Tell);
