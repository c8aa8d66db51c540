using MenuSystem;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Runs a purchase for real money, with a dialog while the store is working and another one with the result.</summary>
/// <param name="productId">The ID of the product.</param>
/// <param name="title">The title of the result dialog.</param>
internal sealed class Purchase(string productId, string title)
{
    private const string GuideSprite = "ui/guide";

    /// <summary>Whether closing the dialog after a successful purchase also closes the menu that offered the product.</summary>
    public bool ClosesMenuOnSuccess { get; init; }

    /// <summary>Whether the result dialog has a close button besides its main button.</summary>
    public bool HasCloseButton { get; init; } = true;

    /// <summary>The message that the guide Hazel says after a successful purchase, or null if she is not shown.</summary>
    public string? GuideMessage { get; init; }

    /// <summary>
    /// Called after the result is shown, with true if the purchase succeeded. Not called for a purchase that is waiting for approval.
    /// </summary>
    public Action<bool>? OnEnded { get; init; }

    /// <summary>Shows a dialog while the store processes a purchase. The game is blocked until the dialog is closed.</summary>
    public static void ShowWaiting() => Popup.ShowWaiting("Transaction in Progress");

    public void Start()
    {
        ShowWaiting();
        GameServices.GetStoreManager().Purchase(productId, Complete, Fail, ShowDeferred);
    }

    /// <summary>Informs the player that the purchase must be approved by another person.</summary>
    public static void ShowDeferred()
    {
        Popup.HideWaiting();
        GameServices.GetOffers().DelayNewOffers();
        PurchaseInformationController.Instance.ShowWithPurchaseDeferred(null);
    }

    /// <summary>Grants the product, then deletes the record of the pending delivery, and returns true to confirm the purchase.</summary>
    /// <remarks>Because of this order, a crash between the two steps cannot lose a product that the player has paid for.</remarks>
    public bool Complete(Product product)
    {
        Popup.HideWaiting();
        GameServices.GetStoreManager().BuyProduct(productId);
        GameServices.GetPurchaseHandlerService().Commit(product.id);
        Popup.ShowMessage(new Notice(title, "Purchase successful. Thank you very much!")
        {
            ButtonText = "Okay",
            HidesCloseButton = !HasCloseButton,
            SpeakerSprite = GuideMessage == null ? null : GuideSprite,
            SpeakerText = GuideMessage,
            OnClosed = ClosesMenuOnSuccess ? Main.GetInstance().menuManager.Pop : null,
        });
        OnEnded?.Invoke(true);
        return true;
    }

    public void Fail(StoreError error)
    {
        // The game offers only products that the player does not own. If the store reports one as owned, the player has bought it on
        // another device, or the farm has been reset since the purchase.
        var isOwnedInStoreOnly = error == StoreError.ALREADY_OWNED;
        Popup.HideWaiting();
        Popup.ShowMessage(new Notice(title, UiUtils.GetStoreErrorMessage(error))
        {
            ButtonText = "Okay",
            IsFailure = true,
            HidesCloseButton = !HasCloseButton,
            SpeakerSprite = isOwnedInStoreOnly ? GuideSprite : null,
            SpeakerText = isOwnedInStoreOnly ? "You own it already! Restore it in the settings." : null,
        });
        OnEnded?.Invoke(false);
    }
}
