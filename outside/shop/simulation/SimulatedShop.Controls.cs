using Nexo;

namespace Outside.Shop;

/// <content>Controls with which developers act as the bank, the approving parents and the shop's support.</content>
public sealed partial class SimulatedShop
{
    public IReadOnlyList<ShopPurchase> Purchases => Ledger.Purchases;

    /// <summary>Whether the purchase panel has additional buttons for developers, to decline a payment or to require an approval.</summary>
    public bool ShowsFailureButtons { get; set; }

    /// <summary>Whether opening the shop fails. A shop that is already open is not affected.</summary>
    public bool IsClosed
    {
        get => Ledger.IsShopClosed;
        set
        {
            Ledger.IsShopClosed = value;
            Ledger.Save();
        }
    }

    /// <summary>Approves a deferred purchase, so that it counts as paid.</summary>
    public void Approve(ShopPurchase deferred)
    {
        deferred.State = ShopPurchaseState.Unconfirmed;
        if (Ledger.Save() && _listener != null)
        {
            MainThread.Post(() => ReportPurchases(purchase => purchase == deferred));
        }
    }

    /// <summary>Rejects a deferred purchase or revokes a paid one. The program is not notified.</summary>
    public void Remove(ShopPurchase purchase)
    {
        Ledger.Purchases.Remove(purchase);
        Ledger.Save();
    }

    /// <summary>Cancels a subscription, which ends after its current period.</summary>
    public void Cancel(ShopPurchase subscription)
    {
        subscription.CancelDate = Clock.UtcNow;
        Ledger.Save();
    }
}
