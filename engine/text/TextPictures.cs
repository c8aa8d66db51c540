namespace Nexo;

/// <summary>The pictures that a text can show by name, such as &lt;sprite name="coin"&gt;: those of the interface, and others that are offered here.</summary>
public static class TextPictures
{
    private static readonly Dictionary<string, SpriteGlyph?> Known = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, SpriteGlyph?>.AlternateLookup<ReadOnlySpan<char>> ByName = Known.GetAlternateLookup<ReadOnlySpan<char>>();

    static TextPictures() => ProcessState.OnReset(Known.Clear);

    public static void Offer(string name, Sprite sprite) => Known[name] = new SpriteGlyph(sprite);

    internal static SpriteGlyph? Find(ReadOnlySpan<char> name)
    {
        if (!ByName.TryGetValue(name, out var glyph))
        {
            glyph = Resources.Sprite($"ui/{name}") is { } sprite ? new SpriteGlyph(sprite) : null;
            ByName[name] = glyph;
        }

        return glyph;
    }
}
