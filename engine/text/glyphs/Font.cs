using System.Text;
using SkiaSharp;

namespace Nexo;

/// <summary>Finds the glyph for a character: in its own letters first, then in the fonts of the machine.</summary>
internal sealed class Font
{
    private static readonly Lazy<Lettering> Own = new(Lettering.Load);
    private static readonly Dictionary<string, Font> ByName = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<int, Glyph> _glyphs = [];
    private readonly SKTypeface? _face;

    private Font(SKTypeface? face) => _face = face;

    /// <summary>An empty name means the game's own lettering; a name without a font of that name, the plain font closest to it.</summary>
    public static Font Named(string name)
    {
        if (!ByName.TryGetValue(name, out var font))
        {
            font = new Font(name.Length == 0 ? null : SystemFonts.Named(name));
            ByName[name] = font;
        }

        return font;
    }

    /// <summary>Looks for all letters anew, because another language may write them in another way.</summary>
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

    /// <summary>Whether none of the letters of a text would be shown as missing.</summary>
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

    /// <summary>A digit that is as wide as all others.</summary>
    public Glyph FindClockDigit(int digit) => _face == null ? Own.Value.ClockDigit(digit) : Find('0' + digit);

    private Glyph FindAnew(int character)
    {
        if (_face == null)
        {
            return Own.Value.Find(character) ?? Elsewhere(character);
        }

        return SystemFonts.Has(_face, character) ? new SystemGlyph(_face, character, 0) : Elsewhere(character);
    }

    private static Glyph Elsewhere(int character) =>
        SystemFonts.Having(character) is { } face ? new SystemGlyph(face, character, SystemGlyph.Filling) : Own.Value.Missing;
}
