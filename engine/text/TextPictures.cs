namespace Nexo;

/// <summary>The sprites that can be used in rich text by their names, such as &lt;sprite name="coin"&gt;.</summary>
/// <remarks>All sprites in the folder "ui" are available. Others can be added with <see cref="Offer"/>.</remarks>
public static class TextPictures
{
    private static readonly Dictionary<string, SpriteGlyph?> Known = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, SpriteGlyph?>.AlternateLookup<ReadOnlySpan<char>> ByName =
        Known.GetAlternateLookup<ReadOnlySpan<char>>();

    static TextPictures() => ProcessState.OnReset(Known.Clear);

    public static void Offer(string name, Sprite sprite) => Known[name] = new SpriteGlyph(sprite);

    internal static SpriteGlyph? Find(ReadOnlySpan<char> name)
    {
        if (!ByName.TryGetValue(name, out var glyph))
        {
            var sprite = Resources.Sprite($"ui/{name}");
            glyph = sprite == null ? null : new SpriteGlyph(sprite);
            ByName[name] = glyph;
        }

        return glyph;
    }
}
