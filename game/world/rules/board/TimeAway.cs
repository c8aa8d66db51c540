/*
 * Brings saved farm items up to date after an absence by changing the data objects passed in, with
 * no per-frame simulation. Since turns a timestamp into elapsed seconds, and one Credit overload
 * per item kind adds them to the stored timers. Construction comes first: an unfinished building
 * or pen only builds, and time left over when it finishes is dropped. Otherwise Craft and Produce
 * turn the time into goods. Credit does not call Limit, and levels start at 1 because they index
 * the config arrays.
 */
namespace Vrelworks.Orchado;

/// <summary>Advances crops, buildings and animal pens by the time that passed while the player was away, in a single step.</summary>
public static class TimeAway
{
    private const float Year = 365 * 24 * 3600;

    /// <summary>Returns the seconds since a local or UTC time, or 0 if that time is in the future because the clock was set back.</summary>
    public static float Since(DateTime moment) => (float)Math.Max(0, (Nexo.Clock.UtcNow - moment.ToUniversalTime()).TotalSeconds);

    /// <summary>Limits a stored timer to a range that the game can process and display. Replaces NaN with 0.</summary>
    public static float Limit(float seconds, float least = 0) => float.IsNaN(seconds) ? 0 : Math.Clamp(seconds, least, Year);

    public static void Credit(CropGridData crop, float seconds)
    {
        var config = CropUtils.GetCropConfig(crop);
        float interval = config.yieldInterval[crop.level - 1];
        var time = crop.timer + seconds;
        if (time <= interval)
        {
            crop.timer = time;
        }
        else if (crop.level == 1)
        {
            // The level must change first, since the starting fruit is the capacity of the new
            // level. Surplus time is dropped.
            crop.level = CropUtils.GetSproutedLevel(crop.hasSeedBoost);
            crop.fruitAmount = config.capacity[crop.level - 1];
            crop.timer = 0;
        }
        else
        {
            var capacity = config.capacity[crop.level - 1];
            // The first interval is known to have passed, so it is taken off and counted by the +
            // 1. With interval 10 and time 35, 25 / 10 gives 2, so 3 yields, and the timer keeps
            // 5.
            var yields = (long)((time - interval) / interval) + 1;
            crop.fruitAmount = (int)Math.Clamp((config.yield[crop.level - 1] * yields) + crop.fruitAmount, 0, capacity);
            // A full crop stores no progress towards further fruit.
            crop.timer = crop.fruitAmount == capacity ? 0 : (time - interval) % interval;
        }
    }

    public static void Credit(BuildingGridData building, float seconds)
    {
        var time = building.timer + seconds;
        if (building.isUnderConstruction)
        {
            building.isUnderConstruction = time <= BuildingUtils.GetBuildingConfig(building.id).constructionTime;
            building.timer = building.isUnderConstruction ? time : 0;
        }
        else if (building is { activeRecipe: { } recipe, activeAmount: >= 1 })
        {
            Craft(building, recipe, time);
        }
    }

    public static void Credit(AnimalGridData animal, float seconds)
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
            Produce(animal, config, seconds);
        }
    }

    private static void Craft(BuildingGridData building, RecipeData recipe, float time)
    {
        building.timer = time;
        if (time <= recipe.requiredTime)
        {
            return;
        }

        // With 30 seconds per unit, time 100 and 5 units queued, 3 finish and 10 seconds carry
        // over. Taking the minimum before the cast keeps a huge quotient within int.
        var batches = (int)Math.Min(time / recipe.requiredTime, building.activeAmount);
        building.readyRecipe = recipe;
        building.readyAmount += batches;
        building.activeAmount -= batches;
        building.timer = time % recipe.requiredTime;
        if (building.activeAmount == 0)
        {
            // Without an active recipe, later Credit calls skip this building.
            building.activeRecipe = null;
            building.timer = 0;
        }
    }

    private static void Produce(AnimalGridData animal, AnimalConfigData config, float seconds)
    {
        var interval = config.productInterval[animal.level - 1];
        var products = seconds > interval ? (int)seconds / interval : 0;
        animal.generalTimer += seconds;
        // Only the remainder joins the earlier progress, so one subtraction below is enough. With
        // interval 60, timer 55 and 130 seconds, 2 products leave 10, and 65 then gives a third
        // product and timer 5.
        animal.productTimer += seconds - ((float)products * interval);
        if (animal.productTimer > interval)
        {
            animal.productTimer -= interval;
            products++;
        }

        // The sum is made in long so that it cannot overflow before the capacity limits it.
        animal.productAmount = (int)Math.Min((long)animal.productAmount + products, config.capacity[animal.level - 1]);
        if (animal.generalTimer > config.activeInterval[animal.level - 1])
        {
            animal.isActive = false;
            animal.productTimer = 0;
            animal.generalTimer = 0;
        }
    }
}
