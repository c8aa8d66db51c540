using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>How far a purchase has come, in the order in which it goes.</summary>
public enum PurchaseMoment
{
    /// <summary>The shop has the money, and the game does not know it.</summary>
    Paid,

    /// <summary>The game has written down that it owes the player something.</summary>
    Stored,

    /// <summary>The player has his goods.</summary>
    Granted,

    /// <summary>The game owes him nothing any more.</summary>
    Committed,

    /// <summary>All is on disk, and the shop has not been told.</summary>
    Saved,

    /// <summary>The shop will not speak of it again.</summary>
    Closed,
}

/// <summary>Waits for a moment of the next purchase in the practice shop, to try out what happens when the program dies just then.</summary>
public static class PurchaseWatch
{
    /// <returns>Ends the waiting.</returns>
    public static Action When(PurchaseMoment moment, Action then)
    {
        var (isPaid, isStored, isOver) = (false, false, false);
        ((SimulatedShop)PlatformServices.Shop).StepReached += step =>
        {
            isPaid |= step == ShopStep.Paid;
            Reach(step switch
            {
                ShopStep.Paid => PurchaseMoment.Paid,
                ShopStep.Confirming => PurchaseMoment.Saved,
                _ => PurchaseMoment.Closed,
            });
        };

        // The goods are written down after the debt.
        GameServices.GetDB().AddListener("PurchaseHandlerPersistencyKey", (_, _) => isStored = true);
        GameServices.GetDB().AddListener(SavedGame.PlayerKey, (_, _) =>
        {
            if (isStored)
            {
                Reach(PurchaseMoment.Stored);
            }
        });
        GameServices.GetStoreManager().OnStoreUpdate += (_, _) => Reach(PurchaseMoment.Granted);
        GameServices.GetStore().OnPurchaseProduct += _ => Reach(PurchaseMoment.Committed);
        return () => isOver = true;

        void Reach(PurchaseMoment reached)
        {
            if (isPaid && reached == moment && !isOver)
            {
                then();
            }
        }
    }
}
