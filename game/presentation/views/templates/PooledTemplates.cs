using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Registers the templates of all entities and effects, and fills their object pools before the game starts.</summary>
public static class PooledTemplates
{
    private static readonly (string Path, string Pool, int Count, Func<SceneObject> Build)[] All =
    [
        ("Tile", "Tile", 5, TileTemplate.Build),
        ("Grid", "Grid", 5, GridTemplate.Build),
        ("Bakery", "bakery", 5, BuildingTemplates.Bakery),
        ("Juicery", "juicery", 5, BuildingTemplates.Juicery),
        ("Crop", "Crop", 25, PlantTemplates.Crop),
        ("UnidentifiedCrop", "UnidentifiedCrop", 5, PlantTemplates.UnidentifiedCrop),
        ("Building", "Building", 2, BuildingTemplates.Building),
        ("Decoration", "Decoration", 3, PlantTemplates.Decoration),
        ("Composter", "Composter", 1, static () => WorldObject.Empty("Composter")),
        ("Particles/MergeFX", "Merge", 2, EffectTemplates.Merge),
        ("Particles/HarvestFX", "HarvestFx", 10, EffectTemplates.Harvest),
        ("Particles/ArrivalFX", "Arrival", 2, EffectTemplates.Arrival),
        ("Particles/BigArrivalFX", "BigArrival", 1, EffectTemplates.BigArrival),
        ("Particles/CelebrationFX", "Celebration", 1, EffectTemplates.Celebration),
        ("Particles/x2FX", "x2FX", 3, EffectTemplates.DoubleHarvest),
        ("Particles/x4FX", "x4FX", 3, EffectTemplates.QuadrupleHarvest),
        ("Fruit", "Fruit", 10, EffectTemplates.Fruit),
        ("FlyingSeed", "FlyingSeed", 5, EffectTemplates.FlyingSeed),
        ("Coin", "Coin", 10, EffectTemplates.Coin),
        ("Animal", "Animal", 10, PenTemplate.Build),
        ("Chicken1", "chicken1", 1, static () => AnimalTemplates.Chicken(1)),
        ("Chicken2", "chicken2", 2, static () => AnimalTemplates.Chicken(2)),
        ("Chicken3", "chicken3", 3, static () => AnimalTemplates.Chicken(3)),
        ("Chicken4", "chicken4", 4, static () => AnimalTemplates.Chicken(4)),
        ("Chicken5", "chicken5", 5, static () => AnimalTemplates.Chicken(5)),
        ("Cow1", "cow1", 1, static () => AnimalTemplates.Cow(1)),
        ("Cow2", "cow2", 2, static () => AnimalTemplates.Cow(2)),
        ("Cow3", "cow3", 3, static () => AnimalTemplates.Cow(3)),
        ("Cow4", "cow4", 4, static () => AnimalTemplates.Cow(4)),
        ("Cow5", "cow5", 5, static () => AnimalTemplates.Cow(5)),
        ("HarvestIndicator", "harvestIndicator", 1, EffectTemplates.HarvestIndicator),
    ];

    /// <summary>Returns whether there is a pool with this name.</summary>
    public static bool Contains(string pool) => Array.Exists(All, template => template.Pool == pool);

    /// <summary>Registers all templates and fills their pools.</summary>
    /// <param name="parent">The parent of unused objects.</param>
    public static void Register(SceneObject parent)
    {
        var pools = ObjectPool.GetInstance();
        pools.Init(parent);
        Templates.Add("Modules/GameModule", GameModule.Build);
        Templates.Add("Prefab/TutorialPanel", TutorialPanel.Build);
        foreach (var (path, pool, count, build) in All)
        {
            Templates.Add(path, build);
            pools.RegisterObject(path, pool, count);
        }
    }
}
