/*
 * Checks a texture's PNG round trip, its smaller versions and its record of changed rows, on
 * textures that live in memory and need no host. Smaller versions follow the pixels only after a
 * call to UpdateHalfSizeVersion, so the tests make it after drawing and before they read from
 * SelectForScale. Row tracking works with version numbers: a caller keeps the Version it last saw
 * and asks GetChangedRows which rows have changed since.
 */
using Xunit;

namespace Nexo.Tests;

public class TextureTests
{
    [Fact]
    public void ATextureKeepsItsPixelsInAPngFile()
    {
        var texture = new Texture(3, 2);
        texture.SetPixel(0, 0, new Color(1, 0, 0));
        // An alpha of 0.4 is exactly 102/255, so it fits an eight-bit channel without rounding.
        texture.SetPixel(2, 1, new Color(0, 1, 0, 0.4f));

        var loaded = Texture.FromPng(texture.ToPng());

        Assert.Equal((3, 2), (loaded.Width, loaded.Height));
        Assert.Equal(texture.Pixels, loaded.Pixels);
        Assert.Equal(new Color(1, 0, 0), loaded.GetPixel(0, 0));
    }

    [Fact]
    public void InvalidPngDataIsRejected() => Assert.Throws<InvalidDataException>(static () => Texture.FromPng([1, 2, 3]));

    /// <summary>Fine patterns would flicker if smaller versions of a texture skipped pixels.</summary>
    [Fact]
    public void SmallerVersionsAverageNeighbouringPixels()
    {
        var texture = new Texture(512, 256);
        for (var y = 0; y < texture.Height; y++)
        {
            for (var x = 0; x < texture.Width; x++)
            {
                // Each 2 x 2 block holds two white and two black pixels, so averaging gives 0.5.
                // Taking every second pixel would always hit the same colour and give 0 or 1.
                texture.SetPixel(x, y, (x + y) % 2 == 0 ? Color.White : Color.Black);
            }
        }

        texture.UpdateHalfSizeVersion();
        var quarter = texture.SelectForScale(0.25f);
        Assert.Equal((128, 64), (quarter.Width, quarter.Height));
        (int X, int Y)[] samplePoints = [(0, 0), (64, 32), (127, 63)];
        Assert.All(samplePoints, point => Assert.Equal(0.5f, quarter.GetPixel(point.X, point.Y).G, 0.01f));
    }

    [Fact]
    public void ExistingSmallerVersionsAreUpdated()
    {
        var texture = new Texture(512, 256);
        texture.Fill(Color.White);
        texture.UpdateHalfSizeVersion();
        var quarter = texture.SelectForScale(0.25f);

        texture.Fill(Color.Black);
        texture.UpdateHalfSizeVersion();
        // The smaller version must be refilled in place, because a reference fetched before the
        // update has to show the new pixels.
        Assert.Same(quarter, texture.SelectForScale(0.25f));
        Assert.Equal(Color.Black, quarter.GetPixel(64, 32));
    }

    [Fact]
    public void GetChangedRowsReturnsTheRowsChangedSinceAVersion()
    {
        var texture = new Texture(4, 100);
        var initialVersion = texture.Version;
        texture.Upload(firstRow: 10, rowCount: 5);
        texture.Upload(firstRow: 30, rowCount: 1);
        // The result is one range that spans both changes: rows 10 to 30 are 21 rows, including
        // the untouched rows 15 to 29.
        Assert.Equal((First: 10, Count: 21), texture.GetChangedRows(initialVersion));
        // An upload raises the version by one, so this asks for what happened after the first
        // upload.
        Assert.Equal((First: 30, Count: 1), texture.GetChangedRows(initialVersion + 1));
        Assert.Equal((First: 0, Count: 0), texture.GetChangedRows(texture.Version));
    }

    [Fact]
    public void GetChangedRowsReturnsAllRowsForUnknownAndVeryOldVersions()
    {
        var texture = new Texture(4, 100);
        var allRows = (First: 0, Count: 100);
        Assert.Equal(allRows, texture.GetChangedRows(0));

        // Only the last few changes are remembered.
        var initialVersion = texture.Version;
        for (var i = 0; i < 20; i++)
        {
            texture.Upload(firstRow: 0, rowCount: 1);
        }

        // Only row 0 was changed, so a full history would give a count of 1. Once the history no
        // longer reaches back far enough, the texture reports all rows instead.
        Assert.Equal(allRows, texture.GetChangedRows(initialVersion));
    }
}
