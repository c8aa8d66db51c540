using Nexo;
using Vrelworks.Framework.Services.CRM;

namespace Vrelworks.Orchado;

/// <summary>Gives the player gifts from the studio and paid goods: gold or any product.</summary>
/// <remarks>
/// The same gift may be delivered several times, for example after a crash, but the player gets it only once. Its receipt is confirmed only
/// after the game was saved to disk.
/// </remarks>
public sealed class GiftBox : ICRMServiceRedeemGift, ICRMServiceRedeemCode
{
    public const string Gold = "gold";

    private static PlayerData Player => PlayerUtils.game.player;

    public string GetProductType() => Gold;

    public bool CompleteRedeem(RedeemedCodeData redeemedCodeData)
    {
        if (!SavedGame.HasFarm || !TryGive([(redeemedCodeData.product, redeemedCodeData.amount)]))
        {
            return false;
        }

        PlayerUtils.Save();
        return true;
    }

    public bool CompleteRedeem(List<RedeemGiftData> redeemedGifts)
    {
        if (!SavedGame.HasFarm)
        {
            return false;
        }

        foreach (var gift in redeemedGifts)
        {
            if (gift.id != null && !Player.takenGifts.Contains(gift.id) && TryGive(gift))
            {
                Player.takenGifts.Add(gift.id);
            }
        }

        var taken = redeemedGifts.FindAll(static gift => gift.id != null && Player.takenGifts.Contains(gift.id));
        if (taken.Count > 0 && SavedGame.SaveToDisk())
        {
            GameServices.GetGifts().ValidateRedeemGift([.. taken.Select(static gift => gift.id!)]);
        }

        return taken.Count == redeemedGifts.Count;
    }

    /// <summary>
    /// Gives the player goods that they have paid for, once per transaction. Returns whether the goods are saved to disk.
    /// </summary>
    public static bool Take(string transactionId, (string? Product, int Amount)[] goods)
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

    private static bool TryGive(RedeemGiftData gift) => TryGive(
        gift.payload is { Length: > 0 } parts ? [.. parts.Select(static part => (part.id, part.amount))] : [(gift.product, gift.amount)]);

    /// <summary>Gives the player all of the goods, or nothing if any of them is unknown.</summary>
    private static bool TryGive((string? Product, int Amount)[] goods)
    {
        if (!Array.TrueForAll(goods, static good => good.Amount > 0 && (good.Product == Gold || ConfigUtils.config.products.ContainsKey(good.Product ?? ""))))
        {
            EngineConsole.LogError($"The farm has no place for this gift: {string.Join(", ", goods)}");
            return false;
        }

        foreach (var (product, amount) in goods)
        {
            if (product == Gold)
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
