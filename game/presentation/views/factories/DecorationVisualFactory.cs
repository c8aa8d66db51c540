/*
 * Turns the sprite names under one folder into a table when the instance is created, then answers
 * lookups by ID from it.
 */
using Nexo;

namespace Vrelworks.Orchado;

public sealed record DecorationVisualData(string id, Sprite sprite) : IVisualData;

/// <summary>Provides the sprites of decorations.</summary>
public sealed class DecorationVisualFactory : VisualFactory<DecorationVisualFactory>
{
    private const string Folder = "decorations/";

    /// <summary>
    /// The scarecrow is sorted first because GetOrFirst falls back to the first entry for an
    /// unknown ID.
    /// </summary>
    public DecorationVisualData[] decorationVisuals { get; } =
        [.. SpriteCatalog.FindIds(Folder, "", first: "scarecrow").Select(static id => new DecorationVisualData(id, Ui.GetSprite(Folder + id)))];

    public Sprite GetDecorationSprite(string id) => decorationVisuals.GetOrFirst(id).sprite;
}
