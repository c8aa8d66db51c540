using MenuSystem;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Buys something for real money: a popup waits for the shop, and another one tells how it went.</summary>
/// <param name="productId">What is bought.</param>
/// <param name="title">How the answers are headed.</param>
internal sealed class Purchase(string productId, string title)
{
    private const string Guide = "ui/guide";

    /// <summary>Whether the button below the answer to a completed purchase also closes the menu that offered it.</summary>
    public bool ClosesMenu { get; init; }

    /// <summary>Whether the answers have a close button besides their own.</summary>
    public bool CanClose { get; init; } = true;

    /// <summary>What Hazel says when it is bought; she stays away without.</summary>
    public string? Thanks { get; init; }

    /// <summary>Told how the purchase ended, after the player was told; not called while it waits for approval.</summary>
    public Action<bool>? Ended { get; init; }

    /// <summary>Shows that the shop is at work. Nothing can be done meanwhile.</summary>
    public static void Wait() => Popup.Wait("Transaction in Progress");

    public void Start()
    {
        Wait();
        GameServices.GetStoreManager().Purchase(productId, Complete, Fail, Defer);
    }

    public static void Defer()
    {
        Popup.EndWait();
        GameServices.GetOffers().DelayNewOffers();
        PurchaseInformationController.Instance.ShowWithPurchaseDeferred(null);
    }

    /// <summary>Hands over what was paid for, and only then takes the purchase off the list of what is still to be handed over.</summary>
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
        // What he has is not offered to him, so the farm is new, and only the shop remembers.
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
