/*
 * Maps code points to glyphs through two tables: the constructor fills one with recipes from JSON,
 * and Find runs a recipe on the first request and keeps its glyph in the other. Recipes for
 * accented letters and twins call Find for their base letter, so entries may stand in any order. A
 * chain of them must not lead back to itself, or Find would recurse without end.
 */
using System.Text.Json;

namespace Nexo;

/// <summary>The game's own lettering. Reading it only notes where each letter is described; a letter is drawn when it is first needed.</summary>
internal sealed class Lettering
{
    

    private readonly Dictionary<int, Func<LetteringGlyph>> _recipes = [];
    private readonly Dictionary<int, LetteringGlyph> _glyphs = [];

    private Lettering(JsonElement root)
    {
        foreach (var glyph in root.GetProperty("glyphs").EnumerateObject())
        {
            // The string is taken out now because Load disposes the document before any recipe
            // runs.
            var path = glyph.Value.GetString()!;
            _recipes[char.ConvertToUtf32(glyph.Name, 0)] = () => new LetteringGlyph(PenStroke.Read(path));
        }

        foreach (var accent in root.GetProperty("accents").EnumerateArray())
        {
            AddAccented(accent);
        }

        var twins = root.GetProperty("twins");
        // A twin shares the glyph object of its base letter.
        ForEachPair(twins, (from, made) => _recipes[made] = () => Find(from)!);
        // Given in hundredths of the text size: 30 becomes 0.3, and the narrow space 0.1.
        var space = root.GetProperty("space").GetSingle() / 100;
        _recipes[' '] = _recipes['\u00a0'] = () => new LetteringGlyph(space);
        _recipes['\u202f'] = () => new LetteringGlyph(space / 3);
    }

    /// <summary>Shown for a character that no font has.</summary>
    public LetteringGlyph Missing => Find('\ufffd')!;

    public static Lettering Load()
    {
        using var stream = typeof(Lettering).Assembly.GetManifestResourceStream("lettering.json")!;
        using var document = JsonDocument.Parse(stream);
        return new Lettering(document.RootElement);
    }

    public LetteringGlyph? Find(int character)
    {
        // Without a glyph or a recipe the result stays null.
        if (!_glyphs.TryGetValue(character, out var glyph) && _recipes.TryGetValue(character, out var draw))
        {
            glyph = _glyphs[character] = draw();
        }

        return glyph;
    }

    private static void ForEachPair(JsonElement element, Action<int, int> pair)
    {
        var from = element.GetProperty("from").GetString()!;
        var makes = element.GetProperty("makes").GetString()!;
        if (from.Length != makes.Length)
        {
            throw new FormatException($"lettering: '{from}' and '{makes}' differ in length.");
        }

        // Characters pair by position: "ab" with "xy" gives a to x and b to y.
        for (var i = 0; i < from.Length; i++)
        {
            pair(from[i], makes[i]);
        }
    }

    private void AddAccented(JsonElement accent)
    {
        var path = accent.GetProperty("path").GetString()!;
        var below = accent.TryGetProperty("below", out var flag) && flag.GetBoolean();
        ForEachPair(accent, (from, made) => _recipes[made] = () => Accented(Find(from)!, PenStroke.Read(path), below));
    }

    private static LetteringGlyph Accented(LetteringGlyph letter, List<PenStroke> accent, bool below)
    {
        // With y upwards, Bottom is the larger value and so the letter's top. For a top of 0.7 and
        // a middle of 0.25, an accent point (0, 0.1) lands at (0.25, 0.8).
        var height = below ? 0 : letter.Bounds.Bottom;
        return new LetteringGlyph([.. letter.Strokes, .. accent.Select(s => s.MovedBy(letter.Bounds.MidX, height))]);
    }
}
