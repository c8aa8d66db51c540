using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Time, crafting, collecting and merging.</content>
public static partial class BuildingUtils
{
    /// <summary>How much of a product the buildings have ready or are making.</summary>
    public static int CountComing(string product)
    {
        var count = 0;
        foreach (var e in Pools.sharedInstance.game!.GetGroup(GameMatcher.Building).Entities)
        {
            var building = e.building.data;
            count += building.readyRecipe?.outputId[0] == product ? building.readyAmount * ProductUtils.CurrentHarvestMultiplier() : 0;
            if (building.activeRecipe is { } recipe && recipe.outputId[0] == product)
            {
                count += Foresee(recipe, building.activeAmount);
            }
        }

        return count;
    }

    /// <summary>What comes into storage when some units of a recipe are begun now and taken at once when they are ready.</summary>
    public static int Foresee(RecipeData recipe, int units) =>
        units * ProductUtils.HarvestMultiplierIn(FarmTime.Wait(units * recipe.requiredTime));

    /// <summary>Longer than any work takes.</summary>
    private const float Ages = 2147483648;

    /// <summary>Lets time pass in a building, however much it is. A clock that was set back takes nothing away.</summary>
    public static void AddTimeForBuildings(Entity e, float timeDiff)
    {
        if (timeDiff <= 0)
        {
            return;
        }

        var building = e.building.data;
        if (building.isUnderConstruction)
        {
            Construct(e, timeDiff);
        }
        else if (building.activeRecipe != null && building.activeAmount > 0)
        {
            Craft(e, building.activeRecipe, timeDiff);
        }

        e.ViewAs<BuildingViewController>()?.UpdateVisual();
    }

    /// <summary>Lets the time pass that the player was away, of which nothing is lost between two units.</summary>
    public static void CatchUp(Entity e, float seconds)
    {
        TimeAway.Credit(e.building.data, seconds);
        UiUtils.Building.UpdateBuildingMenu(e);
        UiUtils.Building.UpdateBuildingMenuTimer(e, e.building.data.activeRecipe);
        e.ViewAs<BuildingViewController>()?.UpdateVisual();
    }

    /// <summary>Takes the ingredients out of storage and queues what becomes of them.</summary>
    public static void StartCrafting(Entity buildingEntity, RecipeData recipe)
    {
        if (!ProductUtils.CanProduce(recipe))
        {
            ErrorPopups.ShowNotEnoughResources();
            return;
        }

        CollectProducts(buildingEntity);
        SessionUtils.IncreaseCraft();
        var building = buildingEntity.building.data;
        building.activeRecipe = recipe;
        building.activeAmount = recipe.outputAmount[0];
        ProductUtils.RemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        AnalyticsUtils.SendCraftEvent(recipe.outputId[0], recipe.outputAmount[0], recipe.inputId[0], recipe.inputAmount[0]);
        if (building.id is "bakery" or "juicery")
        {
            GameServices.PlayEffect(building.id == "bakery" ? "crafting_started_bread" : "crafting_started_juice");
        }
    }

    /// <summary>Brings the finished units of a building to storage.</summary>
    public static void CollectProducts(Entity e)
    {
        var building = e.building.data;
        if (building.readyRecipe is not { } recipe)
        {
            return;
        }

        if (ProductUtils.CurrentHarvestMultiplier() > 1)
        {
            AnimationUtils.CreateBoostedHarvestEffect(e);
        }

        var amount = building.readyAmount;
        ProductUtils.AddRemoveProduct(recipe.outputId[0], amount);
        building.readyRecipe = null;
        building.readyAmount = 0;
        e.ViewAs<BuildingViewController>()?.UpdateVisual();
        GameServices.PlayEffect("building_harvested");
        AnimationUtils.CreateProductCollectionAnimation(e, recipe.outputId[0], amount);
    }

    /// <summary>Two finished buildings of the same kind and level, below the highest.</summary>
    public static bool IsMergeable(BuildingGridData i1, BuildingGridData i2) =>
        !i1.isUnderConstruction && !i2.isUnderConstruction
        && i1.id == i2.id && i1.level == i2.level && i1.level < GetBuildingConfig(i1.id).maxLevel;

    /// <summary>Raises a building by one level; what it had still to make is dropped.</summary>
    public static void UpgradeBuilding(Entity e)
    {
        var building = e.building.data;
        building.level++;
        building.timer = 0;
        building.activeRecipe = null;
        var view = e.ViewAs<BuildingViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        if (building.level <= GetDiscoveredLevel(building.id))
        {
            return;
        }

        SetDiscoveredLevel(building.id, building.level);
        GameServices.PlayEffect("cropdiscovered");
        var config = GetBuildingConfig(building.id);
        var recipe = building.level <= config.recipes?.GetLength(0) ? config.recipes[building.level - 1, 0] : null;
        UiUtils.ShowItemDiscoveredPopup(
            config.names[building.level - 1],
            BuildingVisualFactory.Instance.GetBuildingSprite(building.id, building.level),
            recipe?.outputId[0],
            recipe?.outputAmount[0] ?? 0,
            item: e);
        AnalyticsUtils.SendDiscoverEvent(building.id, building.level);
    }

    /// <summary>Finishes the construction or the whole queue at once, for a player who watched a video.</summary>
    public static void AccelerateBuilding(Entity e)
    {
        if (!e.hasBuilding)
        {
            return;
        }

        var building = e.building.data;
        if (building.isUnderConstruction)
        {
            var time = GetBuildingConfig(building.id).constructionTime;
            AnalyticsUtils.SendAccelerateEvent(building.id, building.level, 0, building.timer / time);
        }
        else if (building.activeRecipe is { } recipe)
        {
            AnalyticsUtils.SendAccelerateEvent(recipe.outputId[0], building.level, 0, building.timer / recipe.requiredTime);
        }

        AddTimeForBuildings(e, Ages);
    }

    private static void Construct(Entity e, float timeDiff)
    {
        var building = e.building.data;
        TimeAway.Credit(building, timeDiff);
        if (!building.isUnderConstruction)
        {
            UiUtils.Building.UpdateBuildingMenu(e);
        }

        UiUtils.Building.UpdateBuildingMenuTimer(e, null);
    }

    private static void Craft(Entity e, RecipeData recipe, float timeDiff)
    {
        var building = e.building.data;
        building.timer += timeDiff;
        if (building.timer > recipe.requiredTime)
        {
            var done = (int)Math.Min(building.timer / recipe.requiredTime, building.activeAmount);
            building.activeAmount -= done;
            building.readyAmount += done;
            building.readyRecipe = recipe;
            building.timer = 0;
            if (building.activeAmount < 1)
            {
                building.activeRecipe = null;
                UiUtils.Building.UpdateBuildingMenu(e);
            }
        }

        UiUtils.Building.UpdateBuildingMenuTimer(e, building.activeRecipe);
    }
}
