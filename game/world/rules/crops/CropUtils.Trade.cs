using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Buys, sells and accelerates crops.</content>
public static partial class CropUtils
{
    /// <summary>Buys a crop and places it at a random free position.</summary>
    /// <remarks>If the player does not have enough gold or space, shows a message and returns null.</remarks>
    /// <param name="spendCoin">Whether the player pays for the crop.</param>
    public static Entity? BuyCrop(string id, int level, bool spendCoin)
    {
        var crop = TryBuyCrop(id, level, spendCoin);
        UiUtils.UpdateDailyChallengeButton();
        return crop;
    }

    private static Entity? TryBuyCrop(string id, int level, bool spendCoin)
    {
        var config = GetCropConfig(id);
        var cost = config.purchaseCost[level - 1];
        if (spendCoin && PlayerUtils.game.player.softCurrency < cost)
        {
            ErrorPopups.ShowNotEnoughGold();
            return null;
        }

        var pool = Pools.sharedInstance.game!;
        var isSeed = level == 1;
        var hasSeedBoost = isSeed && pool.hasSeedBoost;
        var crop = CreateCropEntityAtRandomPosition(pool, CreateCropData(id, level, hasSeedBoost));
        if (crop == null)
        {
            ErrorPopups.ShowNoEmptySpace(config.gridSize);
            return null;
        }

        GameServices.PlayEffect("productpurchasedsmall");
        if (spendCoin)
        {
            PlayerUtils.SpendSoftCurrency(cost);
            AnalyticsUtils.SendEconSpendEvent("buy", id, level, cost);
        }

        return crop;
    }

    /// <summary>Sells a crop, or removes it without payment. Its fruit is moved into the player's storage.</summary>
    /// <param name="takeReward">Whether the player is paid for the crop.</param>
    public static void SellCrop(Entity entity, bool takeReward)
    {
        HarvestCrop(entity);
        var crop = entity.crop.data;
        var reward = GetCropConfig(crop).sellReward[crop.level - 1];
        BoardItems.Remove(entity);
        if (takeReward)
        {
            PlayerUtils.EarnSoftCurrency(reward);
            AnalyticsUtils.SendEconEarnEvent("sell", crop.id, crop.level, reward);
        }

        if (reward < 1)
        {
            GameServices.PlayEffect("cropdestroyed");
        }

        // The coins are shown even if the caller pays another reward instead.
        AnimationUtils.CreateCoinCollectionAnimation(reward, entity.viewPosition);
        UiUtils.UpdateDailyChallengeButton();
    }

    /// <summary>
    /// Grows a seed or fills a plant with fruit immediately, as the reward for watching a video. Shows a message instead if the player owns
    /// less gold than the balance data requires. The gold is not spent.
    /// </summary>
    public static void AccelerateCrop(Entity entity)
    {
        if (!entity.hasCrop)
        {
            return;
        }

        var crop = entity.crop.data;
        var config = GetCropConfig(crop);
        var cost = config.quickGrowCost[crop.level - 1];
        if (PlayerUtils.game.player.softCurrency < cost)
        {
            Main.GetInstance().menuManager.Pop();
            Popup.ShowMessage("Info", "not enough gold!");
            EngineConsole.Log("Dont have enough currency.");
            return;
        }

        var capacity = config.capacity[crop.level - 1];
        var ripeness = capacity == 0 ? 0 : crop.fruitAmount / (float)capacity;
        var isSeed = crop.level == 1;
        if (isSeed)
        {
            UpgradeSeedToPlant(entity);
        }
        else
        {
            CompleteAllYieldsForCrop(entity);
        }

        // The level of a seed has changed, so this is not always the cost from above.
        AnalyticsUtils.SendAccelerateEvent(crop.id, crop.level, config.quickGrowCost[crop.level - 1], ripeness);
        GameServices.PlayEffect("productpurchased");
        UiUtils.Player.UpdateGold();
        UiUtils.Crop.UpdateItemInfoPanel();
    }
}
