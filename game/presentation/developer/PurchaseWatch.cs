using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>The steps of a purchase, in their order.</summary>
public enum PurchaseStage
{
    /// <summary>The shop has received the money. The game does not know about it yet.</summary>
    Paid,

    /// <summary>The game has stored that it owes the player the goods.</summary>
    Stored,

    /// <summary>The player has received the goods.</summary>
    Granted,

    /// <summary>The game has deleted its record of the goods that it owed the player.</summary>
    Committed,

    /// <summary>Everything is saved on disk. The game has not confirmed the purchase to the shop yet.</summary>
    Saved,

    /// <summary>The purchase is confirmed, and the shop will not report it again.</summary>
    Closed,
}

/// <summary>
/// Runs an action when the next purchase in the simulated shop reaches a given step. Used to test what happens if the program is killed
/// there.
/// </summary>
public static class PurchaseWatch
{
    /// <returns>An action that cancels the watch.</returns>
    public static Action RunAtStage(PurchaseStage stage, Action action)
    {
        var (isPaid, isStored, isOver) = (false, false, false);
        ((SimulatedShop)PlatformServices.Shop).StepReached += step =>
        {
            isPaid |= step == ShopStep.Paid;
            Reach(step switch
            {
                ShopStep.Paid => PurchaseStage.Paid,
                ShopStep.Confirming => PurchaseStage.Saved,
                _ => PurchaseStage.Closed,
            });
        };

        // The goods are written down after the debt.
        GameServices.GetDB().AddListener("PurchaseHandlerPersistencyKey", (_, _) => isStored = true);
        GameServices.GetDB().AddListener(SavedGame.PlayerKey, (_, _) =>
        {
            if (isStored)
            {
                Reach(PurchaseStage.Stored);
            }
        });
        GameServices.GetStoreManager().OnStoreUpdate += (_, _) => Reach(PurchaseStage.Granted);
        GameServices.GetStore().OnPurchaseProduct += _ => Reach(PurchaseStage.Committed);
        return () => isOver = true;

        void Reach(PurchaseStage reached)
        {
            if (isPaid && reached == stage && !isOver)
            {
                action();
            }
        }
    }
}
