using System.Numerics;
using System.Text;

namespace Nexo;

/// <summary>
/// The font of the game. Loading it only stores the descriptions of all letters, which are converted to glyphs when they are first needed.
/// </summary>
internal sealed class StrokeFont
{
    private const char NoBreakSpace = '\u00a0';
    private const char NarrowNoBreakSpace = '\u202f';
    private const float SpaceWidth = 0.15f;
    private const float FixedDigitWidth = 0.52f;

    private readonly Dictionary<int, Func<StrokeGlyph>> _glyphFactories = [];
    private readonly Dictionary<int, StrokeGlyph> _glyphs = [];
    private readonly StrokeGlyph?[] _fixedWidthDigits = new StrokeGlyph?[10];

    private StrokeFont(string json)
    {
        _glyphFactories[' '] = static () => new StrokeGlyph(SpaceWidth);
        _glyphFactories[NoBreakSpace] = _glyphFactories[' '];
        _glyphFactories[NarrowNoBreakSpace] = static () => new StrokeGlyph(SpaceWidth / 3);
        var section = "";
        var position = 0;
        while (ReadNextString(json, ref position) is { } name)
        {
            if (IsSection(json, position))
            {
                section = name;
            }
            else
            {
                var value = ReadNextString(json, ref position) ?? "";
                AddLetters(section, name, value);
            }
        }
    }

    /// <summary>The glyph for characters that no font contains.</summary>
    public StrokeGlyph MissingGlyph => Find('\ufffd')!;

    /// <summary>Loads the font from the resources of the assembly.</summary>
    /// <remarks>
    /// The file has a simple format that is parsed here, because starting a JSON parser takes longer than creating all glyphs.
    /// </remarks>
    public static StrokeFont Load()
    {
        using var stream = typeof(StrokeFont).Assembly.GetManifestResourceStream("lettering.json")!;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return new StrokeFont(Encoding.UTF8.GetString(bytes));
    }

    public StrokeGlyph? Find(int character)
    {
        if (!_glyphs.TryGetValue(character, out var glyph) && _glyphFactories.TryGetValue(character, out var create))
        {
            glyph = create();
            _glyphs[character] = glyph;
        }

        return glyph;
    }

    /// <summary>
    /// Returns the glyph of a digit in a clock. All of these glyphs have the same width, so that a running clock does not change its width.
    /// </summary>
    public StrokeGlyph GetFixedWidthDigit(int digit) =>
        _fixedWidthDigits[digit] ??= new StrokeGlyph(Find('0' + digit)!, FixedDigitWidth);

    /// <summary>Returns the next quoted string, or null at the end of the file.</summary>
    private static string? ReadNextString(string json, ref int position)
    {
        while (position < json.Length && json[position] != '"')
        {
            position++;
        }

        if (position == json.Length)
        {
            return null;
        }

        var text = new StringBuilder();
        position++;
        while (json[position] != '"')
        {
            if (json[position] == '\\')
            {
                position++;
            }

            text.Append(json[position]);
            position++;
        }

        position++;
        return text.ToString();
    }

    /// <summary>Returns whether a name in the font file is followed by an object instead of a string.</summary>
    private static bool IsSection(string json, int position)
    {
        while (json[position] is ':' or ' ')
        {
            position++;
        }

        return json[position] == '{';
    }

    /// <summary>Adds the letters that an entry of the font file describes.</summary>
    private void AddLetters(string section, string characters, string value)
    {
        switch (section)
        {
            case "letters":
                _glyphFactories[characters[0]] = () => new StrokeGlyph(GlyphPathReader.Read(value));
                break;
            case "same":
                // Each character looks like the character at the same position of the value.
                for (var i = 0; i < characters.Length; i++)
                {
                    var original = value[i];
                    _glyphFactories[characters[i]] = () => Find(original)!;
                }

                break;
            case "above" or "below":
                // The value consists of one base letter for each accented letter, a separator and the path of the accent.
                var accentPath = value[(characters.Length + 1)..];
                var isBelow = section == "below";
                for (var i = 0; i < characters.Length; i++)
                {
                    var baseLetter = value[i];
                    _glyphFactories[characters[i]] = () => AddAccent(Find(baseLetter)!, GlyphPathReader.Read(accentPath), isBelow);
                }

                break;
        }
    }

    private static StrokeGlyph AddAccent(StrokeGlyph letter, PenStroke[] accent, bool isBelow)
    {
        var position = new Vector2(letter.Bounds.Center.X, isBelow ? 0 : letter.Bounds.Top);
        var movedAccent = Array.ConvertAll(accent, stroke => stroke.Translate(position));
        return new StrokeGlyph([.. letter.Strokes, .. movedAccent]);
    }
}
