using Nexo;
using Vrelworks.Framework.Services.CRM;

namespace Vrelworks.Orchado;

/// <summary>Gives the player gold or products, as a gift from the studio or after a payment.</summary>
/// <remarks>
/// The same gift may be delivered several times, for example after a crash, but the player gets it only once. Its receipt is confirmed only
/// after the game has been saved to disk.
/// </remarks>
public sealed class GiftReceiver : ICRMServiceRedeemGift, ICRMServiceRedeemCode
{
    public const string GoldId = "gold";

    private static PlayerData Player => PlayerUtils.game.player;

    public string GetProductType() => GoldId;

    public bool CompleteRedeem(RedeemedCodeData redeemedCodeData)
    {
        if (!SavedGame.HasFarm)
        {
            return false;
        }

        var isGiven = TryGive([(redeemedCodeData.product, redeemedCodeData.amount)]);
        if (isGiven)
        {
            PlayerUtils.Save();
        }

        return isGiven;
    }

    public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
    {
        if (!SavedGame.HasFarm)
        {
            return false;
        }

        foreach (var gift in redeemedGifts)
        {
            if (gift.id != null && !IsReceived(gift) && TryGive(gift))
            {
                Player.takenGifts.Add(gift.id);
            }
        }

        var receivedGifts = redeemedGifts.FindAll(IsReceived);
        if (receivedGifts.Count > 0 && SavedGame.SaveToDisk())
        {
            // Confirms the gifts to the backend, which would otherwise send them again.
            GameServices.GetGiftService().ValidateRedeemGift([.. receivedGifts.Select(static gift => gift.id!)]);
        }

        return receivedGifts.Count == redeemedGifts.Count;
    }

    /// <summary>
    /// Grants the goods that the player has paid for, but only once per transaction. Returns true if they have been granted, now or
    /// earlier, and saved to disk.
    /// </summary>
    public static bool TryGivePurchase(string transactionId, (string? Product, int Amount)[] goods)
    {
        if (!SavedGame.HasFarm)
        {
            return false;
        }

        if (!Player.takenGifts.Contains(transactionId) && TryGive(goods))
        {
            Player.takenGifts.Add(transactionId);
        }

        return Player.takenGifts.Contains(transactionId) && SavedGame.SaveToDisk();
    }

    private static bool IsReceived(RedeemGiftData gift) => gift.id != null && Player.takenGifts.Contains(gift.id);

    private static bool TryGive(RedeemGiftData gift)
    {
        if (gift.payload is not { Length: > 0 })
        {
            return TryGive([(gift.product, gift.amount)]);
        }

        return TryGive([.. gift.payload.Select(static item => (item.id, item.amount))]);
    }

    private static bool IsValidItem((string? Product, int Amount) item)
    {
        if (item.Product == null || item.Amount <= 0)
        {
            return false;
        }

        return item.Product == GoldId || ConfigUtils.config.products.ContainsKey(item.Product);
    }

    /// <summary>
    /// Gives the player all of the goods. Returns false and gives nothing if any product is unknown or any amount is invalid.
    /// </summary>
    private static bool TryGive((string? Product, int Amount)[] goods)
    {
        if (!Array.TrueForAll(goods, IsValidItem))
        {
            EngineConsole.LogError($"The gift contains an unknown product or an invalid amount: {string.Join(", ", goods)}");
            return false;
        }

        foreach (var (product, amount) in goods)
        {
            if (product == GoldId)
            {
                PlayerUtils.EarnSoftCurrency(amount);
            }
            else
            {
                ProductUtils.AddProduct(product!, amount);
            }
        }

        return true;
    }
}
