using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Advances, feeds and merges animal pens, and collects their products.</content>
public static partial class AnimalUtils
{
    /// <summary>
    /// Advances the construction or the production of a pen by the given number of seconds. Does nothing if the number is not positive.
    /// </summary>
    public static void AddTimeForAnimals(Entity entity, float seconds)
    {
        var animal = entity.animal.data;
        var wasUnderConstruction = animal.isUnderConstruction;
        var previousAmount = animal.productAmount;
        var isWorking = animal.isUnderConstruction || animal.isActive;
        if (seconds <= 0 || !isWorking)
        {
            return;
        }

        OfflineProgress.Advance(animal, seconds);
        UpdateInfoPanel(entity);

        var view = entity.FindView<AnimalViewController>();
        if (wasUnderConstruction && !animal.isUnderConstruction)
        {
            view?.Ready();
        }

        if (wasUnderConstruction || animal.productAmount != previousAmount || !animal.isActive)
        {
            view?.UpdateVisual();
        }
    }

    /// <summary>Feeds the animals of the pen that the info panel shows.</summary>
    public static void FeedAnimal()
    {
        if (UiUtils.Animal.GetCurrentAnimal() is not { hasAnimal: true } pen)
        {
            return;
        }

        var animal = pen.animal.data;
        animal.isActive = true;
        pen.FindView<AnimalViewController>()?.UpdateVisual();

        var config = GetAnimalConfig(animal.id);
        var feedCost = config.feedCost[animal.level - 1];
        ProductUtils.RemoveProduct(config.animalFeed, feedCost);

        var productInterval = config.productInterval[animal.level - 1];
        var expectedAmount = productInterval == 0 ? 0 : config.activeInterval[animal.level - 1] / productInterval;
        AnalyticsUtils.SendCraftEvent(config.productId, expectedAmount, config.animalFeed, feedCost);
        PlayAnimalSound(animal.id, cowSound: "cow_pickedup", chickenSound: "chicken_pickedup");
    }

    /// <summary>Returns whether the pen has no space for more products.</summary>
    public static bool IsStorageFull(AnimalGridData animal) =>
        animal.productAmount >= GetAnimalConfig(animal.id).capacity[animal.level - 1];

    /// <summary>Moves the finished products of a pen into the player's storage.</summary>
    public static void CollectProducts(Entity entity)
    {
        var animal = entity.animal.data;
        var amount = animal.productAmount;
        if (amount <= 0)
        {
            return;
        }

        var productId = GetAnimalConfig(animal.id).productId;
        ProductUtils.AddRemoveProduct(productId, amount);
        animal.productAmount = 0;
        if (ProductUtils.CurrentHarvestMultiplier() > 1)
        {
            AnimationUtils.CreateBoostedHarvestEffect(entity);
        }

        UpdateInfoPanel(entity);
        entity.FindView<AnimalViewController>()?.UpdateVisual();
        AnimationUtils.CreateProductCollectionAnimation(entity, productId, amount);
        AnimationUtils.CreateHarvestEffect(entity, productId);
        PlayAnimalSound(animal.id, cowSound: "cow_harvest", chickenSound: "chickeng_harvest");
    }

    /// <summary>
    /// Returns whether two pens can be merged: both are finished, of the same kind and level, and below the highest level.
    /// </summary>
    public static bool IsMergeable(AnimalGridData first, AnimalGridData second) =>
        !first.isUnderConstruction && !second.isUnderConstruction
        && first.id == second.id && first.level == second.level && first.level < GetAnimalConfig(first.id).maxLevel;

    /// <summary>
    /// Increases the level of a pen by one. The animals must be fed again. Shows a popup if the player has never had this level before.
    /// </summary>
    public static void UpgradeAnimal(Entity entity)
    {
        var animal = entity.animal.data;
        animal.level++;
        animal.isActive = false;
        animal.productTimer = 0;
        animal.generalTimer = 0;
        entity.FindView<AnimalViewController>()?.UpdateVisual();
        if (animal.level <= GetDiscoveredLevel(animal.id))
        {
            return;
        }

        SetDiscoveredLevel(animal.id, animal.level);
        GameServices.PlayEffect("cropdiscovered");
        AnalyticsUtils.SendDiscoverEvent(animal.id, animal.level);
        var config = GetAnimalConfig(animal.id);
        UiUtils.ShowItemDiscoveredPopup(
            config.penNames[animal.level - 1],
            AnimalVisualFactory.Instance.GetPreviewSprite(animal.id, animal.level),
            config.productId,
            config.capacity[animal.level - 1],
            item: entity);
    }

    /// <summary>
    /// Completes the construction of a pen, or fills it with products if the animals have been fed, as the reward for watching a video.
    /// </summary>
    /// <param name="wasFed">
    /// Whether the animals were fed when the video started. The pen is filled even if their food has run out since.
    /// </param>
    public static void AccelerateAnimal(Entity entity, bool wasFed = false)
    {
        if (!entity.hasAnimal)
        {
            return;
        }

        var animal = entity.animal.data;
        var config = GetAnimalConfig(animal.id);
        var capacity = config.capacity[animal.level - 1];
        var productInterval = config.productInterval[animal.level - 1];
        var isFed = !animal.isUnderConstruction && (animal.isActive || wasFed);
        if (animal.isUnderConstruction)
        {
            AnalyticsUtils.SendAccelerateEvent(animal.id, animal.level, currencyAmount: 0, animal.generalTimer / config.constructionTime);
        }
        else if (isFed)
        {
            var progress = animal.isActive ? animal.generalTimer / config.activeInterval[animal.level - 1] : 1;
            AnalyticsUtils.SendAccelerateEvent(config.productId, animal.level, currencyAmount: 0, progress);
        }

        // The current product may already be partly finished.
        var missingAfterCurrentProduct = capacity - animal.productAmount - 1;
        var timeUntilFull = productInterval - animal.productTimer + (missingAfterCurrentProduct * productInterval);

        // The balance data ensures that filling a new pen takes longer than building it, so this also completes the construction.
        AddTimeForAnimals(entity, timeUntilFull);
        if (!isFed)
        {
            return;
        }

        // The last product is finished at the very end of the added time. The pen may become inactive at the same moment, and would then
        // lose it.
        animal.productAmount = capacity;
        animal.productTimer = 0;
        UpdateInfoPanel(entity);
        entity.FindView<AnimalViewController>()?.UpdateVisual();
    }

    private static void UpdateInfoPanel(Entity entity)
    {
        if (UiUtils.Animal.GetCurrentAnimal() == entity)
        {
            UiUtils.Animal.UpdateInfoPanel();
        }
    }

    private static void PlayAnimalSound(string id, string cowSound, string chickenSound)
    {
        switch (id)
        {
            case "cow":
                GameServices.PlayEffect(cowSound);
                break;
            case "chicken":
                GameServices.PlayEffect(chickenSound);
                break;
        }
    }
}
