/*
 * Checks the path from SVG drawings to sprites: each test writes drawings into a temporary asset
 * folder, bakes it, and looks the result up through Resources. PixelAt reads single pixels of the
 * baked textures, so the tests compare exact colours and not only sizes. Tests of faulty input
 * expect Bake to throw an AssetException and examine its list of errors. Resources is static, so
 * the process state is reset after each test.
 */
using System.Globalization;
using System.Numerics;
using Bake;
using Xunit;

namespace Nexo.Tests;

public sealed class PicturesTests : IDisposable
{
    private const string Red = "<rect width='20' height='10' fill='#ff0000'/>";

    /// <summary>
    /// xUnit creates a new instance of the class for each test and each row of a theory, so no test
    /// sees the drawings of another.
    /// </summary>
    private readonly AssetFolder _assets = new();

    public void Dispose()
    {
        // The reset comes before the folder is deleted, because the static resource folder may
        // still point into it.
        ProcessState.Reset();
        _assets.Dispose();
    }

    [Fact]
    public void A_picture_has_the_size_pivot_and_borders_of_its_drawing()
    {
        _assets.With("art/ui/panel.svg", Red, "viewBox='0 0 20 10' data-pivot='0.5 0' data-border='4 3 2 1'").Bake();

        var panel = Resources.FindSprite("ui/panel")!;

        // The numbers of the border are expected in the order in which the attribute lists them.
        Assert.Equal((new Vector2(20, 10), new Vector2(0.5f, 0), new Vector4(4, 3, 2, 1)), (panel.Size, panel.Pivot, panel.Border));
        Assert.Equal("ff0000ff", PixelAt(panel, 0, 0));
    }

    [Fact]
    public void Colours_are_multiplied_by_alpha()
    {
        _assets.With("art/ui/glass.svg", "<rect width='20' height='10' fill='#ff8000' opacity='.5'/>").Bake();

        // With an alpha of one half, ff becomes 80 (127.5 rounded up), 80 becomes 40, and the
        // alpha itself is 80.
        Assert.Equal("80400080", PixelAt(Resources.FindSprite("ui/glass")!, 0.5f, 0.5f));
    }

    [Fact]
    public void A_thing_that_stands_on_its_origin_is_cut_out_and_keeps_its_place()
    {
        _assets.With("art/crops/bean.svg", "<rect x='10' y='-30' width='20' height='40' fill='#00ff00'/>", "viewBox='-50 -50 100 100' data-pivot='origin'").Bake();

        var bean = Resources.FindSprite("crops/bean")!;

        Assert.InRange(bean.Size.X, 20, 24);
        Assert.InRange(bean.Size.Y, 40, 44);
        // The pivot is a fraction of the size, so -pivot * size is the position of the left edge
        // relative to the origin. The shape starts at x = 10, and a margin of up to two pixels may
        // move the edge to 8.
        Assert.InRange(-bean.Pivot.X * bean.Size.X, 8, 10);
        // Y points down in the SVG but up here. The shape ends at y = 10 in the drawing, so its
        // lower edge lies at -10, or down to -12 with the margin.
        Assert.InRange(-bean.Pivot.Y * bean.Size.Y, -12, -10);
    }

    [Fact]
    public void The_half_size_shows_the_same_picture_at_the_same_place()
    {
        // The odd size of the second picture, 21 by 11, does not halve into whole pixels, which
        // would reveal a shift in the smaller texture.
        _assets.With("art/ui/a.svg", Red).With("art/ui/b.svg", "<rect width='21' height='11' fill='#0000ff'/>", "viewBox='0 0 21 11'").Bake();

        foreach (var (name, color) in new[] { ("ui/a", "ff0000ff"), ("ui/b", "0000ffff") })
        {
            var sprite = Resources.FindSprite(name)!;
            Assert.Equal(color, PixelAt(sprite, 0.1f, 0.1f));
            Assert.Equal(color, PixelAt(sprite, 0.1f, 0.1f, sprite.Texture.Half!));
            Assert.Equal(color, PixelAt(sprite, 0.9f, 0.8f, sprite.Texture.Half!));
        }
    }

