using Xunit;

namespace Nexo.Tests;

public class TextureTests
{
    [Fact]
    public void ATextureKeepsItsPixelsInAPngFile()
    {
        var texture = new Texture(3, 2);
        texture.SetPixel(0, 0, new Color(1, 0, 0));
        texture.SetPixel(2, 1, new Color(0, 1, 0, 0.4f));

        var loaded = Texture.FromPng(texture.ToPng());

        Assert.Equal((3, 2), (loaded.Width, loaded.Height));
        Assert.Equal(texture.Pixels, loaded.Pixels);
        Assert.Equal(new Color(1, 0, 0), loaded.GetPixel(0, 0));
        Assert.Throws<InvalidDataException>(() => Texture.FromPng([1, 2, 3]));
    }

    /// <summary>Fine patterns would flicker if smaller versions of a texture skipped pixels.</summary>
    [Fact]
    public void SmallerVersionsAverageNeighbouringPixels()
    {
        var texture = new Texture(512, 256);
        for (var y = 0; y < 256; y++)
        {
            for (var x = 0; x < 512; x++)
            {
                texture.SetPixel(x, y, (x + y) % 2 == 0 ? Color.White : Color.Black);
            }
        }

        texture.UpdateHalf();
        var quarter = texture.SelectForScale(0.25f);
        Assert.Equal((128, 64), (quarter.Width, quarter.Height));
        Assert.All([(0, 0), (64, 32), (127, 63)], point => Assert.Equal(0.5f, quarter.GetPixel(point.Item1, point.Item2).G, 0.01f));

        texture.Fill(Color.Black);
        texture.UpdateHalf();
        Assert.Same(quarter, texture.SelectForScale(0.25f));
        Assert.Equal(Color.Black, quarter.GetPixel(64, 32));
    }

    [Fact]
    public void GetChangedRowsReturnsTheRowsChangedSinceAVersion()
    {
        var texture = new Texture(4, 100);
        Assert.Equal((0, 100), texture.GetChangedRows(0));

        var lastVersion = texture.Version;
        texture.Upload(10, 5);
        texture.Upload(30, 1);
        Assert.Equal((10, 21), texture.GetChangedRows(lastVersion));
        Assert.Equal((30, 1), texture.GetChangedRows(lastVersion + 1));
        Assert.Equal((0, 0), texture.GetChangedRows(texture.Version));

        for (var i = 0; i < 20; i++)
        {
            texture.Upload(0, 1);
        }

        Assert.Equal((0, 100), texture.GetChangedRows(lastVersion));
    }
}
