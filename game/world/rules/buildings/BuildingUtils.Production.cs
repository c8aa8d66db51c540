using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Advances and merges buildings, starts their production, and collects their products.</content>
public static partial class BuildingUtils
{
    /// <summary>
    /// Returns how much of a product the player will get from the buildings. Includes products that are still in production, but not those
    /// already in the player's storage.
    /// </summary>
    public static int GetExpectedAmount(string productId)
    {
        var amount = 0;
        foreach (var entity in Pools.sharedInstance.game!.GetGroup(GameMatcher.Building).Entities)
        {
            var building = entity.building.data;
            if (building.readyRecipe?.outputId[0] == productId)
            {
                amount += building.readyAmount * ProductUtils.CurrentHarvestMultiplier();
            }

            if (building.activeRecipe?.outputId[0] == productId)
            {
                amount += CalculateYield(building.activeRecipe, building.activeAmount);
            }
        }

        return amount;
    }

    /// <summary>
    /// Returns how much of the product the player will get if they start the recipe now and collect the products as soon as they are ready.
    /// </summary>
    /// <param name="units">The number of units, before any harvest boost.</param>
    public static int CalculateYield(RecipeData recipe, int units)
    {
        var duration = FarmTime.ToRealSeconds(units * recipe.requiredTime);
        return units * ProductUtils.GetHarvestMultiplierAfter(duration);
    }

    /// <summary>A time in seconds that is longer than any construction or production. Used to complete them immediately.</summary>
    private const float UnlimitedTime = 2147483648;

    /// <summary>
    /// Advances the construction or the production of a building by the given number of seconds. Does nothing if the number is not
    /// positive.
    /// </summary>
    public static void AddTimeForBuildings(Entity entity, float seconds)
    {
        if (seconds <= 0)
        {
            return;
        }

        var building = entity.building.data;
        if (building.isUnderConstruction)
        {
            AdvanceConstruction(entity, seconds);
        }
        else if (building.activeRecipe != null && building.activeAmount > 0)
        {
            AdvanceCrafting(entity, building.activeRecipe, seconds);
        }

        entity.FindView<BuildingViewController>()?.UpdateVisual();
    }

    /// <summary>Advances the construction or the production of a building by the time that the player was away, in seconds.</summary>
    /// <remarks>
    /// Time that is left over after a finished unit counts for the next unit. <see cref="AddTimeForBuildings"/> discards this time.
    /// </remarks>
    public static void AdvanceAfterPause(Entity entity, float seconds)
    {
        OfflineProgress.Advance(entity.building.data, seconds);
        UiUtils.Building.UpdateBuildingMenu(entity);
        UiUtils.Building.UpdateBuildingMenuTimer(entity, entity.building.data.activeRecipe);
        entity.FindView<BuildingViewController>()?.UpdateVisual();
    }

    /// <summary>Removes the ingredients from the player's storage and starts the production.</summary>
    public static void StartCrafting(Entity buildingEntity, RecipeData recipe)
    {
        if (!ProductUtils.CanProduce(recipe))
        {
            ErrorPopups.ShowNotEnoughResources();
            return;
        }

        // Finished products of another recipe would otherwise count as products of the new recipe.
        CollectProducts(buildingEntity);
        SessionUtils.IncreaseCraft();

        var productId = recipe.outputId[0];
        var amount = recipe.outputAmount[0];
        var building = buildingEntity.building.data;
        building.activeRecipe = recipe;
        building.activeAmount = amount;
        ProductUtils.RemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        AnalyticsUtils.SendCraftEvent(productId, amount, recipe.inputId[0], recipe.inputAmount[0]);
        switch (building.id)
        {
            case "bakery":
                GameServices.PlayEffect("crafting_started_bread");
                break;
            case "juicery":
                GameServices.PlayEffect("crafting_started_juice");
                break;
        }
    }

