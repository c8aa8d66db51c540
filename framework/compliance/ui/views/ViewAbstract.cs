using Kit;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of all views.</summary>
/// <remarks>
/// The window is built again each time it is shown and when the language changes. Derived classes must therefore keep the player's input in the view.
/// </remarks>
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

    /// <summary>Builds the window with texts in the current language and with the player's input.</summary>
    protected abstract UiBuilder Build();

    protected string Text(string key) => _localization.GetDefault(key);

    /// <summary>Builds a window over the dimmed game.</summary>
    /// <param name="leave">Called by the close button and the Escape key. If null, only the buttons of the dialog close the window.</param>
    protected static UiBuilder Window(string title, Action? leave, params ReadOnlySpan<SceneObject?> parts) =>
        DialogWindow.Build(title, leave).With<BesidePicture>().Children(parts);

    /// <summary>Builds a window with the logo of the game instead of a title.</summary>
    protected UiBuilder Window(Action leave, params ReadOnlySpan<SceneObject?> parts) => Window("", leave, parts).WithLogo(Root.Logo);

    /// <summary>Builds a window on the start screen. Only the buttons of the dialog close it.</summary>
    protected static UiBuilder Welcome(string title, params ReadOnlySpan<SceneObject?> parts) =>
        DialogWindow.Build(title, null).Children(parts).AtFoot();

    /// <summary>Builds a window with a short message. The button, the close button and the Escape key all close it.</summary>
    protected static UiBuilder Message(string title, string body, string ok, Action close, UiBuilder? beside = null) =>
        Window(title, close, Reading(body), beside, Ui.Answers(Ui.Button(ok, Styles.Green).OnClick(close)));

    /// <summary>Builds a long text, which can be scrolled. In wide windows, its font is as large as in other dialogs.</summary>
    protected static UiBuilder Reading(string text) => Linked(Ui.Reading(Markup.ForPaper(text), RoomForReading.Least)).InWide(Styles.Body.Size);

    /// <summary>Builds the most important text of a dialog.</summary>
    protected static UiBuilder Headline(string text) => Ui.Text(Markup.ForPaper(text), Styles.Body).Wrap(DialogWindow.TextWidth);

    /// <summary>Builds a small text with additional information.</summary>
    protected static UiBuilder Note(string text) => Linked(Ui.Linked(Markup.ForPaper(text), Styles.Small, null).Wrap(DialogWindow.TextWidth));

    /// <summary>Builds a button that opens the e-mail that was sent to the player.</summary>
    protected static UiBuilder Envelope(Action open) => Ui.IconButton("ui/mail", Styles.Tool).OnClick(open);

    private static UiBuilder Linked(UiBuilder part)
    {
        part.Out(out Label text);

        // Otherwise, the whole text would become the name of the object, which also appears in the log.
        text.Object.Name = "linked text";
        text.Object.Add<TextClickHandler>();
        return part;
    }
}
