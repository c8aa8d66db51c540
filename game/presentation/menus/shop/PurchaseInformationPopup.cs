using Nexo;
using Vrelworks.Orchado;

namespace MenuSystem;

/// <summary>Tells that a purchase waits for somebody's approval, or that it was approved.</summary>
public sealed class PurchaseInformationPopup() : Menu(MenuType.PurchaseInformation, isOverlay: true)
{
    private Label _informationText = null!;
    private Button _okButton = null!;
    private Action? _onHideHandler;

    /// <param name="onHide">Runs once when the popup disappears.</param>
    public void ShowMessage(string message, Action? onHide)
    {
        _informationText.Text = message;
        _onHideHandler = onHide;
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        var onHide = _onHideHandler;
        _onHideHandler = null;
        onHide?.Invoke();
    }

    internal static SceneObject Build()
    {
        var menu = new PurchaseInformationPopup();
        return Ui.Window("Purchase", 860, out var close).With(menu).Children(
            Ui.Text("", Looks.Body).Wrap(700).Out(out menu._informationText),
            Ui.Button("Okay", Looks.Green).Out(out menu._okButton));
    }

    protected override void OnStart() => _okButton.Clicked += menuManager.Pop;
}
