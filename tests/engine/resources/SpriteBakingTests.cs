/*
 * Checks the baking of SVG drawings into texture atlases by loading the results the way the engine
 * does. Each test writes drawings with AddFile, calls Bake, which also directs the static
 * Resources class to the result, and then examines the sprites from FindSprite. GetPixel reads
 * colours from the full or the half-size texture. Other tests compare or inspect the baked files
 * themselves, or expect an AssetException with one line for each fault. Dispose resets the static
 * state and deletes the folder.
 */
using System.Globalization;
using System.Numerics;
using Bake;
using Xunit;

namespace Nexo.Tests;

public sealed class SpriteBakingTests : IDisposable
{
    /// <summary>
    /// Fills the default viewBox of AddFile, 20 by 10, completely, so each pixel of the sprite has
    /// the same known colour.
    /// </summary>
    private const string RedRectangle = "<rect width='20' height='10' fill='#ff0000'/>";

    /// <summary>
    /// xUnit creates a new instance for each test and each row of a theory, so each starts with an
    /// empty folder.
    /// </summary>
    private readonly AssetFolder _assets = new();

    public void Dispose()
    {
        // Bake has set the static resource folder to a path that is about to be deleted, and later
        // tests must not inherit it.
        StaticState.Reset();
        _assets.Dispose();
    }

    [Fact]
    public void ASpriteHasTheSizePivotAndBorderOfItsDrawing()
    {
        // The values of pivot and border all differ within their attribute, so a swapped order
        // would be noticed.
        _assets.AddFile("art/ui/panel.svg", RedRectangle, "viewBox='0 0 20 10' data-pivot='0.5 0' data-border='4 3 2 1'").Bake();

        var panel = Resources.FindSprite("ui/panel")!;

        Assert.Equal(new Vector2(20, 10), panel.Size);
        Assert.Equal(new Vector2(0.5f, 0), panel.Pivot);
        Assert.Equal(new Vector4(4, 3, 2, 1), panel.Border);
        Assert.Equal("ff0000ff", GetPixel(panel, 0, 0));
    }

    [Fact]
    public void ColoursArePremultipliedByAlpha()
    {
        _assets.AddFile("art/ui/glass.svg", "<rect width='20' height='10' fill='#ff8000' opacity='.5'/>").Bake();

        // Half of ff is 127.5, rounded up to 80, and half of 80 is 40. Without premultiplication
        // the pixel would be ff800080.
        Assert.Equal("80400080", GetPixel(Resources.FindSprite("ui/glass")!, 0.5f, 0.5f));
    }

    [Fact]
    public void ASpriteWithItsPivotAtTheOriginIsCroppedAndKeepsItsPosition()
    {
        const string Drawing = "<rect x='10' y='-30' width='20' height='40' fill='#00ff00'/>";
        // The viewBox is much larger than the shape, so an uncropped sprite would measure 100 by
        // 100 and fail the size checks below.
        _assets.AddFile("art/crops/bean.svg", Drawing, "viewBox='-50 -50 100 100' data-pivot='origin'").Bake();

        var bean = Resources.FindSprite("crops/bean")!;

        // The sprite is as large as the shape, with a margin of at most two pixels on each side.
        Assert.InRange(bean.Size.X, 20, 24);
        // The shape is 40 units high, from y = -30 to y = 10.
        Assert.InRange(bean.Size.Y, 40, 44);

        // The shape begins 10 units to the right of the origin, and 10 units below it.
        Assert.InRange(-bean.Pivot.X * bean.Size.X, 8, 10);
        // The pivot is a fraction of the size, counted from the lower left corner. Without a
        // margin it is 10 / 40 = 0.25 here, and -0.25 * 40 gives -10. A margin of two pixels gives
        // -12. Horizontally the origin lies left of the sprite, so the pivot is negative and the
        // result positive.
        Assert.InRange(-bean.Pivot.Y * bean.Size.Y, -12, -10);
    }

