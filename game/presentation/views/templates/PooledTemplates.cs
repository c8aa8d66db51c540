/*
 * Holds one table that links a template path, a pool name, a count and a build method, and feeds
 * it to the template registry and the object pools. Register initialises the pools, adds two
 * templates that have no pool, and then walks the table, adding each template followed by its
 * pool. Contains searches the same table, so a new row makes a pool known to both methods.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Registers the templates of all entities and effects, and fills their object pools before the game starts.</summary>
public static class PooledTemplates
{
    /// <summary>
    /// Path identifies the template and Pool the set of its objects. The two can differ, even in
    /// case alone: the bakery row has the path "Bakery" and the pool "bakery", so Contains returns
    /// true for "bakery" and false for "Bakery". The build methods are stored as delegates, so
    /// creating the table builds no objects. The chicken and cow rows use lambdas because their
    /// build methods need a number.
    /// </summary>
    private static readonly (string Path, string Pool, int Count, Func<SceneObject> Build)[] All =
    [
        ("Tile", "Tile", 5, TileTemplate.Build),
        ("Grid", "Grid", 5, GridTemplate.Build),
        ("Bakery", "bakery", 5, BuildingTemplates.BuildBakery),
        ("Juicery", "juicery", 5, BuildingTemplates.BuildJuicery),
        ("Crop", "Crop", 25, PlantTemplates.BuildCrop),
        ("UnidentifiedCrop", "UnidentifiedCrop", 5, PlantTemplates.BuildUnidentifiedCrop),
        ("Building", "Building", 2, BuildingTemplates.BuildSharedView),
        ("Decoration", "Decoration", 3, PlantTemplates.BuildDecoration),
        ("Composter", "Composter", 1, static () => WorldObject.Empty("Composter")),
        ("Particles/MergeFX", "Merge", 2, EffectTemplates.BuildMergeEffect),
        ("Particles/HarvestFX", "HarvestFx", 10, EffectTemplates.BuildHarvestEffect),
        ("Particles/ArrivalFX", "Arrival", 2, EffectTemplates.BuildSmallArrivalEffect),
        ("Particles/BigArrivalFX", "BigArrival", 1, EffectTemplates.BuildBigArrivalEffect),
        ("Particles/CelebrationFX", "Celebration", 1, EffectTemplates.BuildCelebration),
        ("Particles/x2FX", "x2FX", 3, EffectTemplates.BuildDoubleHarvestEffect),
        ("Particles/x4FX", "x4FX", 3, EffectTemplates.BuildQuadrupleHarvestEffect),
        ("Fruit", "Fruit", 10, EffectTemplates.BuildFruit),
        ("FlyingSeed", "FlyingSeed", 5, EffectTemplates.BuildFlyingSeed),
        ("Coin", "Coin", 10, EffectTemplates.BuildCoin),
        ("Animal", "Animal", 10, PenTemplate.Build),
        ("Chicken1", "chicken1", 1, static () => AnimalTemplates.BuildChicken(1)),
        ("Chicken2", "chicken2", 2, static () => AnimalTemplates.BuildChicken(2)),
        ("Chicken3", "chicken3", 3, static () => AnimalTemplates.BuildChicken(3)),
        ("Chicken4", "chicken4", 4, static () => AnimalTemplates.BuildChicken(4)),
        ("Chicken5", "chicken5", 5, static () => AnimalTemplates.BuildChicken(5)),
        ("Cow1", "cow1", 1, static () => AnimalTemplates.BuildCow(1)),
        ("Cow2", "cow2", 2, static () => AnimalTemplates.BuildCow(2)),
        ("Cow3", "cow3", 3, static () => AnimalTemplates.BuildCow(3)),
        ("Cow4", "cow4", 4, static () => AnimalTemplates.BuildCow(4)),
        ("Cow5", "cow5", 5, static () => AnimalTemplates.BuildCow(5)),
        ("HarvestIndicator", "harvestIndicator", 1, EffectTemplates.BuildHarvestIndicator),
    ];

    /// <summary>Returns whether there is a pool with this name.</summary>
    public static bool Contains(string pool) => Array.Exists(All, template => template.Pool == pool);

    /// <summary>Registers all templates and fills their pools.</summary>
    /// <param name="parent">The parent of unused objects.</param>
    public static void Register(SceneObject parent)
    {
        var pools = ObjectPool.GetInstance();
        // Runs before the loop so that the parent of unused objects is set when the first pool is
        // registered.
        pools.Init(parent);
        // This template and the next have no row in the table, so they get no pool and Contains
        // does not find them.
        Templates.Add("Modules/GameModule", GameModule.Build);
        Templates.Add("Prefab/TutorialPanel", TutorialPanel.Build);
        foreach (var (path, pool, count, build) in All)
        {
            // RegisterObject receives the path but not the build method, so the template has to be
            // registered under that path first.
            Templates.Add(path, build);
            pools.RegisterObject(path, pool, count);
        }
    }
}
