using Nexo;
using Vrelworks.Orchado;

namespace MenuSystem;

/// <summary>Informs the player about purchases that need another person's approval.</summary>
public sealed class PurchaseInformationController : Component
{
    private const string _deferredMessage = "Your purchase has been sent for approval";
    private const string _completedMessage = "Your purchase got approved and completed!";
    private static PurchaseInformationController? _instance;

    static PurchaseInformationController() => StaticState.OnReset(static () => _instance = null);

    public static PurchaseInformationController Instance =>
        _instance ?? throw new InvalidOperationException("The scene has no PurchaseInformationController.");

    public static bool IsInstanceExists => _instance != null;

    /// <summary>The menu manager that opens the dialog.</summary>
    public MenuManager menuManager { get; set; } = null!;

    public void ShowWithPurchaseDeferred(Action? onHide) => ShowPopup(_deferredMessage, onHide);

    public void ShowWithPurchaseCompleted(Action? onHide) => ShowPopup(_completedMessage, onHide);

    /// <summary>
    /// Informs the player if a deferred purchase has been approved. Calls the action after the dialog is closed, or immediately if there is
    /// no dialog.
    /// </summary>
    public void CheckAndHandleDeferredPurchase(Action? postAction)
    {
        var purchases = GameServices.GetPurchaseHandlerService();
        if (!purchases.HasUnhandledPurchaseItem())
        {
            postAction?.Invoke();
            return;
        }

        ShowWithPurchaseCompleted(() =>
        {
            purchases.CommitAll();
            postAction?.Invoke();
        });
    }

    protected override void OnCreated()
    {
        if (_instance.Exists())
        {
            Object.Destroy();
            return;
        }

        Object.KeepAcrossScenes();
        _instance = this;
    }

    private void ShowPopup(string message, Action? onHide)
    {
        if (menuManager.PresentMenu(MenuType.PurchaseInformation) is PurchaseInformationPopup popup)
        {
            popup.ShowMessage(message, onHide);
        }
    }
}
