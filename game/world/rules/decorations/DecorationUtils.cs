using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>The rules of decorations: they are bought, stand there, and can be sold back.</summary>
public static class DecorationUtils
{
    public static DecorationConfigData GetDecorationConfig(string id) => ConfigUtils.config.decoration[id];

    public static DecorationGridData CreateDecorationData(string id) => new() { id = id };

    public static Entity CreateDecorationEntity(Pool pool, IntVector2 position, DecorationGridData data) =>
        GridUtils.CreateItem(pool, "Decoration", position, GetDecorationConfig(data.id).gridSize).AddDecoration(data);

    /// <summary>The new decoration, or none when no place is free.</summary>
    public static Entity? CreateDecorationEntityAtRandomPosition(Pool pool, DecorationGridData data)
    {
        var origin = GridUtils.GetRandomEmptyTileWithSize(pool.gridEntity!, GetDecorationConfig(data.id).gridSize);
        return origin.x < 0 ? null : CreateDecorationEntity(pool, origin, data);
    }

    /// <summary>Buys a decoration; false when the gold or the room for it is missing.</summary>
    public static bool BuyDecoration(string id)
    {
        var cost = GetDecorationConfig(id).purchaseCost;
        if (PlayerUtils.game.player.softCurrency < cost)
        {
            Refusals.NotEnoughGold();
            return false;
        }

        if (CreateDecorationEntityAtRandomPosition(Pools.sharedInstance.game!, CreateDecorationData(id)) == null)
        {
            Refusals.NoEmptySpace();
            return false;
        }

        PlayerUtils.SpendSoftCurrency(cost);
        AnalyticsUtils.SendEconSpendEvent("buy", id, 1, cost);
        GameServices.PlayEffect("productpurchased");
        return true;
    }

    /// <summary>Sells the decoration that is selected in the info panel.</summary>
    public static void SellDecoration(Entity e)
    {
        if (UiUtils.Decoration.GetCurrentDecoration() is not { IsEnabled: true, isDestroy: false } sold)
        {
            return;
        }

        var id = sold.decoration.data.id;
        var reward = GetDecorationConfig(id).sellPrice;
        PlayerUtils.EarnSoftCurrency(reward);
        GridUtils.Remove(sold.gridElement.gridEntity, sold.gridElement.origin);
        sold.IsDestroy(true);
        AnalyticsUtils.SendEconEarnEvent("sell", id, 1, reward);
        AnimationUtils.CreateCoinCollectionAnimation(reward, sold.position.value);
    }

    public static bool IsDecorationUnlocked(string id) => PlayerUtils.game.player.xpLevel >= GetDecorationConfig(id).unlockLevel;

    /// <summary>The first decoration that the shop offers from a player's level on; its id is none when there is none.</summary>
    public static DecorationConfigData GetUnlockedBuilding(int level) =>
        ConfigUtils.config.decoration.Values.FirstOrDefault(decoration => decoration.unlockLevel == level);

    public static void UpdateDecorationLocks()
    {
        if (UiUtils.Shop.GetCurrentTab() == "decoration")
        {
            UiUtils.Shop.UpdateShopList("decoration");
        }
    }
}
