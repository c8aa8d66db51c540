using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Buying, selling and hurrying.</content>
public static partial class CropUtils
{
    /// <summary>Puts a new crop somewhere on the board, for its price when <paramref name="spendCoin"/> is set.</summary>
    /// <returns>The crop, or none when the gold or the room for it is missing.</returns>
    public static Entity? BuyCrop(string id, int level, bool spendCoin)
    {
        Entity? crop = null;
        var cost = GetCropConfig(id).purchaseCost[level - 1];
        var pool = Pools.sharedInstance.game!;
        if (spendCoin && PlayerUtils.game.player.softCurrency < cost)
        {
            ErrorPopups.ShowNotEnoughGold();
        }
        else if ((crop = CreateCropEntityAtRandomPosition(pool, CreateCropData(id, level, level == 1 && pool.hasSeedBoost))) == null)
        {
            ErrorPopups.ShowNoEmptySpace(GetCropConfig(id).gridSize);
        }
        else
        {
            GameServices.PlayEffect("productpurchasedsmall");
            if (spendCoin)
            {
                PlayerUtils.SpendSoftCurrency(cost);
                AnalyticsUtils.SendEconSpendEvent("buy", id, level, cost);
            }
        }

        UiUtils.UpdateDailyChallengeButton();
        return crop;
    }

    /// <summary>Takes a crop off the farm; its fruit goes to storage.</summary>
    public static void SellCrop(Entity e, bool takeReward)
    {
        HarvestCrop(e);
        var crop = e.crop.data;
        var reward = GetCropConfig(crop).sellReward[crop.level - 1];
        BoardItems.Discard(e);
        if (takeReward)
        {
            PlayerUtils.EarnSoftCurrency(reward);
            AnalyticsUtils.SendEconEarnEvent("sell", crop.id, crop.level, reward);
        }

        if (reward < 1)
        {
            GameServices.PlayEffect("cropdestroyed");
        }

        AnimationUtils.CreateCoinCollectionAnimation(reward, e.viewPosition);
        UiUtils.UpdateDailyChallengeButton();
    }

    /// <summary>Lets a crop sprout or fill at once, for a player who watched a video and holds enough gold.</summary>
    public static void AccelerateCrop(Entity e)
    {
        if (!e.hasCrop)
        {
            return;
        }

        var crop = e.crop.data;
        var config = GetCropConfig(crop);
        if (PlayerUtils.game.player.softCurrency < config.quickGrowCost[crop.level - 1])
        {
            Main.GetInstance().menuManager.Pop();
            Popup.ShowMessage("Info", "not enough gold!");
            EngineConsole.Log("Dont have enough currency.");
            return;
        }

        var capacity = config.capacity[crop.level - 1];
        var ripeness = capacity == 0 ? 0 : crop.fruitAmount / (float)capacity;
        if (crop.level == 1)
        {
            UpgradeSeedToPlant(e);
        }
        else
        {
            CompleteAllYieldsForCrop(e);
        }

        AnalyticsUtils.SendAccelerateEvent(crop.id, crop.level, config.quickGrowCost[crop.level - 1], ripeness);
        GameServices.PlayEffect("productpurchased");
        UiUtils.Player.UpdateGold();
        UiUtils.Crop.UpdateItemInfoPanel();
    }
}
