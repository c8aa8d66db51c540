using Nexo;

namespace Vrelworks.Orchado;

public delegate void ProductUpdateAction();

/// <summary>An ingredient, and the amount of it that is needed to produce one unit of another product.</summary>
public readonly record struct ProductIngredient(string Id, int Amount);

/// <summary>Manages the products in the player's storage, and finds recipes for products.</summary>
public static class ProductUtils
{
    static ProductUtils() => StaticState.OnReset(static () => OnProductUpdated = null);

    /// <summary>Raised each time the products in the player's storage have changed.</summary>
    public static event ProductUpdateAction? OnProductUpdated;

    private static Dictionary<string, ProductData> Storage => PlayerUtils.game.player.products;

    /// <summary>Returns the combined harvest multiplier of all active boosts.</summary>
    public static int CurrentHarvestMultiplier()
    {
        var temporaryMultiplier = Pools.sharedInstance.game!.hasHarvestAccelerate ? 2 : 1;
        return PlayerUtils.game.player.permanentHarvestMultiplier * temporaryMultiplier;
    }

    /// <summary>
    /// Returns the harvest multiplier that will apply after the given number of seconds. A temporary boost may have ended by then.
    /// </summary>
    public static int GetHarvestMultiplierAfter(float seconds)
    {
        var pool = Pools.sharedInstance.game;
        var isBoostActive = pool is { hasHarvestAccelerate: true } && pool.harvestAccelerate.timer > seconds;
        return isBoostActive ? CurrentHarvestMultiplier() : PlayerUtils.game.player.permanentHarvestMultiplier;
    }

    /// <summary>
    /// Adds harvested products to the player's storage, multiplied by the active boosts. A negative amount removes products, without a
    /// multiplier.
    /// </summary>
    public static void AddRemoveProduct(string itemID, int productAmount)
    {
        var isHarvest = productAmount > 0;
        AddProduct(itemID, isHarvest ? productAmount * CurrentHarvestMultiplier() : productAmount);
    }

    /// <summary>Adds products to the player's storage without applying the harvest boosts.</summary>
    public static void AddProduct(string itemID, int amount)
    {
        if (Storage.TryGetValue(itemID, out var product))
        {
            product.amount = int.CreateSaturating((long)product.amount + amount);
        }
        else
        {
            Storage.Add(itemID, new ProductData { id = itemID, amount = amount });
        }

        NotifyStorageChanged();
    }

    /// <summary>Removes products from the player's storage. Deletes their entry if none are left.</summary>
    public static void RemoveProduct(string itemID, int productAmount)
    {
        if (Storage.TryGetValue(itemID, out var product))
        {
            product.amount -= productAmount;
            if (product.amount < 1)
            {
                Storage.Remove(itemID);
            }
        }

        NotifyStorageChanged();
    }

    public static int GetNumberOfProduct(string itemID) => Storage.TryGetValue(itemID, out var product) ? product.amount : 0;

    /// <summary>Returns whether the player's storage contains all ingredients of the recipe.</summary>
    public static bool CanProduce(RecipeData recipe)
    {
        for (var i = 0; i < recipe.inputAmount.Length; i++)
        {
            if (GetNumberOfProduct(recipe.inputId[i]) < recipe.inputAmount[i])
            {
                return false;
            }
        }

        return true;
    }

    public static ProductConfigData GetProductConfig(string productID) => ConfigUtils.config.products[productID];

    /// <summary>Returns the first recipe for the product, or null if there is none.</summary>
    public static RecipeData? GetProductRecipe(string productID) => FindRecipe(productID)?.Recipe;

    /// <summary>Returns the first building that has a recipe for the product, or null if there is none.</summary>
    public static BuildingConfigData? GetProductBuildingConfig(string productID) => FindRecipe(productID)?.Building;

    /// <summary>Returns what is needed to produce a product of a building or an animal, or null if the product is a crop.</summary>
    public static ProductIngredient? GetIngredient(string productID)
    {
        switch (GetProductConfig(productID).type)
        {
            case "recipe":
                var recipe = GetProductRecipe(productID);
                return recipe == null ? null : new ProductIngredient(recipe.inputId[0], recipe.inputAmount[0]);
            case "animal":
                var animal = AnimalUtils.GetProductAnimalConfig(productID);
                return animal == null ? null : new ProductIngredient(animal.Value.animalFeed, animal.Value.feedCost[0]);
            default:
                return null;
        }
    }

    private static void NotifyStorageChanged()
    {
        UiUtils.UpdateStorage();
        UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipUnchanged, activeOrder: null);
        OnProductUpdated?.Invoke();
    }

    private static (BuildingConfigData Building, RecipeData Recipe)? FindRecipe(string productID)
    {
        foreach (var building in ConfigUtils.config.buildings.Values)
        {
            foreach (var recipe in building.recipes)
            {
                if (recipe.outputId[0] == productID)
                {
                    return (building, recipe);
                }
            }
        }

        return null;
    }
}
