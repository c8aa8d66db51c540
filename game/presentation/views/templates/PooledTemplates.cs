using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The templates of everything that entities and effects are shown with, and how many of each are built before the game begins.</summary>
public static class PooledTemplates
{
    private static readonly (string Path, string Pool, int Count, Func<SceneObject> Build)[] All =
    [
        ("Tile", "Tile", 5, static () => Thing.Empty("Tile").With<TileViewController>().Touchable(2, 2)),
        ("Grid", "Grid", 5, static () => Thing.Empty("Grid").With<GridViewController>()),
        ("Bakery", "bakery", 5, static () => Thing.Empty("Bakery")),
        ("Juicery", "juicery", 5, static () => Thing.Empty("Juicery")),
        ("Crop", "Crop", 25, static () => Thing.Empty("Crop").With<CropViewController>()),
        ("UnidentifiedCrop", "UnidentifiedCrop", 5, static () => Thing.Empty("UnidentifiedCrop").With<UnidentifiedCropViewController>()),
        ("Building", "Building", 2, static () => Thing.Empty("Building").With<BuildingViewController>()),
        ("Decoration", "Decoration", 3, static () => Thing.Empty("Decoration").With<DecorationViewController>()),
        ("Composter", "Composter", 1, static () => Thing.Empty("Composter")),
        ("Particles/MergeFX", "Merge", 2, static () => Effect("MergeFX")),
        ("Particles/HarvestFX", "HarvestFx", 10, static () => Effect("HarvestFX")),
        ("Particles/x2FX", "x2FX", 3, static () => Effect("x2FX")),
        ("Particles/x4FX", "x4FX", 3, static () => Effect("x4FX")),
        ("Fruit", "Fruit", 10, static () => Thing.Sprite("fruits/tomato").Order(0, SortingLayers.Interface)),
        ("FlyingSeed", "FlyingSeed", 5, static () => Thing.Sprite("world/flying-seed").With<ViewController>().Touchable(2, 2)),
        ("Coin", "Coin", 10, static () => Thing.Sprite("ui/coin").Order(0, SortingLayers.Interface)),
        ("Animal", "Animal", 10, static () => Thing.Empty("Animal").With<AnimalViewController>()),
        ("Chicken1", "chicken1", 1, static () => Thing.Sprite("animals/chicken-1")),
        ("Chicken2", "chicken2", 2, static () => Thing.Sprite("animals/chicken-2")),
        ("Chicken3", "chicken3", 3, static () => Thing.Sprite("animals/chicken-3")),
        ("Chicken4", "chicken4", 4, static () => Thing.Sprite("animals/chicken-4")),
        ("Chicken5", "chicken5", 5, static () => Thing.Sprite("animals/chicken-5")),
        ("Cow1", "cow1", 1, static () => Thing.Sprite("animals/cow-1")),
        ("Cow2", "cow2", 2, static () => Thing.Sprite("animals/cow-2")),
        ("Cow3", "cow3", 3, static () => Thing.Sprite("animals/cow-3")),
        ("Cow4", "cow4", 4, static () => Thing.Sprite("animals/cow-4")),
        ("Cow5", "cow5", 5, static () => Thing.Sprite("animals/cow-5")),
        ("HarvestIndicator", "harvestIndicator", 1, static () => Thing.Sprite("ui/harvester").Order(0, SortingLayers.Interface)),
    ];

    /// <summary>Offers all templates and fills their pools; objects at rest hang under the parent.</summary>
    public static void Register(SceneObject parent)
    {
        var pools = ObjectPool.GetInstance();
        pools.Init(parent);
        Templates.Add("Modules/GameModule", GameModule.Build);
        foreach (var (path, pool, count, build) in All)
        {
            Templates.Add(path, build);
            pools.RegisterObject(path, pool, count);
        }
    }

    private static SceneObject Effect(string name) => Thing.Empty(name).With<ParticleSystem>().With<ViewController>();
}