    /// <summary>Moves the finished products of a building into the player's storage.</summary>
    public static void CollectProducts(Entity entity)
    {
        var building = entity.building.data;
        var recipe = building.readyRecipe;
        if (recipe == null)
        {
            return;
        }

        if (ProductUtils.CurrentHarvestMultiplier() > 1)
        {
            AnimationUtils.CreateBoostedHarvestEffect(entity);
        }

        var amount = building.readyAmount;
        ProductUtils.AddRemoveProduct(recipe.outputId[0], amount);
        building.readyRecipe = null;
        building.readyAmount = 0;
        entity.FindView<BuildingViewController>()?.UpdateVisual();
        GameServices.PlayEffect("building_harvested");
        AnimationUtils.CreateProductCollectionAnimation(entity, recipe.outputId[0], amount);
    }

    /// <summary>
    /// Returns whether two buildings can be merged: both are finished, of the same kind and level, and below the highest level.
    /// </summary>
    public static bool IsMergeable(BuildingGridData first, BuildingGridData second) =>
        !first.isUnderConstruction && !second.isUnderConstruction
        && first.id == second.id && first.level == second.level && first.level < GetBuildingConfig(first.id).maxLevel;

    /// <summary>
    /// Increases the level of a building by one, and cancels its production. Shows a popup if the player has never had this level before.
    /// </summary>
    public static void UpgradeBuilding(Entity entity)
    {
        var building = entity.building.data;
        building.level++;
        building.timer = 0;
        building.activeRecipe = null;
        var view = entity.FindView<BuildingViewController>();
        view?.UpdateVisual();
        view?.UpgradeAnimation();
        if (building.level <= GetDiscoveredLevel(building.id))
        {
            return;
        }

        SetDiscoveredLevel(building.id, building.level);
        GameServices.PlayEffect("cropdiscovered");

        var config = GetBuildingConfig(building.id);
        var hasRecipes = building.level <= config.recipes?.GetLength(0);
        var firstRecipe = hasRecipes ? config.recipes![building.level - 1, 0] : null;
        UiUtils.ShowItemDiscoveredPopup(
            config.names[building.level - 1],
            BuildingVisualFactory.Instance.GetBuildingSprite(building.id, building.level),
            firstRecipe?.outputId[0],
            firstRecipe?.outputAmount[0] ?? 0,
            item: entity);
        AnalyticsUtils.SendDiscoverEvent(building.id, building.level);
    }

    /// <summary>Completes the construction or all units in production immediately, as the reward for watching a video.</summary>
    public static void AccelerateBuilding(Entity entity)
    {
        if (!entity.hasBuilding)
        {
            return;
        }

        var building = entity.building.data;
        if (building.isUnderConstruction)
        {
            var constructionTime = GetBuildingConfig(building.id).constructionTime;
            AnalyticsUtils.SendAccelerateEvent(building.id, building.level, currencyAmount: 0, building.timer / constructionTime);
        }
        else if (building.activeRecipe is { } recipe)
        {
            var progress = building.timer / recipe.requiredTime;
            AnalyticsUtils.SendAccelerateEvent(recipe.outputId[0], building.level, currencyAmount: 0, progress);
        }

        AddTimeForBuildings(entity, UnlimitedTime);
    }

    private static void AdvanceConstruction(Entity entity, float seconds)
    {
        var building = entity.building.data;
        OfflineProgress.Advance(building, seconds);
        if (!building.isUnderConstruction)
        {
            UiUtils.Building.UpdateBuildingMenu(entity);
        }

        UiUtils.Building.UpdateBuildingMenuTimer(entity, recipe: null);
    }

    private static void AdvanceCrafting(Entity entity, RecipeData recipe, float seconds)
    {
        var building = entity.building.data;
        building.timer += seconds;
        if (building.timer > recipe.requiredTime)
        {
            var finishedAmount = (int)Math.Min(building.timer / recipe.requiredTime, building.activeAmount);
            building.activeAmount -= finishedAmount;
            building.readyAmount += finishedAmount;
            building.readyRecipe = recipe;
            // The next product starts from the beginning, even if some of the added time is left.
            building.timer = 0;
            if (building.activeAmount < 1)
            {
                building.activeRecipe = null;
                UiUtils.Building.UpdateBuildingMenu(entity);
            }
        }

        UiUtils.Building.UpdateBuildingMenuTimer(entity, building.activeRecipe);
    }
}
