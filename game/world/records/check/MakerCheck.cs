/*
 * Checks the buildings, animals and decorations of the balance data, and reports broken rules with
 * the name of the entry. Run compares the building and animal keys with fixed sets, then checks
 * the entries one by one, and finally compares unlock levels. CheckOffer holds rules that all
 * three kinds share, and CheckSale limits what a sale may pay back. Checking continues after a
 * fault, except where later steps would index data that has just failed.
 */
using System.Numerics;

namespace Vrelworks.Orchado;

/// <summary>Checks what makes products of others, and decorations.</summary>
internal static class MakerCheck
{
    /// <summary>There are as many places for animals in a pen.</summary>
    private const int MostAnimals = 5;

    public static void Run(ConfigData config, FaultList faults)
    {
        DemandExactly(["juicery", "bakery"], config.buildings.Keys, "building", faults);
        DemandExactly(["chicken", "cow"], config.animals.Keys, "animal", faults);
        foreach (var (id, building) in config.buildings)
        {
            CheckBuilding($"building '{id}'", id, building, config, faults);
        }

        foreach (var (id, animal) in config.animals)
        {
            CheckAnimal($"animal '{id}'", id, animal, config, faults);
        }

        foreach (var (id, decoration) in config.decoration)
        {
            CheckDecoration($"decoration '{id}'", id, decoration, faults);
        }

        // Each kind is compared only with itself: two buildings at level 5 are a fault, but a
        // building and an animal at level 5 are not.
        faults.DemandOneUnlockForEachLevel("building", config.buildings.Select(static building => (building.Key, building.Value.unlockLevel)));
        faults.DemandOneUnlockForEachLevel("animal", config.animals.Select(static animal => (animal.Key, animal.Value.unlockLevel)));
    }

    /// <summary>
    /// Dictionary keys are unique, so an equal count plus every wanted key proves that there is no
    /// other. A third building fails by the count, a renamed one by the search.
    /// </summary>
    private static void DemandExactly(string[] wanted, ICollection<string> found, string file, FaultList faults) =>
        faults.Demand(found.Count == wanted.Length && wanted.All(found.Contains), file, $"there must be exactly {string.Join(" and ", wanted)}");

    private static void CheckBuilding(string entry, string id, BuildingConfigData building, ConfigData config, FaultList faults)
    {
        CheckOffer(entry, id, building.id, building.gridSize, building.purchaseCost, building.unlockLevel, faults);
        faults.Demand(building.constructionTime > 0, entry, "constructionTime must be above 0");
        faults.DemandNames(entry, "names", building.names, building.maxLevel);
        CheckSale(entry, "sellPrice", building.sellPrice, building.purchaseCost, building.maxLevel, faults);
        // Rows are levels, and columns are the recipes of a level. A length above 0 also rules out
        // rows without columns. The code below walks the table and reads row 0, so a bad table
        // ends the check here.
        if (!faults.Demand(building.recipes is { Length: > 0 } && building.recipes.GetLength(0) == building.maxLevel, entry, "recipes needs a row for each level"))
        {
            return;
        }

        foreach (var recipe in building.recipes)
        {
            CheckRecipe($"{entry}, recipe {recipe.id}", recipe, config, faults);
        }

        // A two-dimensional array does not implement the generic IEnumerable, so LINQ needs Cast.
        // It covers all rows, so an ID may occur only once in the whole building, not once per
        // level.
        foreach (var recipes in building.recipes.Cast<RecipeData>().GroupBy(static recipe => recipe.id).Where(static recipes => recipes.Count() > 1))
        {
            faults.Demand(false, entry, $"{recipes.Count()} recipes have the id {recipes.Key}");
        }

        // Only row 0 counts, so bread that comes with a higher level does not satisfy this.
        var hasBread = Enumerable.Range(0, building.recipes.GetLength(1)).Any(column => building.recipes[0, column].outputId is ["bread", ..]);
        faults.Demand(id != "bakery" || hasBread, entry, "the first level must bake bread, for a lesson waits for it");
    }

    private static void CheckRecipe(string entry, RecipeData recipe, ConfigData config, FaultList faults)
    {
        // These list patterns match only an array of exactly one element, so null, an empty array
        // and two crops all fail.
        faults.Demand(recipe.inputId is [var input] && config.crops.ContainsKey(input), entry, "inputId must be exactly one crop");
        faults.Demand(recipe.outputId is [var output] && TypeOf(output, config) == "recipe", entry, "outputId must be one product of type 'recipe'");
        faults.Demand(recipe.inputAmount is [>= 1], entry, "inputAmount must be one number from 1 on");
        faults.Demand(recipe.outputAmount is [>= 1], entry, "outputAmount must be one number from 1 on");
        faults.Demand(recipe.requiredTime >= 1, entry, "requiredTime must be at least 1");
    }

