using Kit;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>
/// What all views have in common. Each builds its window anew when it is shown and when the language changes; what the player has done so
/// far is therefore kept in the view, not in the window.
/// </summary>
internal abstract class ViewAbstract : Component, IDialogView
{
    private ILocalization _localization = null!;

    public bool IsVisible { get; private set; }

    protected DialogRootViewController Root { get; private set; } = null!;

    protected Logger Logger { get; private set; } = null!;

    public void SetRootViewController(IDialogRootViewController? dialogRootViewController) => Root = (DialogRootViewController)dialogRootViewController!;

    public void Initialize() => Logger ??= Logger.Factory.Create(GetType());

    public void Localize(ILocalization localization)
    {
        _localization = localization;
        Root.SetActiveCanvas(Build());
    }

    public void Show() => IsVisible = true;

    public void Dismiss() => IsVisible = false;

    public void Reset()
    {
        Root?.SetActiveCanvas(null);
        Root = null!;
    }

    /// <summary>The window, in the language of <see cref="Text"/> and with all that the player has done so far.</summary>
    protected abstract UiBuilder Build();

    protected string Text(string key) => _localization.GetDefault(key);

    /// <summary>A window over the dimmed game.</summary>
    /// <param name="leave">What the cross and Escape do; without it, only an answer closes the window.</param>
    protected static UiBuilder Window(string title, Action? leave, params ReadOnlySpan<SceneObject?> parts) =>
        DialogWindow.Build(title, leave).With<BesidePicture>().Children(parts);

    /// <summary>A window that bears the name of the game in place of one of its own.</summary>
    protected UiBuilder Window(Action leave, params ReadOnlySpan<SceneObject?> parts) => Window("", leave, parts).WithLogo(Root.Logo);

    /// <summary>A window beside or below the first picture that a player sees of the game. Only an answer closes it.</summary>
    protected static UiBuilder Welcome(string title, params ReadOnlySpan<SceneObject?> parts) =>
        DialogWindow.Build(title, null).Children(parts).AtFoot();

    /// <summary>A window that tells one thing; its answer, its cross and Escape close it.</summary>
    protected static UiBuilder Message(string title, string body, string ok, Action close, UiBuilder? beside = null) =>
        Window(title, close, Reading(body), beside, Ui.Answers(Ui.Button(ok, Styles.Green).OnClick(close)));

    /// <summary>A long text. A wide window has room for letters as large as those of other dialogs.</summary>
    protected static UiBuilder Reading(string text) => Linked(Ui.Reading(Markup.ForPaper(text), RoomForReading.Least)).InWide(Styles.Body.Size);

    /// <summary>What matters most on a sheet.</summary>
    protected static UiBuilder Headline(string text) => Ui.Text(Markup.ForPaper(text), Styles.Body).Wrap(DialogWindow.TextWidth);

    /// <summary>Something small beside the matter.</summary>
    protected static UiBuilder Note(string text) => Linked(Ui.Linked(Markup.ForPaper(text), Styles.Small, null).Wrap(DialogWindow.TextWidth));

    /// <summary>Leads to the e-mail that was sent to the player.</summary>
    protected static UiBuilder Envelope(Action open) => Ui.IconButton("ui/mail", Styles.Tool).OnClick(open);

    private static UiBuilder Linked(UiBuilder part)
    {
        part.Out(out Label text);

        // It would bear all that it says as its name, also in the log.
        text.Object.Name = "linked text";
        text.Object.Add<TextClickHandler>();
        return part;
    }
}