    [Fact]
    public void TheHalfSizeTextureHasTheSameSpritesAtTheSamePositions()
    {
        // The second sprite has odd sides. Half of 21 by 11 is no whole number of pixels, so a
        // rounding error in its position would show in the smaller texture.
        _assets
            .AddFile("art/ui/a.svg", RedRectangle)
            .AddFile("art/ui/b.svg", "<rect width='21' height='11' fill='#0000ff'/>", "viewBox='0 0 21 11'")
            .Bake();

        foreach (var (name, color) in new[] { ("ui/a", "ff0000ff"), ("ui/b", "0000ffff") })
        {
            var sprite = Resources.FindSprite(name)!;
            Assert.Equal(color, GetPixel(sprite, 0.1f, 0.1f));
            Assert.Equal(color, GetPixel(sprite, 0.1f, 0.1f, sprite.Texture.HalfSizeVersion!));
            // A second point near the opposite corner also reveals a wrong scale, which a point
            // near the start could miss.
            Assert.Equal(color, GetPixel(sprite, 0.9f, 0.8f, sprite.Texture.HalfSizeVersion!));
        }
    }

    [Fact]
    public void TheEdgeOfASpriteIsRepeatedAroundItToHideItsNeighbours()
    {
        // The neighbour has a different colour, so a pixel taken from it cannot be mistaken for
        // the repeated edge.
        var blue = RedRectangle.Replace("ff0000", "0000ff", StringComparison.Ordinal);
        _assets.AddFile("art/ui/a.svg", RedRectangle).AddFile("art/ui/b.svg", blue).Bake();

        var sprite = Resources.FindSprite("ui/a")!;

        // Smoothing between pixels at the border of a sprite also reads pixels just outside it, so
        // both sizes need the repeated edge.
        foreach (var texture in new[] { sprite.Texture, sprite.Texture.HalfSizeVersion! })
        {
            // -0.05 * 20 is one pixel to the left of the sprite. In the half-size texture it is
            // half a pixel.
            Assert.Equal("ff0000ff", GetPixel(sprite, -0.05f, 0.5f, texture));
            // This point lies past the corner: 1.05 * 20 = 21 and 1.1 * 10 = 11, one pixel too far
            // in both directions.
            Assert.Equal("ff0000ff", GetPixel(sprite, 1.05f, 1.1f, texture));
        }
    }

    /// <summary>A drawing can use shapes from other files. The attribute <c>data-with</c> replaces a colour class in them.</summary>
    [Fact]
    public void ADrawingCanContainSeveralSpritesWithSharedPartsInDifferentColours()
    {
        // The box has only a class and no colour of its own, so a replaced class decides how it is
        // drawn. The golden crate already contains a replacement, which allows the third bean to
        // nest a second one.
        const string SharedParts =
            "<style>.ripe { fill: #ff0000 } .gold { fill: #ffff00 } .green { fill: #00ff00 }</style>"
            + "<defs>"
            + "<rect id='box' class='ripe' width='20' height='10'/>"
            + "<g id='crate'><use href='#box'/></g>"
            + "<g id='golden-crate'><use href='#crate' data-with='ripe=gold'/></g>"
            + "</defs>";
        const string Beans =
            "<g data-picture='bean-1'><use href='#crate'/></g>"
            + "<g data-picture='bean-2'><use href='#crate' data-with='ripe=gold'/></g>"
            + "<g data-picture='bean-3'><use href='#golden-crate' data-with='gold=green'/></g>";

        // This drawing defines the colour of the shared class itself.
        const string Pea = "<style>.ripe { fill: #0000ff }</style><rect width='20' height='10' class='ripe'/>";
        _assets.AddFile("art/shared/parts.svg", SharedParts).AddFile("art/crops/bean.svg", Beans).AddFile("art/crops/pea.svg", Pea).Bake();

        Assert.Equal("ff0000ff", GetPixel(Resources.FindSprite("crops/bean-1")!, 0.5f, 0.5f));
        Assert.Equal("ffff00ff", GetPixel(Resources.FindSprite("crops/bean-2")!, 0.5f, 0.5f));
        // The replacements apply from the inside out: ripe becomes gold within the golden crate,
        // and the outer use turns gold into green.
        Assert.Equal("00ff00ff", GetPixel(Resources.FindSprite("crops/bean-3")!, 0.5f, 0.5f));
        // The rule in the drawing itself takes precedence over the shared rule, which would give
        // red.
        Assert.Equal("0000ffff", GetPixel(Resources.FindSprite("crops/pea")!, 0.5f, 0.5f));
        // The shared file draws nothing outside its definitions, so it must neither become a
        // sprite nor fail as an empty drawing.
        Assert.Null(Resources.FindSprite("shared/parts"));
    }

