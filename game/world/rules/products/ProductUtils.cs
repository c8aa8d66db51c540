using Nexo;

namespace Vrelworks.Orchado;

public delegate void ProductUpdateAction();

/// <summary>What a processed product is made of.</summary>
public readonly record struct Ingredient(string Id, int Amount);

/// <summary>The storage: what the farm has produced and what goes out of it.</summary>
public static class ProductUtils
{
    static ProductUtils() => ProcessState.OnReset(static () => OnProductUpdated = null);

    /// <summary>Raised after each change of the storage.</summary>
    public static event ProductUpdateAction? OnProductUpdated;

    private static Dictionary<string, ProductData> Storage => PlayerUtils.game.player.products;

    /// <summary>How many units each harvested one gives.</summary>
    public static int CurrentHarvestMultiplier() =>
        PlayerUtils.game.player.permanentHarvestMultiplier * (Pools.sharedInstance.game!.hasHarvestAccelerate ? 2 : 1);

    /// <summary>What a harvest is multiplied with that is ready in some seconds. The boost may be over by then.</summary>
    public static int HarvestMultiplierIn(float seconds) =>
        Pools.sharedInstance.game is { hasHarvestAccelerate: true } farm && farm.harvestAccelerate.timer > seconds
            ? CurrentHarvestMultiplier()
            : PlayerUtils.game.player.permanentHarvestMultiplier;

    /// <summary>Adds a harvest, multiplied by the boosts, or takes out a negative amount as it is.</summary>
    public static void AddRemoveProduct(string itemID, int productAmount) =>
        AddProduct(itemID, productAmount > 0 ? productAmount * CurrentHarvestMultiplier() : productAmount);

    /// <summary>Adds what was not harvested, as it is.</summary>
    public static void AddProduct(string itemID, int change)
    {
        if (Storage.TryGetValue(itemID, out var product))
        {
            product.amount = int.CreateSaturating((long)product.amount + change);
        }
        else
        {
            Storage.Add(itemID, new ProductData { id = itemID, amount = change });
        }

        UiUtils.UpdateStorage();
        UiUtils.Order.UpdateOrders(0, null);
        OnProductUpdated?.Invoke();
    }

    /// <summary>Takes out ingredients; an entry that is used up goes.</summary>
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

        UiUtils.UpdateStorage();
        UiUtils.Order.UpdateOrders(0, null);
        OnProductUpdated?.Invoke();
    }

    public static int GetNumberOfProduct(string itemID) => Storage.TryGetValue(itemID, out var product) ? product.amount : 0;

    /// <summary>Whether storage holds all ingredients.</summary>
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

    /// <summary>The first recipe that makes a product.</summary>
    public static RecipeData? GetProductRecipe(string productID) => FindRecipe(productID)?.Recipe;

    /// <summary>The first building with a recipe for a product.</summary>
    public static BuildingConfigData? GetProductBuildingConfig(string productID) => FindRecipe(productID)?.Building;

    /// <summary>What a unit of a recipe's or an animal's product takes; none for what grows by itself.</summary>
    public static Ingredient? GetIngredient(string productID)
    {
        switch (GetProductConfig(productID).type)
        {
            case "recipe" when GetProductRecipe(productID) is { } recipe:
                return new Ingredient(recipe.inputId[0], recipe.inputAmount[0]);
            case "animal" when AnimalUtils.GetProductAnimalConfig(productID) is { } animal:
                return new Ingredient(animal.animalFeed, animal.feedCost[0]);
            default:
                return null;
        }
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
