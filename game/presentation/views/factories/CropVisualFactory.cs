using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The sprites of a crop. The first element of <paramref name="trees"/> is for level 1.</summary>
public sealed record CropVisualData(string id, Sprite[] trees, Sprite? level2Seed, Sprite? fruit) : IVisualData;

/// <summary>Provides the sprites of crops, including unidentified crops.</summary>
public sealed class CropVisualFactory : VisualFactory<CropVisualFactory>
{
    public CropVisualData[] itemVisuals { get; } = [.. SpriteCatalog.FindIds("crops/", "-1", first: "tomato").Select(LoadVisual)];

    /// <summary>Returns the sprite of a crop. Level 1 has a different sprite if the crop's seeds are boosted.</summary>
    public Sprite GetCropImage(string id, int level, bool hasSeedBoost)
    {
        var visual = itemVisuals.Find(id);
        if (level == 1 && hasSeedBoost && visual?.level2Seed != null)
        {
            return visual.level2Seed;
        }

        return (visual ?? itemVisuals[0]).trees[level - 1];
    }

    /// <summary>
    /// Returns the sprite for the black silhouette of a plant that the player has not discovered yet. The highest level uses a different
    /// sprite, because its glow would become a grey cloud.
    /// </summary>
    public Sprite GetSilhouetteSprite(string id, int level)
    {
        var highestLevel = itemVisuals.GetOrFirst(id).trees.Length;
        return level == highestLevel ? Resources.FindSprite("crops/crowned")! : GetCropImage(id, level, hasSeedBoost: false);
    }

    public Sprite? GetFruitImage(string id) => itemVisuals.GetOrFirst(id).fruit;

    private static CropVisualData LoadVisual(string id) =>
        new(id, SpriteCatalog.GetLevelSprites($"crops/{id}"), Resources.FindSprite($"crops/{id}-1-boosted"), Resources.FindSprite($"fruits/{id}"));
}
