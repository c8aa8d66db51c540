/*
 * Checks that the glyph atlas neither rasterises too often nor grows without bound. The tests draw
 * text blocks into a draw list, follow the texture of the first glyph, and run frames so that the
 * atlas can drop what is no longer drawn.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests.Text;

public class GlyphAtlasTests
{
    private static readonly Rect Area = new(0, 0, 1000, 300);
    private readonly DrawList _list = new();

    [Fact]
    public void ZoomingRasterisesGlyphsOnlyAFewTimes()
    {
        using var host = new HeadlessHost();
        var block = new TextBlock { Text = "Merge" };

        // The version of the texture changes whenever a glyph is added.
        var textureVersions = new HashSet<int>();
        // The zoom rises from 1 to 2 in 201 steps of 0.005. At least one new size is needed on the
        // way, but not one for each step.
        for (var i = 0; i <= 200; i++)
        {
            var zoom = 1 + (i / 200f);
            textureVersions.Add(Draw(block, zoom).Texture.Version);
        }

        Assert.InRange(textureVersions.Count, 2, 4);
    }

    [Fact]
    public void TheAtlasRemovesOnlyGlyphsThatAreNoLongerDrawn()
    {
        using var host = new HeadlessHost();
        var visibleText = new TextBlock { Text = "1.2k" };
        for (var i = 0; i < 80; i++)
        {
            // Each pass has a new size, from 100 to 179, and so needs ten new glyphs, 800 in all.
            var textDrawnOnce = new TextBlock { Text = "ABCDEFGHIJ", Size = 100 + i };
            Draw(textDrawnOnce, zoom: 1);
            var glyph = Draw(visibleText, zoom: 1);

            // The atlas still contains the visible text.
            Assert.Contains((byte)255, glyph.Texture.Pixels);
            host.RunFrames(100);
        }

        // Without the removal, the other glyphs would fill many pages.
        Assert.InRange(GlyphAtlas.PageCount, 1, 4);
    }

    [Fact]
    public void HiddenTextDoesNotKeepItsGlyphsInMemory()
    {
        using var host = new HeadlessHost();
        var hiddenTexts = new List<TextBlock>();
        var textures = new List<WeakReference>();
        for (var i = 0; i < 80; i++)
        {
            textures.Add(DrawOnce(100 + i));
            host.RunFrames(100);
        }

        // The list still refers to the last texture it drew, so it is emptied before counting.
        _list.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);
        GC.Collect();
        var texturesInMemory = textures.Select(static texture => texture.Target).OfType<Texture>().Distinct();
        Assert.InRange(texturesInMemory.Count(), 1, 4);
        // The blocks must outlive the collection; otherwise textures could vanish merely because
        // their blocks did.
        GC.KeepAlive(hiddenTexts);

        // A separate function leaves no local variable in the loop that could keep a texture
        // alive.
        WeakReference DrawOnce(float fontSize)
        {
            var text = new TextBlock { Text = "ABCDEFGHIJ", Size = fontSize };
            hiddenTexts.Add(text);
            return new WeakReference(Draw(text, zoom: 1).Texture);
        }
    }

    /// <summary>Draws a text and returns its first glyph.</summary>
    private Quad Draw(TextBlock block, float zoom)
    {
        _list.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);
        block.Draw(_list, Area, Matrix3x2.CreateScale(zoom), Color.White);
        return _list.Quads[0];
    }
}
