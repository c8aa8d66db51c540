using Kit;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Base class of the views that draw dialogs.</summary>
/// <remarks>
/// The window is rebuilt each time it is shown and when the language changes. Derived classes must therefore keep the player's input in the
/// view.
/// </remarks>
internal abstract class ViewAbstract : Component, IDialogView
{
    private ILocalization _localization = null!;

    public bool IsVisible { get; private set; }

    protected DialogRootViewController Root { get; private set; } = null!;

    protected Logger Logger { get; private set; } = null!;

    public void SetRootViewController(IDialogRootViewController? dialogRootViewController) =>
        Root = (DialogRootViewController)dialogRootViewController!;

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

    /// <summary>Builds the window with texts in the current language, and with everything that the player has already entered.</summary>
    protected abstract UiBuilder Build();

    protected string Text(string key) => _localization.GetDefault(key);

    /// <summary>Builds a window over the dimmed game.</summary>
    /// <param name="onClose">
    /// Called by the close button and the Escape key. If null, only the buttons in the window's content close the window.
    /// </param>
    protected static UiBuilder Window(string title, Action? onClose, params ReadOnlySpan<SceneObject?> children) =>
        DialogWindow.Build(title, onClose).With<BesideImagePositioner>().Children(children);

    /// <summary>Builds a window with the game's logo instead of a title.</summary>
    protected UiBuilder Window(Action onClose, params ReadOnlySpan<SceneObject?> children) => Window("", onClose, children).WithLogo(Root.Logo);

    /// <summary>Builds a window on the start screen. Only the buttons in the window's content close it.</summary>
    protected static UiBuilder StartScreenWindow(string title, params ReadOnlySpan<SceneObject?> children) =>
        DialogWindow.Build(title, null).Children(children).PlaceOnStartScreen();

    /// <summary>Builds a window with a short message. The button, the close button and the Escape key all close it.</summary>
    protected static UiBuilder MessageWindow(string title, string body, string ok, Action onClose, UiBuilder? button = null) =>
        Window(title, onClose, LongText(body), button, Ui.DialogButtons(Ui.Button(ok, Styles.Green).OnClick(onClose)));

    /// <summary>Builds a scrollable area for long text. In wide windows, the font has the same size as in other dialogs.</summary>
    protected static UiBuilder LongText(string text) =>
        WithLinkHandler(Ui.ScrollableText(Markup.RemoveColors(text), LongTextFitter.MinimumHeight)).FontSizeInWideWindow(Styles.Body.Size);

    /// <summary>Builds the main text of a dialog.</summary>
    protected static UiBuilder MainText(string text) => Ui.Text(Markup.RemoveColors(text), Styles.Body).Wrap(DialogWindow.TextWidth);

    /// <summary>Builds a label with a smaller font, for additional information.</summary>
    protected static UiBuilder SmallText(string text) =>
        WithLinkHandler(Ui.TextWithLinks(Markup.RemoveColors(text), Styles.Small, null).Wrap(DialogWindow.TextWidth));

    /// <summary>Builds a button that opens the e-mail that was sent to the player.</summary>
    protected static UiBuilder MailButton(Action open) => Ui.IconButton("ui/mail", Styles.Tool).OnClick(open);

    private static UiBuilder WithLinkHandler(UiBuilder builder)
    {
        builder.StoreIn(out Label label);

        // Otherwise, the whole text would become the name of the object, which also appears in the log.
        label.Object.Name = "linked text";
        label.Object.Add<TextClickHandler>();
        return builder;
    }
}
