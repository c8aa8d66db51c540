using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>The stages of a purchase, in chronological order.</summary>
public enum PurchaseStage
{
    /// <summary>The shop has received the money. The game does not know about it yet.</summary>
    Paid,

    /// <summary>The game has saved which goods it still owes the player.</summary>
    Stored,

    /// <summary>The player has received the goods.</summary>
    Granted,

    /// <summary>The game has deleted its record of the goods that it owed the player.</summary>
    Committed,

    /// <summary>The player's new goods are saved on disk. The shop has not stored the game's confirmation of the purchase yet.</summary>
    Saved,

    /// <summary>The purchase is confirmed, and the shop will not report it again.</summary>
    Closed,
}

/// <summary>
/// Runs an action when a purchase in the simulated shop reaches a given stage. Used to test what happens if the program is killed at that
/// stage.
/// </summary>
public static class PurchaseWatch
{
    /// <summary>Runs an action each time a purchase reaches a stage, until the watch is cancelled.</summary>
    /// <returns>An action that cancels the watch.</returns>
    public static Action RunAtStage(PurchaseStage stage, Action action)
    {
        var isPaid = false;
        var areGoodsStored = false;
        var isCancelled = false;

        ((SimulatedShop)PlatformServices.Shop).StepReached += step =>
        {
            isPaid |= step == ShopPurchaseStep.Paid;
            OnStageReached(ToStage(step));
        };

        // The game first stores which goods it owes, and then saves the player. PurchaseStage.Stored is reached after both.
        GameServices.GetDB().AddListener("PurchaseHandlerPersistencyKey", (_, _) => areGoodsStored = true);
        GameServices.GetDB().AddListener(SavedGame.PlayerKey, (_, _) =>
        {
            if (areGoodsStored)
            {
                OnStageReached(PurchaseStage.Stored);
            }
        });
        GameServices.GetStoreManager().OnStoreUpdate += (_, _) => OnStageReached(PurchaseStage.Granted);
        GameServices.GetStore().OnPurchaseProduct += _ => OnStageReached(PurchaseStage.Committed);
        return () => isCancelled = true;

        void OnStageReached(PurchaseStage reachedStage)
        {
            // The game also saves and grants benefits without a purchase, so a payment must come first.
            if (isPaid && reachedStage == stage && !isCancelled)
            {
                action();
            }
        }
    }

    private static PurchaseStage ToStage(ShopPurchaseStep step) => step switch
    {
        ShopPurchaseStep.Paid => PurchaseStage.Paid,
        ShopPurchaseStep.Confirming => PurchaseStage.Saved,
        _ => PurchaseStage.Closed,
    };
}
