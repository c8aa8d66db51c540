/*
 * Checks the coverage and the spacing of the stroke font. FindDarkPixels turns a glyph into a set
 * of pixel positions around its origin, and the spacing test places every ordered pair side by
 * side at the distance that the font itself prescribes, looking for a shared pixel.
 */
using Xunit;

namespace Nexo.Tests.Text;

public class StrokeFontTests
{
    private const int TextSize = 30;

    private readonly StrokeFont _font = StrokeFont.Load();

    [Theory]
    [InlineData("!\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~")]
    [InlineData("ÄÖÜäöüßÁÉÍÓÚÜÑáéíóúüñ¿¡ÀÂÆÇÈÊËÎÏÔŒÙÛŸàâæçèêëîïôœùûÿìòÌÒ")]
    [InlineData("АБВГҐДЕЁЄЖЗИІЇЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгґдеёєжзиіїйклмнопрстуфхцчшщъыьэюя")]
    [InlineData("“”„‘’‚«»‹›–—…€£¥$¢₽₴×−·•°№")]
    public void EveryCharacterOfTheSupportedLanguagesHasAGlyph(string characters)
    {
        foreach (var character in characters)
        {
            var glyph = _font.Find(character);
            Assert.True(glyph is { Strokes.Length: > 0 } && glyph != _font.MissingGlyph, $"'{character}' is not drawn.");
        }
    }

    [Fact]
    public void AdjacentGlyphsNeverTouch()
    {
        const string Characters = "AVWTLYJKRPFQaefgjrtvyzlks017469.,:;!?'\"’”«»()/+-%&ЖДЩЛГТУфжгд";
        // Painting is done once per character, because every glyph takes part in many pairs. A
        // repeated character in the list would throw here.
        var pixels = Characters.ToDictionary(character => character, character => FindDarkPixels(_font.Find(character)!));
        foreach (var first in Characters)
        {
            foreach (var second in Characters)
            {
                var firstGlyph = _font.Find(first)!;
                var secondGlyph = _font.Find(second)!;
                var distance = (int)MathF.Round((firstGlyph.Right + firstGlyph.GetGapTo(secondGlyph) - secondGlyph.Left) * TextSize);
                // The second glyph lies further right by the distance. A pixel of the first at 20
                // therefore meets the second's pixel at 2 when the distance is 18.
                var areTouching = pixels[first].Any(pixel => pixels[second].Contains((pixel.X - distance, pixel.Y)));
                Assert.False(areTouching, $"The characters '{first}{second}' touch.");
            }
        }
    }

    /// <summary>Returns the dark pixels of a glyph, relative to its origin.</summary>
    private static HashSet<(int X, int Y)> FindDarkPixels(StrokeGlyph glyph)
    {
        const int QuarterPixelsPerPixel = 4;
        var style = new GlyphStyle(TextSize * QuarterPixelsPerPixel, Outline: 0, StrokeGlyph.RegularWeight, Shift: 0);
        var box = glyph.GetCoveredPixels(style);
        // Each pixel has four bytes, which also gives the row length of Width × 4 below.
        var pixels = new byte[box.Width * box.Height * 4];
        glyph.Paint(style, box, new PixelArea(pixels, 0, box.Width * 4, box.Width, box.Height));
        // Faint edge pixels, up to 100 of 255, do not count as touching. In a box 10 wide, index
        // 23 is column 3 of row 2, to which the corner of the box is added.
        return
        [
            .. Enumerable.Range(0, box.Width * box.Height)
                .Where(index => pixels[index * 4] > 100)
                .Select(index => (box.Left + (index % box.Width), box.Top + (index / box.Width))),
        ];
    }
}
