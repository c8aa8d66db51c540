namespace Vrelworks.Orchado;

/// <summary>
/// Advances the growth of crops and the work of buildings and animal pens in a single step, usually by the time that the player was away.
/// </summary>
/// <remarks>While the player is on the farm, animal pens and constructions advance in the same way in each frame.</remarks>
public static class OfflineProgress
{
    private const float MaximumTimer = 365 * 24 * 3600;

    /// <summary>
    /// The maximum difference between the timers of an animal pen that can result from rounding errors, in seconds. The errors add up over
    /// thousands of frames.
    /// </summary>
    private const float MaximumRoundingError = 1;

    /// <summary>Returns the seconds since a local or UTC time, or 0 if that time is in the future because the clock was set back.</summary>
    public static float GetSecondsSince(DateTime time)
    {
        var elapsed = Nexo.Clock.UtcNow - time.ToUniversalTime();
        return (float)Math.Max(0, elapsed.TotalSeconds);
    }

    /// <summary>Limits a stored timer to a range that the game can process and display. Replaces NaN with 0.</summary>
    public static float LimitTimer(float seconds, float minimum = 0) =>
        float.IsNaN(seconds) ? 0 : Math.Clamp(seconds, minimum, MaximumTimer);

    /// <summary>Advances the growth of a crop by the given number of seconds, and adds the fruit that has grown in this time.</summary>
    public static void Advance(CropGridData crop, float seconds)
    {
        var config = CropUtils.GetCropConfig(crop);
        float interval = config.yieldInterval[crop.level - 1];
        var newTimer = crop.timer + seconds;
        if (newTimer <= interval)
        {
            crop.timer = newTimer;
            return;
        }

        var isSeed = crop.level == 1;
        if (isSeed)
        {
            crop.level = CropUtils.GetSproutedLevel(crop.hasSeedBoost);
            crop.fruitAmount = config.capacity[crop.level - 1];
            crop.timer = 0;
            return;
        }

        var capacity = config.capacity[crop.level - 1];
        var yieldCount = (long)(newTimer / interval);
        var fruitAmount = crop.fruitAmount + (config.yield[crop.level - 1] * yieldCount);
        crop.fruitAmount = (int)Math.Clamp(fruitAmount, 0, capacity);

        // A full crop only starts to grow again when it has been harvested.
        crop.timer = crop.fruitAmount == capacity ? 0 : newTimer % interval;
    }

    /// <summary>Advances the construction or the production of a building by the given number of seconds.</summary>
    public static void Advance(BuildingGridData building, float seconds)
    {
        var newTimer = building.timer + seconds;
        if (building.isUnderConstruction)
        {
            building.isUnderConstruction = newTimer <= BuildingUtils.GetBuildingConfig(building.id).constructionTime;
            building.timer = building.isUnderConstruction ? newTimer : 0;
        }
        else if (building.activeRecipe != null && building.activeAmount >= 1)
        {
            AdvanceCrafting(building, building.activeRecipe, newTimer);
        }
    }

    /// <summary>Advances the construction or the production of an animal pen by the given number of seconds.</summary>
    public static void Advance(AnimalGridData animal, float seconds)
    {
        var config = AnimalUtils.GetAnimalConfig(animal.id);
        if (animal.isUnderConstruction)
        {
            animal.generalTimer += seconds;
            animal.isUnderConstruction = animal.generalTimer <= config.constructionTime;
            animal.generalTimer = animal.isUnderConstruction ? animal.generalTimer : 0;
        }
        else if (animal.isActive)
        {
            AdvanceProduction(animal, config, seconds);
        }
    }

    private static void AdvanceCrafting(BuildingGridData building, RecipeData recipe, float newTimer)
    {
        building.timer = newTimer;
        if (newTimer <= recipe.requiredTime)
        {
            return;
        }

        var finishedAmount = (int)Math.Min(newTimer / recipe.requiredTime, building.activeAmount);
        building.readyRecipe = recipe;
        building.readyAmount += finishedAmount;
        building.activeAmount -= finishedAmount;
        building.timer = newTimer % recipe.requiredTime;
        if (building.activeAmount == 0)
        {
            building.activeRecipe = null;
            building.timer = 0;
        }
    }

    private static void AdvanceProduction(AnimalGridData animal, AnimalConfigData config, float seconds)
    {
        var productInterval = config.productInterval[animal.level - 1];

        // A product is finished only after more than its interval, so a time of exactly one interval does not count here.
        var newProductCount = seconds > productInterval ? (int)seconds / productInterval : 0;
        animal.generalTimer += seconds;
        // The remaining time may complete a product that was already partly finished.
        animal.productTimer += seconds - ((float)newProductCount * productInterval);
        if (animal.productTimer > productInterval)
        {
            animal.productTimer -= productInterval;
            newProductCount++;
        }

        // The last product is finished at the moment when the food is used up. Rounding errors must not prevent that.
        var secondsWithoutFood = animal.generalTimer - config.activeInterval[animal.level - 1];
        var isFoodUsedUp = secondsWithoutFood > 0;
        var secondsTooLate = secondsWithoutFood + productInterval - animal.productTimer;
        if (isFoodUsedUp && secondsTooLate < Math.Min(MaximumRoundingError, productInterval / 2f))
        {
            newProductCount++;
        }

        var capacity = config.capacity[animal.level - 1];
        animal.productAmount = (int)Math.Min((long)animal.productAmount + newProductCount, capacity);
        if (isFoodUsedUp)
        {
            animal.isActive = false;
            animal.productTimer = 0;
            animal.generalTimer = 0;
        }
    }
}
