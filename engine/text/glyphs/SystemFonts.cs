using SkiaSharp;

namespace Nexo;

/// <summary>The fonts of the machine, for scripts that the lettering lacks and for fonts that are asked for by name.</summary>
internal static class SystemFonts
{
    private static readonly List<SKTypeface> Used = [];

    /// <summary>A font by its family or file name.</summary>
    public static SKTypeface Named(string name)
    {
        var family = Path.GetExtension(name).ToUpperInvariant() is ".TTF" or ".OTF" ? Path.GetFileNameWithoutExtension(name) : name;
        return SKTypeface.FromFamilyName(family) ?? SKTypeface.Default;
    }

    /// <summary>A font that has the character, or none. Asking the system is slow, so fonts that have served before are tried first.</summary>
    public static SKTypeface? Having(int character)
    {
        // Plain fonts have some emoji too, in black; those with colours are friendlier.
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

        // Chinese and Japanese write some characters differently; the owner's language decides.
        var found = Match(character, Device.Culture.Name);
        if (found != null)
        {
            Used.Add(found);
        }

        return found;
    }

    /// <summary>Asks the system again for each character.</summary>
    public static void Forget() => Used.Clear();

    public static bool Has(SKTypeface face, int character)
    {
        using var font = new SKFont(face);
        return font.ContainsGlyph(character);
    }

    private static SKTypeface? Match(int character, string language) =>
        SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, language.Length > 0 ? [language] : null, character);
}
