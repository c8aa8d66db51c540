/*
 * Shows one message with an Okay button and runs the caller's action once the dialog has closed.
 * PurchaseInformationController presents the menu first and then calls ShowMessage, which keeps
 * the action in a field until OnMenuDidDisappear takes it out.
 */
using Nexo;

namespace MenuSystem;

/// <summary>Informs the player that a purchase is waiting for approval or has been approved.</summary>
public sealed class PurchaseInformationPopup() : Menu(MenuType.PurchaseInformation, isOverlay: true)
{
    private Label _informationText = null!;
    private Button _okButton = null!;
    private Action? _onHideHandler;

    /// <param name="onHide">Called once when the dialog closes.</param>
    public void ShowMessage(string message, Action? onHide)
    {
        _informationText.Text = message;
        _onHideHandler = onHide;
    }

    public override void Present(Action onComplete) => onComplete();

    /// <summary>Closes the dialog, like its only button.</summary>
    public override void HandleEnter() => menuManager.Pop();

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        // A menu also disappears while another one covers it. In that case presentingMenu is set,
        // and the handler stays stored until the dialog really closes.
        var isClosed = presentingMenu == null;
        if (isClosed && _onHideHandler != null)
        {
            // The field is cleared before the call, so if the handler shows another message, that
            // message's own handler is not erased afterwards.
            var onHide = _onHideHandler;
            _onHideHandler = null;
            onHide();
        }
    }

    internal static SceneObject Build()
    {
        var menu = new PurchaseInformationPopup();
        return Ui.Backdrop("purchase information").With(menu).Children(
            Ui.Box("sheet", Styles.UntitledWindow).Width(820).Column(gap: 40).With<PopIn>().Children(
                Ui.Text("", Styles.Headline).Wrap(660).StoreIn(out menu._informationText),
                Ui.Button("Okay", Styles.Green).StoreIn(out menu._okButton))).SheetWidthInWideWindow(Dialog.Width);
    }

    protected override void OnStart() => _okButton.Clicked += menuManager.Pop;
}
