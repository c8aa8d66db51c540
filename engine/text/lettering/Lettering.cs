using System.Numerics;
using System.Text;

namespace Nexo;

/// <summary>The font of the game. Loading it only stores the descriptions of all letters, which are converted to glyphs when they are first needed.</summary>
internal sealed class Lettering
{
    private const float Space = 0.15f;
    private const float ClockDigitWidth = 0.52f;

    private readonly Dictionary<int, Func<LetteringGlyph>> _recipes = [];
    private readonly Dictionary<int, LetteringGlyph> _glyphs = [];
    private readonly LetteringGlyph?[] _clockDigits = new LetteringGlyph?[10];

    private Lettering(string file)
    {
        _recipes[' '] = _recipes['\u00a0'] = static () => new LetteringGlyph(Space);
        _recipes['\u202f'] = static () => new LetteringGlyph(Space / 3);
        var section = "";
        var at = 0;
        while (TryReadText(file, ref at) is { } name)
        {
            if (IsSection(file, at))
            {
                section = name;
            }
            else
            {
                Add(section, name, TryReadText(file, ref at) ?? "");
            }
        }
    }

    /// <summary>The glyph for characters that no font contains.</summary>
    public LetteringGlyph Missing => Find('\ufffd')!;

    /// <summary>Loads the font from the resources of the assembly.</summary>
    /// <remarks>The file has a simple format that is parsed here, because starting a JSON parser takes longer than creating all glyphs.</remarks>
    public static Lettering Load()
    {
        using var stream = typeof(Lettering).Assembly.GetManifestResourceStream("lettering.json")!;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return new Lettering(Encoding.UTF8.GetString(bytes));
    }

    public LetteringGlyph? Find(int character)
    {
        if (!_glyphs.TryGetValue(character, out var glyph) && _recipes.TryGetValue(character, out var draw))
        {
            glyph = _glyphs[character] = draw();
        }

        return glyph;
    }

    /// <summary>Returns a digit for a clock. All digits have the same width, so that a running clock does not change its width.</summary>
    public LetteringGlyph ClockDigit(int digit) => _clockDigits[digit] ??= new LetteringGlyph(Find('0' + digit)!, ClockDigitWidth);

    /// <summary>Returns the next quoted text, or null at the end of the file.</summary>
    private static string? TryReadText(string file, ref int at)
    {
        while (at < file.Length && file[at] != '"')
        {
            at++;
        }

        if (at == file.Length)
        {
            return null;
        }

        var text = new StringBuilder();
        for (at++; file[at] != '"'; at++)
        {
            at += file[at] == '\\' ? 1 : 0;
            text.Append(file[at]);
        }

        at++;
        return text.ToString();
    }

    private static bool IsSection(string file, int at)
    {
        while (file[at] is ':' or ' ')
        {
            at++;
        }

        return file[at] == '{';
    }

    private void Add(string section, string name, string value)
    {
        switch (section)
        {
            case "letters":
                _recipes[name[0]] = () => new LetteringGlyph(PathReader.Read(value));
                break;
            case "same":
                for (var i = 0; i < name.Length; i++)
                {
                    var (made, from) = (name[i], value[i]);
                    _recipes[made] = () => Find(from)!;
                }

                break;
            case "above" or "below":
                for (var i = 0; i < name.Length; i++)
                {
                    var from = value[i];
                    _recipes[name[i]] = () => Accented(Find(from)!, PathReader.Read(value[(name.Length + 1)..]), section == "below");
                }

                break;
        }
    }

    private static LetteringGlyph Accented(LetteringGlyph letter, PenStroke[] accent, bool isBelow)
    {
        var place = new Vector2(letter.Bounds.Center.X, isBelow ? 0 : letter.Bounds.Top);
        return new LetteringGlyph([.. letter.Strokes, .. Array.ConvertAll(accent, s => s.MovedBy(place))]);
    }
}
