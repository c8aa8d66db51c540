using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Time, feeding, collecting and merging.</content>
public static partial class AnimalUtils
{
    /// <summary>Lets time pass in a pen, however much it is. A clock that was set back takes nothing away.</summary>
    public static void AddTimeForAnimals(Entity e, float timeDiff)
    {
        var animal = e.animal.data;
        var (wasUnderConstruction, wasActive, products) = (animal.isUnderConstruction, animal.isActive, animal.productAmount);
        if (timeDiff <= 0 || (!wasUnderConstruction && !wasActive))
        {
            return;
        }

        TimeAway.Credit(animal, timeDiff);
        RefreshPanel(e);
        var view = e.ViewAs<AnimalViewController>();
        if (wasUnderConstruction && !animal.isUnderConstruction)
        {
            view?.Ready();
        }

        if (wasUnderConstruction || animal.productAmount != products || !animal.isActive)
        {
            view?.UpdateVisual();
        }
    }

    /// <summary>Feeds the pen that is selected in the info panel.</summary>
    public static void FeedAnimal()
    {
        if (UiUtils.Animal.GetCurrentAnimal() is not { hasAnimal: true } pen)
        {
            return;
        }

        var animal = pen.animal.data;
        var config = GetAnimalConfig(animal.id);
        var at = animal.level - 1;
        animal.isActive = true;
        pen.ViewAs<AnimalViewController>()?.UpdateVisual();
        ProductUtils.RemoveProduct(config.animalFeed, config.feedCost[at]);
        var crafted = config.productInterval[at] == 0 ? 0 : config.activeInterval[at] / config.productInterval[at];
        AnalyticsUtils.SendCraftEvent(config.productId, crafted, config.animalFeed, config.feedCost[at]);
        PlaySound(animal.id, "cow_pickedup", "chicken_pickedup");
    }

    /// <summary>Whether there is no room for more products.</summary>
    public static bool IsFull(AnimalGridData animal) => animal.productAmount >= GetAnimalConfig(animal.id).capacity[animal.level - 1];

    /// <summary>Brings the products of a pen to storage.</summary>
    public static void CollectProducts(Entity e)
    {
        var animal = e.animal.data;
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
            AnimationUtils.CreateBoostedHarvestEffect(e);
        }

        RefreshPanel(e);
        e.ViewAs<AnimalViewController>()?.UpdateVisual();
        AnimationUtils.CreateProductCollectionAnimation(e, productId, amount);
        AnimationUtils.CreateHarvestEffect(e, productId);
        PlaySound(animal.id, "cow_harvest", "chickeng_harvest");
    }

    /// <summary>Two built pens of the same animal and level, below the highest.</summary>
    public static bool IsMergeable(AnimalGridData i1, AnimalGridData i2) =>
        !i1.isUnderConstruction && !i2.isUnderConstruction
        && i1.id == i2.id && i1.level == i2.level && i1.level < GetAnimalConfig(i1.id).maxLevel;

    /// <summary>Raises a pen by one level; its animals are hungry again.</summary>
    public static void UpgradeAnimal(Entity e)
    {
        var animal = e.animal.data;
        animal.level++;
        animal.isActive = false;
        animal.productTimer = 0;
        animal.generalTimer = 0;
        e.ViewAs<AnimalViewController>()?.UpdateVisual();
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
            item: e);
    }

    /// <summary>Gives a pen the time that it needs to fill up, for a player who watched a video.</summary>
    /// <param name="wasFed">Whether the animals still ate when the video began. The pen is filled also when they took their last bite under it.</param>
    public static void AccelerateAnimal(Entity e, bool wasFed = false)
    {
        if (!e.hasAnimal)
        {
            return;
        }

        var animal = e.animal.data;
        var config = GetAnimalConfig(animal.id);
        var at = animal.level - 1;
        var isFed = !animal.isUnderConstruction && (animal.isActive || wasFed);
        if (animal.isUnderConstruction)
        {
            AnalyticsUtils.SendAccelerateEvent(animal.id, animal.level, 0, animal.generalTimer / config.constructionTime);
        }
        else if (isFed)
        {
            var eaten = animal.isActive ? animal.generalTimer / config.activeInterval[at] : 1;
            AnalyticsUtils.SendAccelerateEvent(config.productId, animal.level, 0, eaten);
        }

        var interval = config.productInterval[at];
        AddTimeForAnimals(e, interval - animal.productTimer + ((config.capacity[at] - animal.productAmount - 1) * interval));
        if (isFed)
        {
            // The last product falls due exactly at the end of that time, and a pen that falls asleep then would lose it.
            animal.productAmount = config.capacity[at];
            animal.productTimer = 0;
            RefreshPanel(e);
            e.ViewAs<AnimalViewController>()?.UpdateVisual();
        }
    }

    private static void RefreshPanel(Entity e)
    {
        if (UiUtils.Animal.GetCurrentAnimal() == e)
        {
            UiUtils.Animal.UpdateInfoPanel();
        }
    }

    private static void PlaySound(string id, string cow, string chicken)
    {
        if (id is "cow" or "chicken")
        {
            GameServices.PlayEffect(id == "cow" ? cow : chicken);
        }
    }
}