    private static void CheckAnimal(string entry, string id, AnimalConfigData animal, ConfigData config, FaultList faults)
    {
        CheckOffer(entry, id, animal.id, animal.gridSize, animal.purchaseCost, animal.unlockLevel, faults);
        faults.DemandText(entry, "name", animal.name);
        faults.DemandText(entry, "description", animal.description);
        faults.Demand(animal.constructionTime > 0, entry, "constructionTime must be above 0");
        faults.Demand(animal.maxLevel is >= 1 and <= MostAnimals, entry, $"maxLevel is {animal.maxLevel}, but must be 1 to {MostAnimals}");
        foreach (var (field, values) in new[]
        {
            ("productInterval", animal.productInterval), ("activeInterval", animal.activeInterval), ("capacity", animal.capacity), ("feedCost", animal.feedCost),
        })
        {
            faults.DemandByLevel(entry, field, values, animal.maxLevel, static value => value > 0, "above 0");
        }

        CheckSale(entry, "sellReward", animal.sellReward, animal.purchaseCost, animal.maxLevel, faults);
        faults.DemandNames(entry, "penNames", animal.penNames, animal.maxLevel);
        faults.Demand(animal.animalFeed != null && config.crops.ContainsKey(animal.animalFeed), entry, $"animalFeed '{animal.animalFeed}' is no crop");
        faults.Demand(TypeOf(animal.productId, config) == "animal", entry, $"productId '{animal.productId}' is no product of type 'animal'");
        // With tiles of 2 by 2, a pen of 2 by 2 cells covers 4 by 4 units and passes; 2 by 3 cells
        // cover 4 by 6, a distance of 2, and fail.
        var size = new Vector2(animal.gridSize.x, animal.gridSize.y) * config.grid.tileSize;
        faults.Demand(Vector2.Distance(size, new Vector2(4)) < 1, entry, $"a pen is drawn 4 by 4 units large, but covers {size.X} by {size.Y}");
    }

    private static void CheckDecoration(string entry, string id, DecorationConfigData decoration, FaultList faults)
    {
        CheckOffer(entry, id, decoration.id, decoration.gridSize, decoration.purchaseCost, decoration.unlockLevel, faults);
        faults.DemandText(entry, "name", decoration.name);
        faults.DemandText(entry, "description", decoration.description);
        // There is one price, not one per level, so the doubling in CheckSale does not apply. The
        // full cost may be paid back.
        var isFair = decoration.sellPrice >= 0 && decoration.sellPrice <= decoration.purchaseCost;
        faults.Demand(isFair, entry, $"sellPrice is {decoration.sellPrice}, but must be 0 to {decoration.purchaseCost}, what it costs");
    }

    private static void CheckOffer(string entry, string id, string own, IntVector2 size, int cost, int unlockLevel, FaultList faults)
    {
        faults.Demand(own == id, entry, $"its id is '{own}'");
        faults.Demand(size is { x: >= 1, y: >= 1 }, entry, "gridSize must be at least 1 by 1");
        faults.Demand(cost > 0, entry, "purchaseCost must be above 0");
        faults.Demand(unlockLevel >= 1, entry, "unlockLevel must be at least 1");
    }

    /// <summary>Each level takes twice as many of the first.</summary>
    private static void CheckSale(string entry, string field, int[]? rewards, int cost, int levels, FaultList faults)
    {
        if (faults.DemandByLevel(entry, field, rewards, levels, static reward => reward >= 0, "0 or more"))
        {
            for (var at = 0; at < levels; at++)
            {
                // The cost doubles with each level: 100 gives 100, 200 and 400, so level 3 may
                // sell for 400 but not for 401. The cast comes before the shift, because
                // 1,500,000,000 doubled no longer fits an int.
                var whole = (long)cost << at;
                faults.Demand(rewards![at] <= whole, entry, $"level {at + 1} is sold for {rewards[at]}, but can be had for {whole}: that is gold for nothing");
            }
        }
    }

    /// <summary>
    /// Null stands for no product as well as for an unknown one, so both fail the callers'
    /// comparison with a type name.
    /// </summary>
    private static string? TypeOf(string? product, ConfigData config) =>
        product == null ? null : config.products.GetValueOrDefault(product)?.type;
}