    [Fact]
    public void Around_a_picture_its_own_edge_goes_on_so_that_no_neighbour_shines_through()
    {
        _assets.With("art/ui/a.svg", Red).With("art/ui/b.svg", Red.Replace("ff0000", "0000ff", StringComparison.Ordinal)).Bake();

        var sprite = Resources.FindSprite("ui/a")!;

        // The positions lie outside the picture: -0.05 * 20 is one pixel to the left, and 1.05 and
        // 1.1 are one pixel past the right and the vertical end. At half size the distance is half
        // a pixel.
        foreach (var texture in new[] { sprite.Texture, sprite.Texture.Half! })
        {
            Assert.Equal("ff0000ff", PixelAt(sprite, -0.05f, 0.5f, texture));
            Assert.Equal("ff0000ff", PixelAt(sprite, 1.05f, 1.1f, texture));
        }
    }

    [Fact]
    public void A_sheet_holds_several_pictures_drawn_from_shared_parts_in_colours_of_their_own()
    {
        // For bean-3 the replacements follow each other: the treasure turns ripe into gold, and
        // the outer use turns gold into green, hence 00ff00. The pea has its own rule for ripe,
        // which wins over the shared red.
        _assets
            .With("art/shared/parts.svg", "<style>.ripe { fill: #ff0000 } .gold { fill: #ffff00 } .green { fill: #00ff00 }</style><defs><rect id='box' class='ripe' width='20' height='10'/><g id='crate'><use href='#box'/></g><g id='treasure'><use href='#crate' data-with='ripe=gold'/></g></defs>")
            .With("art/crops/bean.svg", "<g data-picture='bean-1'><use href='#crate'/></g><g data-picture='bean-2'><use href='#crate' data-with='ripe=gold'/></g><g data-picture='bean-3'><use href='#treasure' data-with='gold=green'/></g>")
            .With("art/crops/pea.svg", "<style>.ripe { fill: #0000ff }</style>" + Red.Replace("fill='#ff0000'", "class='ripe'", StringComparison.Ordinal))
            .Bake();

        Assert.Equal("ff0000ff", PixelAt(Resources.FindSprite("crops/bean-1")!, 0.5f, 0.5f));
        Assert.Equal("ffff00ff", PixelAt(Resources.FindSprite("crops/bean-2")!, 0.5f, 0.5f));
        Assert.Equal("00ff00ff", PixelAt(Resources.FindSprite("crops/bean-3")!, 0.5f, 0.5f));
        Assert.Equal("0000ffff", PixelAt(Resources.FindSprite("crops/pea")!, 0.5f, 0.5f));
        // A file that only has definitions gives no picture of its own.
        Assert.Null(Resources.FindSprite("shared/parts"));
    }

    [Fact]
    public void The_same_assets_give_the_same_bytes_whatever_the_order_and_the_culture()
    {
        using var other = new AssetFolder();
        var culture = CultureInfo.CurrentCulture;
        try
        {
            // German writes decimals with a comma, so code that parsed or formatted 0.5 with the
            // current culture would give different bytes here.
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
            other.With("art/ui/b.svg", Red).With("art/ui/a.svg", Red, "viewBox='0.5 0 20.5 10' data-pivot='0.5 0.25'").Bake();
            CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
            _assets.With("art/ui/a.svg", Red, "viewBox='0.5 0 20.5 10' data-pivot='0.5 0.25'").With("art/ui/b.svg", Red).Bake();
        }
        finally
        {
            // Restored even after a failed bake, so that later code on this thread does not run
            // with a changed culture.
            CultureInfo.CurrentCulture = culture;
        }

        Assert.Equal(other.Content(), _assets.Content());
    }

