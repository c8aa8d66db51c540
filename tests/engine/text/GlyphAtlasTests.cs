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
        var textureVersions = new HashSet<int>();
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
            Draw(new TextBlock { Text = "ABCDEFGHIJ", Size = 100 + i }, 1);
            var quad = Draw(visibleText, 1);
            Assert.Contains((byte)255, quad.Texture.Pixels);
            host.RunFrames(100);
        }

        Assert.InRange(GlyphAtlas.PageCount, 1, 4);
    }

    private Quad Draw(TextBlock block, float zoom)
    {
        _list.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);
        block.Draw(_list, Area, Matrix3x2.CreateScale(zoom), Color.White);
        return _list.Quads[0];
    }
}
