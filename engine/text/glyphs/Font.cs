using System.Text;
using SkiaSharp;

namespace Nexo;

/// <summary>Finds glyphs for characters, first in its own font and then in the fonts of the operating system.</summary>
internal sealed class Font
{
    private static readonly Lazy<Lettering> Own = new(Lettering.Load);
    private static readonly Dictionary<string, Font> ByName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<int, Glyph> _glyphs = [];
    private readonly SKTypeface? _face;

    private Font(SKTypeface? face) => _face = face;

    /// <summary>
    /// Returns the font with the given name, or the font of the game for an empty name. If there is no such font, a similar one is
    /// returned.
    /// </summary>
    public static Font Named(string name)
    {
        if (!ByName.TryGetValue(name, out var font))
        {
            font = new Font(name.Length == 0 ? null : SystemFonts.Named(name));
            ByName[name] = font;
        }

        return font;
    }

    /// <summary>Clears all cached glyphs, because another language may need different glyphs for the same characters.</summary>
    public static void Forget()
    {
        ByName.Clear();
        SystemFonts.Forget();
    }

    public Glyph Find(int character)
    {
        if (!_glyphs.TryGetValue(character, out var glyph))
        {
            glyph = FindAnew(character);
            _glyphs[character] = glyph;
        }

        return glyph;
    }

    /// <summary>Returns whether there are glyphs for all letters of a text.</summary>
    public bool HasLetters(string text)
    {
        foreach (var character in text.EnumerateRunes())
        {
            if (Rune.IsLetter(character) && Find(character.Value) == Own.Value.Missing)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>Returns a glyph for a digit that is as wide as all other digits.</summary>
    public Glyph FindClockDigit(int digit) => _face == null ? Own.Value.ClockDigit(digit) : Find('0' + digit);

    private Glyph FindAnew(int character)
    {
        if (_face == null)
        {
            return Own.Value.Find(character) ?? Elsewhere(character);
        }

        return SystemFonts.Has(_face, character) ? new SystemGlyph(_face, character, filling: 0) : Elsewhere(character);
    }

    /// <summary>Finds a glyph in any font of the operating system.</summary>
    private static Glyph Elsewhere(int character)
    {
        var face = SystemFonts.Having(character);
        return face == null ? Own.Value.Missing : new SystemGlyph(face, character, SystemGlyph.Filling);
    }
}
