using System.Text;
using SkiaSharp;

namespace Nexo;

/// <summary>Finds glyphs for characters, first in its own font and then in the fonts of the operating system.</summary>
internal sealed class Font
{
    private static readonly Lazy<StrokeFont> GameFont = new(StrokeFont.Load);
    private static readonly Dictionary<string, Font> ByName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<int, Glyph> _glyphs = [];
    private readonly SKTypeface? _face;

    private Font(SKTypeface? face) => _face = face;

    /// <summary>
    /// Returns the font with the given name, or the font of the game for an empty name. If there is no such font, a similar one is
    /// returned.
    /// </summary>
    public static Font GetByName(string name)
    {
        if (!ByName.TryGetValue(name, out var font))
        {
            font = new Font(name.Length == 0 ? null : SystemFonts.GetByName(name));
            ByName[name] = font;
        }

        return font;
    }

    /// <summary>
    /// Clears all cached glyphs. Must be called when the language changes, because another language may need different glyphs for the same
    /// characters.
    /// </summary>
    public static void ClearCache()
    {
        ByName.Clear();
        SystemFonts.ClearCache();
    }

    public Glyph Find(int character)
    {
        if (!_glyphs.TryGetValue(character, out var glyph))
        {
            glyph = CreateGlyph(character);
            _glyphs[character] = glyph;
        }

        return glyph;
    }

    /// <summary>Returns whether there are glyphs for all letters of a string.</summary>
    public bool CanDisplay(string text)
    {
        foreach (var character in text.EnumerateRunes())
        {
            if (Rune.IsLetter(character) && Find(character.Value) == GameFont.Value.MissingGlyph)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>Returns the glyph of a digit in a clock. In the font of the game, all of these glyphs have the same width.</summary>
    public Glyph FindFixedWidthDigit(int digit) => _face == null ? GameFont.Value.GetFixedWidthDigit(digit) : Find('0' + digit);

    private Glyph CreateGlyph(int character)
    {
        if (_face == null)
        {
            return GameFont.Value.Find(character) ?? FindInSystemFonts(character);
        }

        return SystemFonts.ContainsCharacter(_face, character)
            ? new SystemGlyph(_face, character, thickening: 0)
            : FindInSystemFonts(character);
    }

    /// <summary>Finds a glyph in any font of the operating system.</summary>
    private static Glyph FindInSystemFonts(int character)
    {
        var face = SystemFonts.FindForCharacter(character);
        return face == null ? GameFont.Value.MissingGlyph : new SystemGlyph(face, character, SystemGlyph.DefaultThickening);
    }
}
