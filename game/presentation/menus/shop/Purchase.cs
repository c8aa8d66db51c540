using MenuSystem;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Buys something for real money: a popup waits for the shop, and another one tells how it went.</summary>
/// <param name="productId">What is bought.</param>
/// <param name="title">How the answers are headed.</param>
internal sealed class Purchase(string productId, string title)
{
    private const float WaitingHeight = 400;
    private const float AnswerHeight = 500;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    /// <summary>Whether a completed purchase also closes the menu that offered it. Its answer is then closed by its button alone.</summary>
    public bool ClosesMenu { get; init; }

    /// <summary>Whether the answer to a failed purchase has a close button besides its own.</summary>
    public bool CanCloseFailure { get; init; } = true;

    /// <summary>Told how the purchase ended, after the player was told; not called while it waits for approval.</summary>
    public Action<bool>? Ended { get; init; }

    /// <summary>Shows that the shop is at work. Nothing can be done meanwhile.</summary>
    public static void ShowWaiting() => UiUtils.ShowCustomPopup("", "Transaction in Progress", "", null, "", null, WaitingHeight, false);

    /// <summary>Closes what <see cref="ShowWaiting"/> has opened: nobody else can.</summary>
    public static void CloseWaiting() => Menus.Close(MenuType.CustomPopup);

    public void Start()
    {
        ShowWaiting();
        GameServices.GetStoreManager().Purchase(productId, Complete, Fail, Defer);
    }

    public static void Defer()
    {
        CloseWaiting();
        PurchaseInformationController.Instance.ShowWithPurchaseDeferred(null);
    }

    /// <summary>Hands over what was paid for, and only then takes the purchase off the list of what is still to be handed over.</summary>
    public bool Complete(Product product)
    {
        CloseWaiting();
        GameServices.GetStoreManager().BuyProduct(productId);
        GameServices.GetPurchaseHandlerService().Commit(product.id);
        UiUtils.ShowCustomPopup(title, "Purchase successful. Thank you very much!", "", null, "Okay", CloseAnswer, AnswerHeight, !ClosesMenu);
        Ended?.Invoke(true);
        return true;
    }

    public void Fail(StoreError error)
    {
        CloseWaiting();
        UiUtils.ShowCustomPopup(title, UiUtils.GetStoreErrorMessage(error), "Okay", Menus.Pop, "", null, AnswerHeight, CanCloseFailure);
        Ended?.Invoke(false);
    }

    private void CloseAnswer()
    {
        Menus.Pop();
        if (ClosesMenu)
        {
            Menus.Pop();
        }
    }
}
