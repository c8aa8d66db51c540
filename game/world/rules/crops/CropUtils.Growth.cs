using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Grows, merges and harvests crops.</content>
public static partial class CropUtils
{
    /// <summary>The level from which a plant bears golden fruit.</summary>
    private const int Splendid = 8;

    /// <summary>
    /// Returns whether two plants can be merged: both are of the same kind and level, and below the highest level. Seeds cannot be merged.
    /// </summary>
    public static bool IsMergeable(CropGridData a, CropGridData b) =>
        a.id == b.id && a.level == b.level && a.level > 1 && a.level < GetCropConfig(a).maxLevel;

    /// <summary>
    /// Returns whether two unidentified crops can be merged. There is no highest level, because merging beyond the last level creates a
    /// seed.
    /// </summary>
    public static bool IsMergeable(UnidentifiedCropData a, UnidentifiedCropData b) => a.id == b.id && a.level == b.level;

    /// <summary>Increases the level of a crop or of an unidentified crop.</summary>
    public static void UpgradeCrop(Entity e, int amount)
    {
        if (e.hasUnidentifiedCrop)
        {
            UpgradeUnidentifiedCrop(e, amount);
            return;
        }

        var crop = e.crop.data;
        var wasUnidentified = e.isUnidentifiedSeed;
        crop.level += amount;
        crop.timer = 0;
        e.isUnidentifiedSeed = false;

        var view = e.ViewAs<CropViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        if (wasUnidentified)
        {
            view?.TellWhatItIs();
        }

        if (crop.level > GetDiscoveredLevel(crop.id))
        {
            Discover(e);
        }

        if (UiUtils.GetCurrentCatalogueTab() == CatalogueTab)
        {
            UiUtils.UpdateCatalogueItems(CatalogueTab);
        }

        UiUtils.UpdateDailyChallengeButton();
    }

    /// <summary>Turns a seed into a plant that is ready to harvest.</summary>
    public static void UpgradeSeedToPlant(Entity e)
    {
        var crop = e.crop.data;
        UpgradeCrop(e, crop.hasSeedBoost ? 2 : 1);
        crop.fruitAmount = GetCropConfig(crop).capacity[crop.level - 1];
        e.ViewAs<CropViewController>()?.UpdateVisual();
    }

    /// <summary>Returns the level of the plant into which a seed grows.</summary>
    public static int GetSproutedLevel(bool hasSeedBoost) => hasSeedBoost ? 3 : 2;

    /// <summary>Adds one yield of fruit to a plant.</summary>
    public static void CompleteYieldForCrop(Entity e) => Ripen(e, GetCropConfig(e.crop.data).yield[e.crop.data.level - 1]);

    /// <summary>Fills a plant with fruit.</summary>
    public static void CompleteAllYieldsForCrop(Entity e) => Ripen(e, GetCropConfig(e.crop.data).capacity[e.crop.data.level - 1]);

    /// <summary>Moves the fruit of a crop to the storage.</summary>
    public static void HarvestCrop(Entity e)
    {
        var crop = e.crop.data;
        var amount = crop.fruitAmount;
        if (amount <= 0)
        {
            return;
        }

        if (ProductUtils.CurrentHarvestMultiplier() > 1)
        {
            AnimationUtils.CreateBoostedHarvestEffect(e);
        }

        SessionUtils.HarvestItem(e);
        GameServices.PlayEffect("cropharvested");
        AnimationUtils.CreateHarvestEffect(e, crop.id);
        crop.fruitAmount = 0;
        e.ViewAs<CropViewController>()?.UpdateVisual();
        ProductUtils.AddRemoveProduct(crop.id, amount);
        AnimationUtils.CreateProductCollectionAnimation(e, crop.id, amount);
    }

    private static void Ripen(Entity e, int fruit)
    {
        var crop = e.crop.data;
        if (crop.fruitAmount == 0)
        {
            GameServices.PlayEffect("fruitready");
        }

        crop.fruitAmount = Math.Clamp(crop.fruitAmount + fruit, 0, GetCropConfig(crop).capacity[crop.level - 1]);
        e.ViewAs<CropViewController>()?.UpdateVisual();
        crop.timer = 0;
    }

    private static void Discover(Entity e)
    {
        var crop = e.crop.data;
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
            CropVisualFactory.Instance.GetCropImage(crop.id, crop.level, false),
            crop.id,
            config.capacity[crop.level - 1],
            isGreat: isFirstMerge || crop.level >= Splendid,
            e);
    }

    private static void UpgradeUnidentifiedCrop(Entity e, int amount)
    {
        var crop = e.unidentifiedCrop.data;
        crop.level += amount;
        if (crop.level > ConfigUtils.config.unidentifiedCrop.maxLevel)
        {
            BecomeSeed(e);
            return;
        }

        var view = e.ViewAs<UnidentifiedCropViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        SessionUtils.Increasel1LeavesMerged();
    }

    private static void BecomeSeed(Entity e)
    {
        var position = e.gridElement.origin;
        BoardItems.Discard(e);

        var data = CreateCropData(DrawIdentity(), level: 1, hasSpeedBoost: false);
        var seed = CreateCropEntity(e.Pool, position, data);
        seed.isUnidentifiedSeed = true;
        SessionUtils.Increasel2LeavesMerged();
    }

    /// <summary>
    /// Returns the kind of crop into which unidentified crops turn. The probabilities depend on the crops that the player has unlocked.
    /// </summary>
    private static string DrawIdentity()
    {
        var weights = ConfigUtils.config.unidentifiedCrop.ratiosForHighestUnlocked[PlayerUtils.getLastUnlockedItemType()];
        var id = Util.weightedRandom(weights);

        // The unidentified crop occupies one tile, so its successor must not be larger.
        var isUsable = id != null && GetCropConfig(id).gridSize == IntVector2.one;
        return isUsable ? id! : "tomato";
    }
}
