using SkiaSharp;

namespace Nexo;

/// <summary>Finds fonts of the operating system, by name or for characters that the font of the game does not contain.</summary>
internal static class SystemFonts
{
    private static readonly List<SKTypeface> Used = [];

    /// <summary>Returns a font by its family name or file name, or the default font.</summary>
    public static SKTypeface Named(string name)
    {
        var isFileName = Path.GetExtension(name).ToUpperInvariant() is ".TTF" or ".OTF";
        var family = isFileName ? Path.GetFileNameWithoutExtension(name) : name;
        return SKTypeface.FromFamilyName(family) ?? SKTypeface.Default;
    }

    /// <summary>
    /// Returns a font that contains a character, or null. Fonts that were used before are tried first, because searching is slow.
    /// </summary>
    public static SKTypeface? Having(int character)
    {
        // Many fonts contain emoji in black and white, but emoji in colour look better.
        if (character is >= 0x1f000 and <= 0x1faff)
        {
            return Match(character, "und-Zsye");
        }

        foreach (var face in Used)
        {
            if (Has(face, character))
            {
                return face;
            }
        }

        // Some characters are written differently in Chinese and Japanese, so the player's language determines the font.
        var match = Match(character, Device.Culture.Name);
        if (match != null)
        {
            Used.Add(match);
        }

        return match;
    }

    /// <summary>Clears the list of fonts that were used before.</summary>
    public static void Forget() => Used.Clear();

    public static bool Has(SKTypeface face, int character)
    {
        using var font = new SKFont(face);
        return font.ContainsGlyph(character);
    }

    private static SKTypeface? Match(int character, string language) =>
        SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, language.Length > 0 ? [language] : null, character);
}
