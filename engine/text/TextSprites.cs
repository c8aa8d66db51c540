namespace Nexo;

/// <summary>The sprites that can be used in rich text by their names, such as &lt;sprite name="coin"&gt;.</summary>
/// <remarks>All sprites in the folder "ui" are available. Others can be added with <see cref="Add"/>.</remarks>
public static class TextSprites
{
    private static readonly Dictionary<string, SpriteGlyph?> Glyphs = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, SpriteGlyph?>.AlternateLookup<ReadOnlySpan<char>> ByName =
        Glyphs.GetAlternateLookup<ReadOnlySpan<char>>();

    static TextSprites() => StaticState.OnReset(Glyphs.Clear);

    public static void Add(string name, Sprite sprite) => Glyphs[name] = new SpriteGlyph(sprite);

    internal static SpriteGlyph? Find(ReadOnlySpan<char> name)
    {
        if (!ByName.TryGetValue(name, out var glyph))
        {
            var sprite = Resources.FindSprite($"ui/{name}");
            glyph = sprite == null ? null : new SpriteGlyph(sprite);
            ByName[name] = glyph;
        }

        return glyph;
    }
}
