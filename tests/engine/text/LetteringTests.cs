using Xunit;

namespace Nexo.Tests.Text;

public class LetteringTests
{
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
            Assert.True(glyph is { Strokes.Length: > 0 } && glyph != _lettering.Missing, $"'{character}' is not drawn.");
        }
    }

    [Fact]
    public void NeighboursNeverTouch()
    {
        const string Characters = "AVWTLYJKRPFQaefgjrtvyzlks017469.,:;!?'\"’”«»()/+-%&ЖДЩЛГТУфжгд";
        foreach (var first in Characters)
        {
            foreach (var second in Characters)
            {
                Assert.False(Overlap(_lettering.Find(first)!, _lettering.Find(second)!), $"'{first}{second}' touch.");
            }
        }
    }

    private static bool Overlap(LetteringGlyph first, LetteringGlyph second)
    {
        const int Width = 200;
        const int Height = 140;
        var style = new GlyphStyle(60 * 4, 0, LetteringGlyph.RegularWeight, 0);
        var origin = (int)MathF.Round((first.Right + first.GapTo(second) - second.Left) * 60);
        var ink = new byte[2][];
        for (var i = 0; i < 2; i++)
        {
            ink[i] = new byte[Width * Height * 4];
            var box = new PixelBox(-40 - (i * origin), -90, Width - 40 - (i * origin), Height - 90);
            (i == 0 ? first : second).Paint(style, box, new PixelArea(ink[i], 0, Width * 4, Width, Height));
        }

        return ink[0].Zip(ink[1]).Any(p => p.First > 100 && p.Second > 100);
    }
}
