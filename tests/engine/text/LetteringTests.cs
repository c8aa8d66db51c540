/*
 * Checks that the lettering has strokes for every listed character and that no two neighbours
 * overlap. For the second test InkOf paints each glyph once, and each ordered pair is then
 * compared by shifting one set of pixels against the other.
 */
using Xunit;

namespace Nexo.Tests.Text;

public class LetteringTests
{
    private const int TextSize = 30;

    private readonly Lettering _lettering = Lettering.Load();

    [Theory]
    [InlineData("!\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~")]
    [InlineData("ÄÖÜäöüßÁÉÍÓÚÜÑáéíóúüñ¿¡ÀÂÆÇÈÊËÎÏÔŒÙÛŸàâæçèêëîïôœùûÿìòÌÒ")]
    [InlineData("АБВГҐДЕЁЄЖЗИІЇЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгґдеёєжзиіїйклмнопрстуфхцчшщъыьэюя")]
    [InlineData("“”„‘’‚«»‹›–—…€£¥$¢₽₴×−·•°№")]
    public void DrawsEveryCharacterOfItsLanguages(string characters)
    {
        foreach (var character in characters)
        {
            var glyph = _lettering.Find(character);
            // Characters without a drawing may yield the replacement glyph, which has to be ruled
            // out too.
            Assert.True(glyph is { Strokes.Length: > 0 } && glyph != _lettering.MissingGlyph, $"'{character}' is not drawn.");
        }
    }

    [Fact]
    public void NeighboursNeverTouch()
    {
        const string Characters = "AVWTLYJKRPFQaefgjrtvyzlks017469.,:;!?'\"’”«»()/+-%&ЖДЩЛГТУфжгд";
        // The characters must be distinct, as ToDictionary throws on a repeated key.
        var inks = Characters.ToDictionary(c => c, c => InkOf(_lettering.Find(c)!));
        foreach (var first in Characters)
        {
            foreach (var second in Characters)
            {
                var (before, after) = (_lettering.Find(first)!, _lettering.Find(second)!);
                // This is the distance between the two origins in pixels: with Right 0.6, a gap of
                // 0.1 and Left 0.1 it is 0.6 × 30 = 18.
                var way = (int)MathF.Round((before.Right + before.GetGapTo(after) - after.Left) * TextSize);
                Assert.False(inks[first].Any(p => inks[second].Contains((p.X - way, p.Y))), $"'{first}{second}' touch.");
            }
        }
    }

    /// <summary>The dark pixels around the glyph's origin.</summary>
    private static HashSet<(int X, int Y)> InkOf(LetteringGlyph glyph)
    {
        // The style takes quarter pixels, so 120 draws the glyph 30 pixels high, the same scale as
        // the distance above.
        var style = new GlyphStyle(TextSize * 4, 0, LetteringGlyph.RegularWeight, 0);
        var box = glyph.GetCoveredPixels(style);
        var pixels = new byte[box.Width * box.Height * 4];
        glyph.Paint(style, box, new PixelArea(pixels, 0, box.Width * 4, box.Width, box.Height));
        return [.. Enumerable.Range(0, box.Width * box.Height).Where(i => pixels[i * 4] > 100).Select(i => (box.Left + (i % box.Width), box.Top + (i / box.Width)))];
    }
}
