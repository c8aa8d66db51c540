/*
 * Checks how text blocks parse markup, break lines, choose their size and place glyphs. Most
 * checks go through Draw, which empties the shared draw list, draws the block and returns a copy
 * of the resulting quads, one for each visible glyph or image; Measure serves where only the size
 * matters. The y axis points up, so later lines have smaller coordinates. Static state is reset
 * before each test, as fonts and sprites are shared by all blocks.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests.Text;

public class TextBlockTests
{
    private static readonly Rect Area = new(100, 100, 600, 400);
    private static readonly Color Red = new(1, 0, 0);
    private readonly DrawList _list = new();

    /// <summary>
    /// xUnit calls the constructor for each test case, so no case sees the static state that
    /// another one left.
    /// </summary>
    public TextBlockTests() => StaticState.Reset();

    /// <summary>Strings with markup, each with the characters that are drawn for it.</summary>
    public static TheoryData<string, string> Markups => new()
    {
        { "a<color=#ff0000>b</color>c", "abc" },
        { "<size=20>a<color=#ff0000ff>b</size>c</color>", "abc" },
        { "<COLOR=#ff0000><B>a</B></COLOR>", "a" },
        { "<link=\"terms\">a</link>", "a" },
        { "</b></color></size>a", "a" },
        { "a<player>b</player>", "a<player>b</player>" },
        { "<color=red>a<color=#12>b", "<color=red>a<color=#12>b" },
        { "<size=-4>a<size=1e9>", "<size=-4>a<size=1e9>" },
        { "1 < 2 > 1 <", "1 < 2 > 1 <" },
        { "<b", "<b" },
        { "<>a</>", "<>a</>" },
        { "<sprite>a", "<sprite>a" },
    };

    /// <summary>
    /// Only complete tags with a valid value are hidden. Upper case is accepted and closing tags
    /// without an opening one disappear, but colour names, short colour codes and sizes that are
    /// negative or huge remain visible.
    /// </summary>
    [Theory]
    [MemberData(nameof(Markups))]
    public void UnknownTagsAreShownAsText(string text, string expected)
    {
        var glyphCount = Draw(new TextBlock { Text = text }).Length;

        // These characters resemble the brackets of tags, but are always shown as text.
        var visibleText = expected.Replace("<", "‹").Replace(">", "›");
        // Comparing counts is enough here: a tag that was wrongly hidden or shown changes the
        // number of glyphs.
        Assert.Equal(Draw(new TextBlock { Text = visibleText }).Length, glyphCount);
    }

    [Fact]
    public void ColourAndSizeTagsCanOverlap()
    {
        // In order, the letters are white at 40, white at 80, red at 80, red at 40 and white at
        // 40. The size ends before the colour although it began first.
        var quads = Draw(new TextBlock { Text = "x<size=80>x<color=#ff0000>x</size>x</color>x", Size = 40 });
        Assert.Equal([Color.White, Color.White, Red, Red, Color.White], quads.Select(quad => quad.Tint));
        // The large letters are twice as high as the first, so 1.5 separates both sizes clearly.
        var isLarge = quads.Select(quad => GetHeight(quad) > 1.5f * GetHeight(quads[0]));
        Assert.Equal([false, true, true, false, false], isLarge);
    }

    [Fact]
    public void DeeplyNestedTagsCanBeDrawn()
    {
        // These are 80,000 opening tags and 120,000 closing ones, in another order. A parser that
        // calls itself for each level would overflow the stack, and the surplus closing tags must
        // do no harm.
        var open = string.Concat(Enumerable.Repeat("<color=#ff0000><size=50><b><link=\"x\">", 20_000));
        var closed = string.Concat(Enumerable.Repeat("</size></color></link></b>", 30_000));
        Assert.Single(Draw(new TextBlock { Text = open + "x" + closed }));
    }

    [Theory]
    [InlineData("Merge two of a kind and watch them grow")]
    [InlineData("WATCH A SHORT VIDEO TO <size=54>double your harvests</size> for the next 5 minutes")]
    [InlineData("Съешь ещё этих мягких французских булок")]
    public void LinesWrapAtTheGivenWidthButNotAtTheMeasuredWidth(string text)
    {
        var block = new TextBlock { Text = text, Wraps = true };
        var singleLineSize = block.Measure();
        // Given exactly its own width, a text must stay on one line; a rounding difference in the
        // measurement would wrap it.
        Assert.Equal(singleLineSize, block.Measure(singleLineSize.X));

        // At 60% of the full width, one line can no longer hold the text.
        var maxWidth = singleLineSize.X * 0.6f;
        var wrappedSize = block.Measure(maxWidth);
        Assert.True(wrappedSize.X <= maxWidth);
        Assert.True(wrappedSize.Y >= 2 * singleLineSize.Y);

        // The area begins at 100. The last glyph may exceed it by a few pixels, because its image has a margin.
        Assert.All(Draw(block, Area with { Width = 300 }), static glyph => Assert.InRange(glyph.LowerRight.X, 100, 100 + 300 + 6));
    }

    [Theory]
    [InlineData("Purchase successful. Thank you very much!", 0.9f)]
    [InlineData("Merge two of a kind\nand watch them grow and grow and grow", 0.8f)]
    public void EvenLinesAreShorterWithoutAddingLines(string text, float availableWidthShare)
    {
        var block = new TextBlock { Text = text, Wraps = true };
        // Without a width, Measure breaks only at "\n", so this is a share of the longest line.
        var availableWidth = block.Measure().X * availableWidthShare;
        var sizeWithFullLines = block.Measure(availableWidth);
        block.BalancesLines = true;
        var sizeWithEvenLines = block.Measure(availableWidth);
        Assert.Equal(sizeWithFullLines.Y, sizeWithEvenLines.Y);
        // At 90% of the width, full lines leave a short rest on the second line. Even lines need
        // about half the text each, and 0.5 / 0.9 is roughly 0.56, well within these bounds.
        Assert.InRange(sizeWithEvenLines.X, sizeWithFullLines.X * 0.4f, sizeWithFullLines.X * 0.8f);
    }

    [Fact]
    public void EastAsianTextWrapsBetweenCharactersButNotBeforeAFullStop()
    {
        const int TextSize = 50;
        var block = new TextBlock { Text = "农场农场农场。", Wraps = true, Size = TextSize };
        var widthOfSixCharacters = new TextBlock { Text = "农场农场农场", Size = TextSize }.Measure().X;
        // The extra pixel ensures that six characters fit, so only the rule for the full stop can
        // move the sixth one down.
        var glyphs = Draw(block, Area with { Width = widthOfSixCharacters + 1 });

        // The sixth character would fit, but the full stop after it must not begin a line.
        var firstLineLength = glyphs.Count(glyph => glyph.LowerLeft.Y > glyphs[0].LowerLeft.Y - (TextSize / 2));
        Assert.Equal(5, firstLineLength);
    }

    [Fact]
    public void ALineDoesNotEndAfterASingleLetterAndAHyphen()
    {
        const string Text = "Check your e-mail";
        var block = new TextBlock { Text = Text, Wraps = true };
        // With this width, "e-" would still fit on the first line. The expected result is that of
        // "Check your", as "e-mail" moves down as a whole and is the shorter line.
        var widthWithHyphen = new TextBlock { Text = "Check your e-" }.Measure().X;
        var widthWithoutWord = new TextBlock { Text = "Check your" }.Measure().X;
        Assert.Equal(widthWithoutWord, block.Measure(widthWithHyphen + 1).X, 0.1f);
    }

    [Theory]
    [InlineData("Sell", false)]
    [InlineData("PERMANENT\n<size=50>DOUBLE HARVEST</size>", false)]
    [InlineData("Drag a seed onto the soil and merge two of a kind", true)]
    public void AFittingTextFillsItsAreaWithoutExceedingIt(string text, bool wraps)
    {
        var block = new TextBlock { Text = text, AdaptsFontSize = true, Wraps = wraps };
        // The same block is drawn in two areas, so the size found for the first must not be kept
        // for the second.
        var smallText = GetExtent(Draw(block, new Rect(100, 100, 250, 150)));
        var largeText = GetExtent(Draw(block, new Rect(100, 100, 500, 300)));

        // The images of the first and last glyphs have a small margin at the sides.
        const float Margin = 6;
        Assert.InRange(smallText.X, 0, 250 + Margin);
        Assert.InRange(smallText.Y, 0, 150);
        Assert.InRange(largeText.X, 0, 500 + Margin);
        Assert.InRange(largeText.Y, 0, 300);
        // The text has to fill more than 400 of 500 in width or 200 of 300 in height. One is
        // enough, because the other direction may be the one that limits it.
        Assert.True(largeText.X > 400 || largeText.Y > 200);
    }

    [Fact]
    public void AFittingTextDoesNotExceedItsMaximumSize()
    {
        var block = new TextBlock { Text = "Sell", AdaptsFontSize = true };
        // The height without a maximum is taken first, as a bound that the limited text must not
        // exceed.
        var fullHeight = GetExtent(Draw(block)).Y;

        // The minimum does not have to be a whole number.
        block.MinSize = 14.45f;
        block.MaxSize = 20;
        Assert.InRange(GetExtent(Draw(block)).Y, 1, Math.Min(fullHeight, 30));
    }

    [Fact]
    public void ARunningClockKeepsItsWidth()
    {
        // "11:11" would be narrower than "10:00" if each digit had its own width, and a clock
        // would jitter.
        string[] times = ["10:00", "11:11", "12:34", "04:58"];
        var widths = times.Select(time => new TextBlock { Text = time }.Measure().X);
        // Rounding to a tenth hides differences that come only from adding floating-point numbers.
        Assert.Single(widths.Select(width => MathF.Round(width, 1)).Distinct());
    }

    [Fact]
    public void ASpriteTagDrawsAnImageWithinTheText()
    {
        var coinTexture = new Texture(8, 8);
        TextSprites.Add("coin", new Sprite(coinTexture));
        // Colour, tag and outline all apply around the image, so a tint taken from any of them
        // would show.
        var glyphs = Draw(new TextBlock { Text = "x<sprite name=\"coin\"><color=#ff0000>x</color>", Color = Red, OutlineWidth = 3 });
        var coin = Assert.Single(glyphs, glyph => glyph.Texture == coinTexture);

        // The text is red and has an outline, but the image keeps its colours.
        Assert.Equal(Color.White, coin.Tint);
        // The image must lie between the two letters, which are the first and the last quad.
        Assert.InRange(coin.LowerLeft.X, glyphs[0].LowerLeft.X, glyphs[^1].LowerLeft.X);
    }

    [Fact]
    public void GetLinkReturnsTheLinkAtAPoint()
    {
        var block = new TextBlock { Text = "Read our <link=\"terms\">terms</link>\nand <link=\"privacy\"><b>privacy policy</b></link>." };
        // The centre of the area is at 300. The two lines lie around it, so 320 meets the first
        // line and 280 the second.
        Assert.Equal(["", "terms", ""], FindLinksAlong(Area.Center.Y + 20));
        Assert.Equal(["", "privacy", ""], FindLinksAlong(Area.Center.Y - 20));

        // Returns the distinct links at the given height from left to right, with "" for text without a link.
        List<string> FindLinksAlong(float y)
        {
            var links = new List<string>();
            for (var x = Area.X; x < Area.Right; x++)
            {
                var link = block.GetLinkId(new Vector2(x, y), Area) ?? "";
                // The list is empty at first and LastOrDefault returns null, which differs from
                // "". Thus even a start without a link is recorded, and repeats are skipped.
                if (links.LastOrDefault() != link)
                {
                    links.Add(link);
                }
            }

            return links;
        }
    }

    [Fact]
    public void GlyphsAreAlignedToWholePixels()
    {
        foreach (var scale in (float[])[0.463f, 1, 1.777f])
        {
            var block = new TextBlock { Text = "Level 12", Size = 20 };
            // The fractions in this position would put glyphs between pixels if the block did not
            // align them.
            var glyphs = Draw(block, Area with { X = 33.3f, Y = 71.9f }, scale);
            Assert.NotEmpty(glyphs);
            foreach (var glyph in glyphs)
            {
                var width = Vector2.Distance(glyph.LowerLeft, glyph.LowerRight) * scale;
                // One texel must cover one pixel. Source is a share of the texture, so its width
                // times that of the texture gives the texels.
                Assert.Equal(glyph.Source.Width * glyph.Texture.Width, width, 0.01f);

                // Pixels are counted from the upper-left corner of the screen.
                var corner = (glyph.UpperLeft - new Vector2(0, Screen.Height)) * scale;
                // This is the distance to the nearest whole number: 12.99 gives 0.01.
                Assert.Equal(0, MathF.Abs(corner.X - MathF.Round(corner.X)), 0.02f);
                Assert.Equal(0, MathF.Abs(corner.Y - MathF.Round(corner.Y)), 0.02f);
            }
        }
    }

    [Fact]
    public void ChangingTheTextAllocatesNoMemory()
    {
        var block = new TextBlock { OutlineWidth = 3, AdaptsFontSize = true };
        string[] texts = ["0:41", "0:42 <color=#ff0000>hurry</color>", "<size=20>1.2k</size>"];
        // The first frames fill caches and buffers, which may allocate; only the frames after them
        // are measured.
        DrawFrames(100);
        var allocatedBytes = AllocatedMemory.Measure(() => DrawFrames(100));
        Assert.Equal(0, allocatedBytes);

        void DrawFrames(int frameCount)
        {
            for (var i = 0; i < frameCount; i++)
            {
                // Each text stays for two frames: i = 0 and 1 give the first, 2 and 3 the second,
                // 6 the first again. So both changed and unchanged texts are covered.
                block.Text = texts[i / 2 % texts.Length];
                ClearList(pixelScale: 1);
                block.Draw(_list, Area, Matrix3x2.Identity, Color.White);
            }
        }
    }

    private static float GetHeight(Quad quad) => Vector2.Distance(quad.LowerLeft, quad.UpperLeft);

    private static Vector2 GetExtent(Quad[] glyphs)
    {
        // Taking the corners like this holds only for upright glyphs, which the identity matrix in
        // Draw ensures.
        var width = glyphs.Max(glyph => glyph.UpperRight.X) - glyphs.Min(glyph => glyph.LowerLeft.X);
        var height = glyphs.Max(glyph => glyph.UpperRight.Y) - glyphs.Min(glyph => glyph.LowerLeft.Y);
        return new Vector2(width, height);
    }

    private void ClearList(float pixelScale) => _list.Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), pixelScale);

    private Quad[] Draw(TextBlock block) => Draw(block, Area);

    private Quad[] Draw(TextBlock block, Rect area, float pixelScale = 1)
    {
        ClearList(pixelScale);
        block.Draw(_list, area, Matrix3x2.Identity, Color.White);
        // The copy is needed because the next call empties the list, while tests compare the quads
        // of several draws.
        return _list.Quads.ToArray();
    }
}
