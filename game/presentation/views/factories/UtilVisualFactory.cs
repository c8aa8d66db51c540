/*
 * Builds a table of icons from the sprite names under one folder and looks them up by ID.
 */
using Nexo;

namespace Vrelworks.Orchado;

public sealed record UtilVisualData(string id, Sprite sprite) : IVisualData;

/// <summary>Provides the icons of boosts, tools and offers.</summary>
public sealed class UtilVisualFactory : VisualFactory<UtilVisualFactory>
{
    private const string Folder = "ui/";

    /// <summary>
    /// FindIds skips IDs with a hyphen, so GetSprite("coin-big") would return the first entry,
    /// collectX1, even if "ui/coin-big" exists.
    /// </summary>
    public UtilVisualData[] visuals { get; } =
        [.. SpriteCatalog.FindIds(Folder, "", first: "collectX1").Select(static id => new UtilVisualData(id, Ui.GetSprite(Folder + id)))];

    public Sprite GetSprite(string id) => visuals.GetOrFirst(id).sprite;
}
