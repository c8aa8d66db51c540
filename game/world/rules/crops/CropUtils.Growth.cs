using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Grows, merges and harvests crops.</content>
public static partial class CropUtils
{
    /// <summary>The lowest level at which a plant bears golden fruit.</summary>
    private const int GoldenFruitLevel = 8;

    /// <summary>
    /// Returns whether two plants can be merged: both are of the same kind and level, and below the highest level. Seeds cannot be merged.
    /// </summary>
    public static bool IsMergeable(CropGridData a, CropGridData b) =>
        a.id == b.id && a.level == b.level && a.level > 1 && a.level < GetCropConfig(a).maxLevel;

    /// <summary>
    /// Returns whether two unidentified crops can be merged. This is possible even at the highest level, where merging creates a seed.
    /// </summary>
    public static bool IsMergeable(UnidentifiedCropData a, UnidentifiedCropData b) => a.id == b.id && a.level == b.level;

    /// <summary>Raises the level of a crop by the given amount. Also works for unidentified crops.</summary>
    public static void UpgradeCrop(Entity entity, int amount)
    {
        if (entity.hasUnidentifiedCrop)
        {
            UpgradeUnidentifiedCrop(entity, amount);
            return;
        }

        var crop = entity.crop.data;
        var wasUnidentified = entity.isUnidentifiedSeed;
        crop.level += amount;
        crop.timer = 0;
        entity.isUnidentifiedSeed = false;

        var view = entity.FindView<CropViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        if (wasUnidentified)
        {
            view?.ShowCropName();
        }

        if (crop.level > GetDiscoveredLevel(crop.id))
        {
            RecordDiscovery(entity);
        }

        if (UiUtils.GetCurrentCatalogueTab() == CatalogueTab)
        {
            UiUtils.UpdateCatalogueItems(CatalogueTab);
        }

        UiUtils.UpdateDailyChallengeButton();
    }

    /// <summary>Turns a seed into a plant that is ready to harvest.</summary>
    public static void UpgradeSeedToPlant(Entity entity)
    {
        var crop = entity.crop.data;
        UpgradeCrop(entity, crop.hasSeedBoost ? 2 : 1);
        crop.fruitAmount = GetCropConfig(crop).capacity[crop.level - 1];
        entity.FindView<CropViewController>()?.UpdateVisual();
    }

    /// <summary>Returns the level of the plant that a seed grows into.</summary>
    public static int GetSproutedLevel(bool hasSeedBoost) => hasSeedBoost ? 3 : 2;

    /// <summary>Adds the fruit that a plant produces in one growth interval.</summary>
    public static void CompleteYieldForCrop(Entity entity)
    {
        var crop = entity.crop.data;
        AddFruit(entity, GetCropConfig(crop).yield[crop.level - 1]);
    }

    /// <summary>Fills a plant with as much fruit as it can bear.</summary>
    public static void CompleteAllYieldsForCrop(Entity entity)
    {
        var crop = entity.crop.data;
        AddFruit(entity, GetCropConfig(crop).capacity[crop.level - 1]);
    }

    /// <summary>Moves the fruit of a crop into the player's storage.</summary>
    public static void HarvestCrop(Entity entity)
    {
        var crop = entity.crop.data;
        var amount = crop.fruitAmount;
        if (amount <= 0)
        {
            return;
        }

        if (ProductUtils.CurrentHarvestMultiplier() > 1)
        {
            AnimationUtils.CreateBoostedHarvestEffect(entity);
        }

        SessionUtils.HarvestItem(entity);
        GameServices.PlayEffect("cropharvested");
        AnimationUtils.CreateHarvestEffect(entity, crop.id);
        crop.fruitAmount = 0;
        entity.FindView<CropViewController>()?.UpdateVisual();
        ProductUtils.AddRemoveProduct(crop.id, amount);
        AnimationUtils.CreateProductCollectionAnimation(entity, crop.id, amount);
    }

    private static void AddFruit(Entity entity, int fruitAmount)
    {
        var crop = entity.crop.data;
        if (crop.fruitAmount == 0)
        {
            GameServices.PlayEffect("fruitready");
        }

        crop.fruitAmount = Math.Clamp(crop.fruitAmount + fruitAmount, 0, GetCropConfig(crop).capacity[crop.level - 1]);
        entity.FindView<CropViewController>()?.UpdateVisual();
        crop.timer = 0;
    }

    /// <summary>
    /// Records that the player has grown a crop to a new level. If the plant was created by merging, also shows it in a dialog.
    /// </summary>
    private static void RecordDiscovery(Entity entity)
    {
        var crop = entity.crop.data;
        var previousLevel = GetDiscoveredLevel(crop.id);
        SetDiscoveredLevel(crop.id, crop.level);
        GameServices.PlayEffect("cropdiscovered");
        AnalyticsUtils.SendDiscoverEvent(crop.id, crop.level);

        // Levels that a seed reaches on its own are not announced.
        var sproutedLevel = GetSproutedLevel(crop.hasSeedBoost);
        if (crop.level <= sproutedLevel)
        {
            return;
        }

        var isFirstMerge = previousLevel <= sproutedLevel;
        var config = GetCropConfig(crop);
        UiUtils.ShowItemDiscoveredPopup(
            config.plantNames[crop.level - 1],
            CropVisualFactory.Instance.GetCropImage(crop.id, crop.level, hasSeedBoost: false),
            crop.id,
            config.capacity[crop.level - 1],
            isGreat: isFirstMerge || crop.level >= GoldenFruitLevel,
            item: entity);
    }

    private static void UpgradeUnidentifiedCrop(Entity entity, int levelCount)
    {
        var crop = entity.unidentifiedCrop.data;
        crop.level += levelCount;
        if (crop.level > ConfigUtils.config.unidentifiedCrop.maxLevel)
        {
            ReplaceWithSeed(entity);
            return;
        }

        var view = entity.FindView<UnidentifiedCropViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        SessionUtils.Increasel1LeavesMerged();
    }

    private static void ReplaceWithSeed(Entity entity)
    {
        var position = entity.gridElement.origin;
        BoardItems.Remove(entity);

        var seedData = CreateCropData(SelectRandomCrop(), level: 1, hasSeedBoost: false);
        var seed = CreateCropEntity(entity.Pool, position, seedData);
        seed.isUnidentifiedSeed = true;
        SessionUtils.Increasel2LeavesMerged();
    }

    /// <summary>
    /// Returns a random kind of crop that an unidentified crop turns into. The probabilities depend on the crops that the player has
    /// unlocked.
    /// </summary>
    private static string SelectRandomCrop()
    {
        var weights = ConfigUtils.config.unidentifiedCrop.ratiosForHighestUnlocked[PlayerUtils.getLastUnlockedItemType()];
        var cropId = Util.weightedRandom(weights);

        // The unidentified crop occupies one tile, so its successor must not be larger.
        var isUsable = cropId != null && GetCropConfig(cropId).gridSize == IntVector2.one;
        return isUsable ? cropId! : "tomato";
    }
}
