using System.Globalization;
using System.Numerics;

namespace Nexo;

/// <summary>A colour with straight (not premultiplied) alpha. All components range from 0 to 1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);

    public static Color Black => new(0, 0, 0);

    public static Color Clear => new(0, 0, 0, 0);

    /// <summary>The weights of red, green and blue when <see cref="Material.Greyscale"/> converts a colour to grey.</summary>
    public static Vector3 GreyWeights => new(0.299f, 0.587f, 0.114f);

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Parses a colour in the format "#rrggbb" or "#rrggbbaa".</summary>
    public static Color Parse(string text)
    {
        if (!TryParse(text, out var color))
        {
            throw new FormatException($"'{text}' is not a valid colour. Use the format #rrggbb or #rrggbbaa.");
        }

        return color;
    }

    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        var hasAlpha = text.Length == 9;
        var hasValidForm = (hasAlpha || text.Length == 7) && text[0] == '#';
        if (!hasValidForm || !uint.TryParse(text[1..], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var digits))
        {
            return false;
        }

        var rgba = hasAlpha ? digits : (digits << 8) | 0xff;
        var red = (rgba >> 24) / 255f;
        var green = ((rgba >> 16) & 0xff) / 255f;
        var blue = ((rgba >> 8) & 0xff) / 255f;
        var alpha = (rgba & 0xff) / 255f;
        color = new Color(red, green, blue, alpha);
        return true;
    }

    public Color WithAlpha(float alpha) => this with { A = alpha };
}