    [Fact]
    public void BakedFilesDoNotDependOnTheOrderOfTheAssetsOrTheCulture()
    {
        // The fractions matter here: whole numbers look the same in both cultures and would hide a
        // mistake in parsing or formatting.
        const string Attributes = "viewBox='0.5 0 20.5 10' data-pivot='0.5 0.25'";
        using var germanAssets = new AssetFolder();
        var originalCulture = CultureInfo.CurrentCulture;
        try
        {
            // German uses a comma as the decimal separator.
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
            // The files are also created in the opposite order, since the order in which a folder
            // lists them may depend on it.
            germanAssets.AddFile("art/ui/b.svg", RedRectangle).AddFile("art/ui/a.svg", RedRectangle, Attributes).Bake();
            CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
            _assets.AddFile("art/ui/a.svg", RedRectangle, Attributes).AddFile("art/ui/b.svg", RedRectangle).Bake();
        }
        finally
        {
            // The culture belongs to the current thread, which may run other tests afterwards, so
            // it is restored even if a bake throws.
            CultureInfo.CurrentCulture = originalCulture;
        }

        // The strings contain the relative paths and all bytes, so they reveal a missing file as
        // well as a changed one. The different temporary folders do not appear in them.
        Assert.Equal(germanAssets.GetBakedContent(), _assets.GetBakedContent());
    }

    [Fact]
    public void OnlyChangedFoldersAreBakedAgainAndDeletedDrawingsAreRemoved()
    {
        _assets.AddFile("art/ui/a.svg", RedRectangle).AddFile("art/crops/b.svg", RedRectangle).Bake();
        var uiAtlas = Path.Combine(_assets.BakedFolder, "art/ui.atlas");
        var cropAtlas = Path.Combine(_assets.BakedFolder, "art/crops.atlas");

        // The date shows whether the file is written again.
        File.SetLastWriteTimeUtc(uiAtlas, DateTime.UnixEpoch);
        // The folder has no other drawing, so its atlas has to disappear instead of staying behind
        // with an outdated sprite.
        File.Delete(Path.Combine(_assets.SourceFolder, "art/crops/b.svg"));

        // The new folder makes this bake do real work, while the drawings for the first atlas are
        // unchanged.
        _assets.AddFile("art/fruits/c.svg", RedRectangle).Bake();
        Assert.Equal(DateTime.UnixEpoch, File.GetLastWriteTimeUtc(uiAtlas));
        Assert.False(File.Exists(cropAtlas));
        Assert.NotNull(Resources.FindSprite("fruits/c"));

        // Now the other folder changes.
        _assets.AddFile("art/ui/a.svg", RedRectangle, "viewBox='0 0 20 10' data-pivot='0 1'").Bake();
        // The old pivot would remain if the baker skipped the folder because its file names are
        // still the same.
        Assert.Equal(new Vector2(0, 1), Resources.FindSprite("ui/a")!.Pivot);
    }

