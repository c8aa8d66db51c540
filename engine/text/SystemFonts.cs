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
        foreach (var face in Used)
        {
            if (Has(face, character))
            {
                return face;
            }
        }

        var found = SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, null, character);
        if (found != null)
        {
            Used.Add(found);
        }

        return found;
    }

    public static bool Has(SKTypeface face, int character)
    {
        using var font = new SKFont(face);
        return font.ContainsGlyph(character);
    }
}
