using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The sprites that a building part has for one product. The first sprite is for level 1.</summary>
public sealed record IDSpriteData(string id, Sprite[] sprite) : IVisualData;

/// <summary>The sprites of a building. Arrays of sprites start with level 1. Tanks and bubbles have an entry for each product.</summary>
public sealed record BuildingVisualData(string id) : IVisualData
{
    public required Sprite[] previewSprite { get; init; }

    public Sprite[] bodySprites { get; init; } = [];

    public Sprite[] headTopSprites { get; init; } = [];

    public Sprite[] headBottomSprites { get; init; } = [];

    public Sprite[] glassSprites { get; init; } = [];

    public IDSpriteData[] tankSprites { get; init; } = [];

    public IDSpriteData[] bubbleSprites { get; init; } = [];
}

/// <summary>Provides the sprites of buildings and their moving parts.</summary>
public sealed class BuildingVisualFactory : VisualFactory<BuildingVisualFactory>
{
    public BuildingVisualData[] buildingVisuals { get; } =
    [
        .. SpriteCatalog.FindIds("buildings/", "-1", first: "juicery").Select(LoadVisual),
        new("underconstruction") { previewSprite = [Ui.GetSprite("buildings/underconstruction")] },
    ];

    /// <summary>Returns a single sprite of the whole building.</summary>
    public Sprite GetBuildingSprite(string id, int level) => GetSprite(id, level, static visual => visual.previewSprite);

    public Sprite GetBodySprite(string id, int level) => GetSprite(id, level, static visual => visual.bodySprites);

    public Sprite GetHeadTopSprite(string id, int level) => GetSprite(id, level, static visual => visual.headTopSprites);

    public Sprite GetHeadBottomSprite(string id, int level) => GetSprite(id, level, static visual => visual.headBottomSprites);

    public Sprite GetGlassSprite(string id, int level) => GetSprite(id, level, static visual => visual.glassSprites);

    public Sprite GetTankSprite(string buildingId, string productId, int level) =>
        GetSprite(buildingId, productId, level, static visual => visual.tankSprites);

    public Sprite GetBubbleSprite(string buildingId, string productId, int level) =>
        GetSprite(buildingId, productId, level, static visual => visual.bubbleSprites);

    private static BuildingVisualData LoadVisual(string id)
    {
        var path = $"buildings/{id}";
        var previewSprites = SpriteCatalog.GetLevelSprites(path);
        return new BuildingVisualData(id)
        {
            previewSprite = previewSprites,
            bodySprites = SpriteCatalog.GetLevelSprites(path, "-body"),
            headTopSprites = SpriteCatalog.GetLevelSprites(path, "-head-top"),
            headBottomSprites = SpriteCatalog.GetLevelSprites(path, "-head-bottom"),
            glassSprites = SpriteCatalog.GetLevelSprites(path, "-glass"),
            tankSprites = LoadProductSprites($"{path}-tank-", previewSprites.Length),
            bubbleSprites = LoadProductSprites($"{path}-bubble-", previewSprites.Length),
        };
    }

    /// <summary>
    /// Returns the sprites of a building part for all products. Each product has one sprite, which is the same at all levels.
    /// </summary>
    private static IDSpriteData[] LoadProductSprites(string path, int levelCount)
    {
        return [.. SpriteCatalog.FindIds(path, "", first: "tomato").Select(CreateSprites)];

        IDSpriteData CreateSprites(string productId) => new(productId, [.. Enumerable.Repeat(Ui.GetSprite(path + productId), levelCount)]);
    }

    /// <summary>
    /// Returns the sprite of a building at the given level. If the building is unknown, returns the first sprite of the first building.
    /// </summary>
    private Sprite GetSprite(string id, int level, Func<BuildingVisualData, Sprite[]> getSprites)
    {
        var visual = buildingVisuals.Find(id);
        return visual == null ? getSprites(buildingVisuals[0])[0] : getSprites(visual)[level - 1];
    }

    /// <summary>
    /// Returns the sprite of a building part for a product and level. If the building or product is unknown, returns the first sprite of
    /// the first building.
    /// </summary>
    private Sprite GetSprite(string buildingId, string productId, int level, Func<BuildingVisualData, IDSpriteData[]> getProducts)
    {
        var building = buildingVisuals.Find(buildingId);
        var product = building == null ? null : getProducts(building).Find(productId);
        return product == null ? getProducts(buildingVisuals[0])[0].sprite[0] : product.sprite[level - 1];
    }
}