    /// <summary>
    /// Most rows keep the valid default viewBox, so the drawing is the only fault. In the last
    /// three the rectangle is fine and the attributes are wrong: one leaves no room around the
    /// shape, one has too few border numbers, and one has no viewBox at all.
    /// </summary>
    [Theory]
    [InlineData("", "no visible shapes")]
    [InlineData("<g>", "broken")]
    [InlineData("<use href='#carrot'/>", "'#carrot', which does not exist")]
    [InlineData("<rect width='9' height='9' class='mauve'/>", "'mauve', which does not exist")]
    [InlineData("<rect width='9' height='9' fill='url(#mauve)'/>", "'#mauve', which does not exist")]
    [InlineData("<g id='a'><use href='#a'/></g>", "inside itself")]
    [InlineData("<text y='9'>12</text>", "convert it to paths")]
    [InlineData("<rect width='20' height='10'/>", "cut off", "viewBox='0 0 20 10' data-pivot='origin'")]
    [InlineData("<rect width='20' height='10'/>", "data-border needs 4 numbers", "viewBox='0 0 20 10' data-border='1'")]
    [InlineData("<rect width='20' height='10'/>", "no viewBox", "")]
    public void AnErrorNamesTheDrawingAndItsFault(string drawing, string fault, string attributes = "viewBox='0 0 20 10'")
    {
        // The good drawing in the same folder must not be reported along with the bad one.
        _assets.AddFile("art/ui/good.svg", RedRectangle).AddFile("art/ui/bad.svg", drawing, attributes);

        var error = Assert.Throws<AssetException>(() => _assets.Bake());

        // One fault must give exactly one line, without errors that merely follow from it.
        var line = Assert.Single(error.Errors);
        Assert.Contains("bad.svg", line, StringComparison.Ordinal);
        Assert.Contains(fault, line, StringComparison.Ordinal);
    }

    [Fact]
    public void BakingFailsIfARequiredSpriteIsMissing()
    {
        // The last file requires two pictures of each crop, except for the weeds.
        _assets.AddFile("art/crops/bean-1.svg", RedRectangle).AddFile("art/crops/pea-2.svg", RedRectangle);
        _assets.AddFile("data/crop.json", """{"bean": {}, "pea": {}, "weed": {}}""").AddFile("data/weeds.json", """["weed"]""");
        _assets.AddFile("art/needed.txt", "# By level\ncrops/{crop.json -weeds.json}-{1..2}\n");

        var error = Assert.Throws<AssetException>(() => _assets.Bake());

        // Collect both faults in one exception, in the order of the pattern. Assert.Collection
        // also fails if there are more or fewer lines than checks.
        Assert.Collection(
            error.Errors,
            static line => Assert.Contains("needed.txt(2): error ASSET: the picture 'crops/bean-2' is missing", line),
            static line => Assert.Contains("'crops/pea-1'", line));
    }

    /// <summary>Returns the colour of a pixel as hexadecimal RGBA.</summary>
    /// <param name="sprite">The sprite.</param>
    /// <param name="x">The horizontal position, from 0 to 1 within the sprite.</param>
    /// <param name="y">The vertical position, from 0 to 1 within the sprite.</param>
    /// <param name="texture">The texture to read, or null for the sprite's own texture.</param>
    private static string GetPixel(Sprite sprite, float x, float y, Texture? texture = null)
    {
        texture ??= sprite.Texture;
        // The source rectangle is given in fractions of the texture, so multiplying by the width
        // of the chosen texture works for both sizes. Floor picks the pixel that contains the
        // point.
        var column = (int)MathF.Floor((sprite.Source.X + (x * sprite.Source.Width)) * texture.Width);
        var row = (int)MathF.Floor((sprite.Source.Y + (y * sprite.Source.Height)) * texture.Height);
        // Pixels are stored row by row with four bytes each. In a texture 64 pixels wide, column 3
        // of row 2 starts at byte (2 * 64 + 3) * 4 = 524.
        return Convert.ToHexStringLower(texture.Pixels, ((row * texture.Width) + column) * 4, 4);
    }
}
