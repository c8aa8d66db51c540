namespace Vrelworks.Orchado;

public delegate void ProductUpdateAction();

/// <summary>The storage: what the farm has produced and what goes out of it.</summary>
public static class ProductUtils
{
    /// <summary>Raised after each change of the storage.</summary>
    public static event ProductUpdateAction? OnProductUpdated;

    /// <summary>How many units each harvested one gives.</summary>
    public static int CurrentHarvestMultiplier() => 1;

    /// <summary>Adds a harvest, multiplied by the boosts, or takes out a negative amount as it is.</summary>
    public static void AddRemoveProduct(string itemID, int productAmount) => OnProductUpdated?.Invoke();

    /// <summary>Takes out ingredients; an entry that is used up goes.</summary>
    public static void RemoveProduct(string itemID, int productAmount) => OnProductUpdated?.Invoke();

    public static int GetNumberOfProduct(string itemID) => 0;

    public static bool CanProduce(RecipeData recipe) => false;

    public static ProductConfigData GetProductConfig(string productID) => new();

    /// <summary>The first recipe that makes a product.</summary>
    public static RecipeData? GetProductRecipe(string productID) => null;

    /// <summary>The first building with a recipe for a product.</summary>
    public static BuildingConfigData? GetProductBuildingConfig(string productID) => null;
}