    [Fact]
    public void Only_folders_with_changes_are_baked_again_and_removed_pictures_go()
    {
        _assets.With("art/ui/a.svg", Red).With("art/crops/b.svg", Red).Bake();
        var ui = Path.Combine(_assets.Target, "art/ui.atlas");
        var crops = Path.Combine(_assets.Target, "art/crops.atlas");
        // The old date serves as a mark: it survives only if the second bake leaves this atlas
        // alone.
        File.SetLastWriteTimeUtc(ui, DateTime.UnixEpoch);
        // This was the only drawing in its folder, so the whole atlas has to go.
        File.Delete(Path.Combine(_assets.Source, "art/crops/b.svg"));

        _assets.With("art/fruits/c.svg", Red).Bake();

        Assert.Equal(DateTime.UnixEpoch, File.GetLastWriteTimeUtc(ui));
        Assert.False(File.Exists(crops));
        Assert.NotNull(Resources.FindSprite("fruits/c"));

        _assets.With("art/ui/a.svg", Red, "viewBox='0 0 20 10' data-pivot='0 1'").Bake();
        Assert.Equal(new Vector2(0, 1), Resources.FindSprite("ui/a")!.Pivot);
    }

    /// <summary>
    /// The rows rely on the valid default viewBox unless the attributes themselves are the fault,
    /// as in the last three.
    /// </summary>
    [Theory]
    [InlineData("", "nothing of it can be seen")]
    [InlineData("<g>", "broken")]
    [InlineData("<use href='#carrot'/>", "'#carrot', which does not exist")]
    [InlineData("<rect width='9' height='9' class='mauve'/>", "'mauve', which does not exist")]
    [InlineData("<rect width='9' height='9' fill='url(#mauve)'/>", "'#mauve', which does not exist")]
    [InlineData("<g id='a'><use href='#a'/></g>", "inside itself")]
    [InlineData("<text y='9'>12</text>", "draw paths")]
    [InlineData("<rect width='20' height='10'/>", "cut off", "viewBox='0 0 20 10' data-pivot='origin'")]
    [InlineData("<rect width='20' height='10'/>", "data-border needs 4 numbers", "viewBox='0 0 20 10' data-border='1'")]
    [InlineData("<rect width='20' height='10'/>", "no viewBox", "")]
    public void A_faulty_picture_is_named_with_its_fault(string drawing, string fault, string attributes = "viewBox='0 0 20 10'")
    {
        // The good picture beside the bad one shows that only the bad one is reported.
        _assets.With("art/ui/good.svg", Red).With("art/ui/bad.svg", drawing, attributes);

        var error = Assert.Throws<AssetException>(() => _assets.Bake());

        var line = Assert.Single(error.Errors);
        Assert.Contains("bad.svg", line, StringComparison.Ordinal);
        Assert.Contains(fault, line, StringComparison.Ordinal);
    }

    [Fact]
    public void Pictures_that_the_game_needs_by_id_must_have_been_drawn()
    {
        _assets.With("art/crops/bean-1.svg", Red).With("art/crops/pea-2.svg", Red);
        _assets.With("data/crop.json", """{"bean": {}, "pea": {}, "weed": {}}""").With("data/weeds.json", """["weed"]""");
        _assets.With("art/needed.txt", "# By level\ncrops/{crop.json -weeds.json}-{1..2}\n");

        var error = Assert.Throws<AssetException>(() => _assets.Bake());

        Assert.Collection(
            error.Errors,
            fault => Assert.Contains("needed.txt(2): error ASSET: the picture 'crops/bean-2' is missing", fault, StringComparison.Ordinal),
            fault => Assert.Contains("'crops/pea-1'", fault, StringComparison.Ordinal));
    }

    /// <summary>
    /// Returns one pixel as hexadecimal RGBA. The source rectangle is a fraction of the texture, so
    /// the same x and y also work for the half size. Values below 0 or above 1 read the
    /// surroundings of the picture.
    /// </summary>
    private static string PixelAt(Sprite sprite, float x, float y, Texture? texture = null)
    {
        texture ??= sprite.Texture;
        var column = (int)MathF.Floor((sprite.Source.X + (x * sprite.Source.Width)) * texture.Width);
        var row = (int)MathF.Floor((sprite.Source.Y + (y * sprite.Source.Height)) * texture.Height);
        return Convert.ToHexStringLower(texture.Pixels, ((row * texture.Width) + column) * 4, 4);
    }
}
