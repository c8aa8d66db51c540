using Nexo;

namespace Outside.Shop;

/// <content>What developers do in the place of banks, parents and the shop's people.</content>
public sealed partial class SimulatedShop
{
    public IReadOnlyList<ShopPurchase> Purchases => Ledger.Purchases;

    /// <summary>Whether one can also answer what a bank or a family would.</summary>
    public bool OffersTrouble { get; set; }

    /// <summary>A closed shop sells nothing from the next opening on.</summary>
    public bool IsClosed
    {
        get => Ledger.IsShopClosed;
        set
        {
            Ledger.IsShopClosed = value;
            Ledger.Save();
        }
    }

    /// <summary>The one who was asked agrees and pays.</summary>
    public void Approve(ShopPurchase deferred)
    {
        deferred.State = ShopPurchaseState.Open;
        if (Ledger.Save() && _customer != null)
        {
            MainThread.Post(() => Tell(purchase => purchase == deferred));
        }
    }

    /// <summary>Refuses a deferred purchase, or takes a paid one back. Nobody tells the program.</summary>
    public void Remove(ShopPurchase purchase)
    {
        Ledger.Purchases.Remove(purchase);
        Ledger.Save();
    }

    /// <summary>Ends a subscription with its running period.</summary>
    public void Cancel(ShopPurchase subscription)
    {
        subscription.CancelDate = Clock.UtcNow;
        Ledger.Save();
    }
}
