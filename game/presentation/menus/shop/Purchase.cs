using MenuSystem;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Runs a purchase for real money, with a dialog while the store is working and another one with the result.</summary>
/// <param name="productId">The ID of the product.</param>
/// <param name="title">The title of the result dialog.</param>
internal sealed class Purchase(string productId, string title)
{
    private const string Guide = "ui/guide";

    /// <summary>Whether closing the dialog after a successful purchase also closes the menu that offered the product.</summary>
    public bool ClosesMenu { get; init; }

    /// <summary>Whether the result dialog has a close button besides its main button.</summary>
    public bool CanClose { get; init; } = true;

    /// <summary>What the guide Hazel says after a successful purchase. If null, she is not shown.</summary>
    public string? Thanks { get; init; }

    /// <summary>
    /// Called with true for success after the result is shown. Not called for a purchase that waits for approval.
    /// </summary>
    public Action<bool>? Ended { get; init; }

    /// <summary>Shows that the store is working, and blocks the game until the dialog is closed.</summary>
    public static void Wait() => Popup.Wait("Transaction in Progress");

    public void Start()
    {
        Wait();
        GameServices.GetStoreManager().Purchase(productId, Complete, Fail, Defer);
    }

    public static void Defer()
    {
        Popup.EndWait();
        GameServices.GetOffers().NotePurchase();
        PurchaseInformationController.Instance.ShowWithPurchaseDeferred(null);
    }

    /// <summary>
    /// Grants the product, then commits the purchase. In this order, a crash in between cannot lose the product that the player has paid
    /// for.
    /// </summary>
    public bool Complete(Product product)
    {
        Popup.EndWait();
        GameServices.GetStoreManager().BuyProduct(productId);
        GameServices.GetPurchaseHandlerService().Commit(product.id);
        Popup.Tell(new Notice(title, "Purchase successful. Thank you very much!")
        {
            Okay = "Okay",
            MustBeAnswered = !CanClose,
            Speaker = Thanks == null ? null : Guide,
            Words = Thanks,
            Then = ClosesMenu ? Main.GetInstance().menuManager.Pop : null,
        });
        Ended?.Invoke(true);
        return true;
    }

    public void Fail(StoreError error)
    {
        // The shop does not offer products that the player owns. So the farm was reset, and only the store remembers the purchase.
        var isForgotten = error == StoreError.ALREADY_OWNED;
        Popup.EndWait();
        Popup.Tell(new Notice(title, UiUtils.GetStoreErrorMessage(error))
        {
            Okay = "Okay",
            IsFailure = true,
            MustBeAnswered = !CanClose,
            Speaker = isForgotten ? Guide : null,
            Words = isForgotten ? "It is yours! Restore it in the settings." : null,
        });
        Ended?.Invoke(false);
    }
}
