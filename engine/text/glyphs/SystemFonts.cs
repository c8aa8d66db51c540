using SkiaSharp;

namespace Nexo;

/// <summary>Finds fonts of the operating system, by name or for characters that the font of the game does not contain.</summary>
internal static class SystemFonts
{
    /// <summary>The language tag that selects fonts with emoji in colour.</summary>
    private const string ColorEmojiLanguage = "und-Zsye";
    private static readonly List<SKTypeface> RecentFonts = [];

    /// <summary>Returns a font by its family name or file name, or the default font.</summary>
    public static SKTypeface GetByName(string name)
    {
        var isFileName = Path.GetExtension(name).ToUpperInvariant() is ".TTF" or ".OTF";
        var family = isFileName ? Path.GetFileNameWithoutExtension(name) : name;
        return SKTypeface.FromFamilyName(family) ?? SKTypeface.Default;
    }

    /// <summary>
    /// Returns a font that contains a character, or null. Fonts that were used before are tried first, because searching is slow.
    /// </summary>
    public static SKTypeface? FindForCharacter(int character)
    {
        // Many fonts contain emoji in black and white, but emoji in colour look better.
        var isEmoji = character is >= 0x1f000 and <= 0x1faff;
        if (isEmoji)
        {
            return FindMatch(character, ColorEmojiLanguage);
        }

        foreach (var face in RecentFonts)
        {
            if (ContainsCharacter(face, character))
            {
                return face;
            }
        }

        // Some characters are written differently in Chinese and Japanese, so the player's language determines the font.
        var match = FindMatch(character, Device.Culture.Name);
        if (match != null)
        {
            RecentFonts.Add(match);
        }

        return match;
    }

    /// <summary>Removes all fonts that <see cref="FindForCharacter"/> has cached.</summary>
    public static void ClearCache() => RecentFonts.Clear();

    public static bool ContainsCharacter(SKTypeface face, int character)
    {
        using var font = new SKFont(face);
        return font.ContainsGlyph(character);
    }

    private static SKTypeface? FindMatch(int character, string language) =>
        SKFontManager.Default.MatchCharacter(familyName: null, SKFontStyle.Bold, language.Length > 0 ? [language] : null, character);
}
