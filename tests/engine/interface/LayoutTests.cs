/*
 * Checks the sizes and positions that rows, columns, grids and stretched, fitting or flexible
 * elements receive. The tests with fixed numbers build on _outer, a parentless element centred on
 * the origin, and add children to it through AddChild; one further test compares randomly built
 * layouts with each other. xUnit creates a new instance for each test case, so no elements carry
 * over through the fields. No frame is run here: reading a size or position must by itself deliver
 * the current layout. GetLowerLeftCorners turns pivot positions into whole-unit corners that are
 * easy to compare.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    /// <summary>
    /// Field initializers run in textual order, so the host exists before this element is created.
    /// </summary>
    private readonly UiTransform _outer = SceneObject.Create("outer").Add<UiTransform>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AColumnPlacesItsActiveChildrenFromTopToBottom()
    {
        // The column extends from (-150, -250) to (150, 250). Its padding is 20 at the sides, and 30 at the top and the bottom.
        _outer.SizeDelta = new Vector2(300, 500);
        // The first child starts at x = -150 + 20 = -130, and its lower edge is at 250 - 30 - 50 =
        // 170. Each further child lies a gap of 10 plus its own height lower: 170 - 10 - 60 = 100,
        // then 100 - 10 - 70 = 20.
        var column = _outer.Object.Add(new Column { Gap = 10, Padding = new Insets(20, 30), Alignment = Anchor.TopLeft });
        var first = AddChild(100, 50);
        var second = AddChild(200, 60);
        var third = AddChild(50, 70);
        Assert.Equal([(-130, 170), (-130, 100), (-130, 20)], GetLowerLeftCorners(first, second, third));

        // An inactive child gives up both its height and its gap, so the third child moves up to
        // 170 - 10 - 70 = 90.
        second.Object.SetActive(false);
        Assert.Equal([(-130, 170), (-130, 90)], GetLowerLeftCorners(first, third));

        // The order of siblings decides the order in the column. The third child now comes first
        // at 220 - 70 = 150, and the first follows at 150 - 10 - 50 = 90.
        third.Object.MakeFirstSibling();
        Assert.Equal([(-130, 90), (-130, 150)], GetLowerLeftCorners(first, third));

        third.Object.Destroy();
        Assert.Equal([(-130, 170)], GetLowerLeftCorners(first));

        // The alignment moves the remaining child into the opposite corner of the padded area: x =
        // 150 - 20 - 100 = 30 and y = -250 + 30 = -220.
        column.Alignment = Anchor.BottomRight;
        Assert.Equal([(30, -220)], GetLowerLeftCorners(first));
    }

    [Fact]
    public void ATextKeepsItsWidthWhenTheColumnAroundItGrows()
    {
        _outer.FitsContentHeight = true;
        _outer.Object.Add(new Column());
        var text = AddChild(300, 50);
        text.FitsContentHeight = true;
        text.Object.Add(new Label { Text = "A farm by the sea", Wraps = true });
        // Reading the size here forces a layout with the old width, so the next change has to
        // update a result that was already calculated.
        Assert.InRange(_outer.Size.Y, 1, 200);

        _outer.SizeDelta = new Vector2(600, 0);
        Assert.Equal(300, text.Size.X);
    }

    [Fact]
    public void AnInactiveElementFollowsTheWidthOfItsText()
    {
        _outer.Object.SetActive(false);
        _outer.FitsContentWidth = true;
        // This read is part of the test: the size is requested once without content, so adding the
        // label must replace a result of 0 even though the object is inactive.
        Assert.Equal(0, _outer.Size.X);

        _outer.Object.Add(new Label { Text = "A farm by the sea" });
        Assert.InRange(_outer.Size.X, 100, 1000);
    }

    [Fact]
    public void AnInactiveRowArrangesItsChildrenWhileItIsEnabled()
    {
        const float Width = 100;
        const float Gap = 50;
        _outer.Object.SetActive(false);
        var row = _outer.Object.Add(new Row { Gap = Gap });
        var left = AddChild(Width, 50);
        var right = AddChild(Width, 50);
        // Both children have the same width and pivot, so the distance between their positions is
        // one width plus the gap, 150, wherever the row places them.
        Assert.Equal(Width + Gap, GetDistance());

        // While the row is disabled, positions set by hand must remain. Equal anchored positions
        // then give a distance of 0, which proves that the later 150 comes from enabling the row
        // again.
        row.Enabled = false;
        left.AnchoredPosition = Vector2.Zero;
        right.AnchoredPosition = Vector2.Zero;
        Assert.Equal(0, GetDistance());

        row.Enabled = true;
        Assert.Equal(Width + Gap, GetDistance());

        float GetDistance() => right.Object.LocalPosition.X - left.Object.LocalPosition.X;
    }

    [Fact]
    public void FlexibleElementsShareTheRemainingSpace()
    {
        _outer.SizeDelta = new Vector2(500, 100);
        // The row also stretches its children across its height, so their own heights of 50, 60
        // and 70 all become 100.
        var (rigid, slow, fast) = AddRowWithFlexibleChildren();

        // The children and gaps take up 160 of 500 units. The flexible children receive 1/4 and 3/4 of the other 340 units.
        Assert.Equal([new(100, 100), new(20 + 85, 100), new(20 + 255, 100)], [rigid.Size, slow.Size, fast.Size]);
        // The row is filled exactly, so the children start at the left edge: -250, then -250 + 100
        // + 10 = -140, then -140 + 105 + 10 = -25.
        Assert.Equal([(-250, -50), (-140, -50), (-25, -50)], GetLowerLeftCorners(rigid, slow, fast));
    }

    [Fact]
    public void FlexibleElementsShrinkIfThereIsNotEnoughSpace()
    {
        _outer.SizeDelta = new Vector2(130, 100);
        // The slow child gives up 30 / 4 = 7.5. The fast one would give up 22.5 but stops at 0,
        // and the 2.5 that it cannot give up is not passed on to the slow child. The content
        // therefore stays wider than the row, at 132.5 of 130 units.
        var (rigid, slow, fast) = AddRowWithFlexibleChildren();

        // The children and gaps need 160 units, so 30 are missing. 3/4 of that is more than the whole width of the last child.
        Assert.Equal([100, 20 - 7.5f, 0], [rigid.Size.X, slow.Size.X, fast.Size.X]);
    }

    [Fact]
    public void AStretchedElementFillsItsColumn()
    {
        _outer.SizeDelta = new Vector2(300, 500);
        _outer.Object.Add(new Column { Gap = 10, Padding = 20 });
        var head = AddChild(100, 50);

        // The width of a stretched element is relative to the space that it fills.
        var body = AddChild(-40, 0);
        // The size was set while the anchors were still equal. Once they span the parent, the same
        // values become a difference from the available space, so -40 means 40 units narrower.
        body.AnchorMin = Vector2.Zero;
        body.AnchorMax = Vector2.One;
        Assert.Equal(new Vector2(260 - 40, 460 - 50 - 10), body.Size);
        // The default alignment centres the children horizontally, so widths of 100 and 220 start
        // at -50 and -110. The head ends at 250 - 20 - 50 = 180, and the body at 180 - 10 - 400 =
        // -230, which is the lower padding.
        Assert.Equal([(-50, 180), (-110, -230)], GetLowerLeftCorners(head, body));
    }

    [Fact]
    public void AFittingElementFollowsTheSizeOfItsContent()
    {
        const int Padding = 5;
        const int ColumnGap = 10;
        const int RowGap = 4;
        _outer.Object.Add(new Column { Gap = ColumnGap, Padding = Padding });
        _outer.FitsContentWidth = true;
        _outer.FitsContentHeight = true;
        var row = AddChild(0, 0);
        row.FitsContentWidth = true;
        row.FitsContentHeight = true;
        row.Object.Add(new Row { Gap = RowGap });
        var left = AddChild(row, 100, 50);
        var right = AddChild(row, 30, 80);
        AddChild(60, 20);
        // A row adds up widths and takes the largest height, while a column does the opposite. The
        // row is 134 by 80, which is wider than the third child with its 60 units.
        ExpectContentSize(100 + RowGap + 30, 80 + ColumnGap + 20);

        // The change is two levels below the measured element, so it has to pass through the row
        // to the column. The left child is now the highest one in the row.
        right.SizeDelta = new Vector2(50, 40);
        ExpectContentSize(100 + RowGap + 50, 50 + ColumnGap + 20);

        // Without the left child, the row is only 50 wide, so the third child determines the width
        // of 60.
        left.Object.SetParent(null);
        ExpectContentSize(60, 40 + ColumnGap + 20);

        // The ratio is width divided by height: a width of 50 with a ratio of 0.5 gives a height
        // of 100, which replaces the 40 set before.
        right.AspectRatio = 0.5f;
        ExpectContentSize(60, 100 + ColumnGap + 20);

        void ExpectContentSize(float width, float height) =>
            Assert.Equal(new Vector2(width + (2 * Padding), height + (2 * Padding)), _outer.Size);
    }

    [Fact]
    public void AGridFillsItsRowsFromTheTopLeft()
    {
        // The width of the cells is 0 because the columns share the width of the grid.
        _outer.SizeDelta = new Vector2(320, 0);
        _outer.FitsContentHeight = true;
        // Two gaps of 10 leave 300 of the 320 units, so each of the three columns is 100 wide. The
        // fourth cell starts a second row.
        _outer.Object.Add(new Grid { Columns = 3, CellSize = new Vector2(0, 50), Gap = new Vector2(10, 20) });
        var cells = Enumerable.Range(0, 4).Select(_ => AddChild(1, 1)).ToArray();
        Assert.Equal(new Vector2(320, 50 + 20 + 50), _outer.Size);
        Assert.All(cells, static cell => Assert.Equal(new Vector2(100, 50), cell.Size));
        // The grid is 120 high, so its top edge is at 60. The first row ends at 60 - 50 = 10, and
        // the second at 10 - 20 - 50 = -60.
        Assert.Equal([(-160, 10), (-50, 10), (60, 10), (-160, -60)], GetLowerLeftCorners(cells));
    }

    [Fact]
    public void EnablingALayoutGroupArrangesItsChildrenAgain()
    {
        var column = _outer.Object.Add<Column>();
        var child = AddChild(20, 20);
        Assert.Equal([(-10, -10)], GetLowerLeftCorners(child));

        // Moving a child does not make the column arrange it again.
        child.AnchoredPosition = new Vector2(7, 7);
        Assert.Equal([(-3, -3)], GetLowerLeftCorners(child));

        // Both assignments are needed, because enabling a column that is already enabled would not
        // be a change.
        column.Enabled = false;
        column.Enabled = true;
        Assert.Equal([(-10, -10)], GetLowerLeftCorners(child));
    }

    [Fact]
    public void PositionsDoNotDependOnWhenTheyAreRead()
    {
        // Reading a position may calculate a layout early. Comparing a run with many reads to a
        // run with a single read at the end reveals changes that do not invalidate an earlier
        // result. The seed in the message allows a failure to be repeated.
        for (var seed = 0; seed < 500; seed++)
        {
            var readAfterEachChange = BuildRandomLayout(seed, readsPositions: true);
            var readAtTheEnd = BuildRandomLayout(seed, readsPositions: false);
            Assert.True(
                readAfterEachChange.SequenceEqual(readAtTheEnd),
                $"Seed {seed}: {string.Join(' ', readAfterEachChange)} is not {string.Join(' ', readAtTheEnd)}");
        }
    }

    /// <summary>Creates and changes random elements. The same seed always creates the same elements.</summary>
    /// <param name="seed">The seed of the random number generator.</param>
    /// <param name="readsPositions">Whether to read a position after each change.</param>
    /// <returns>The lower-left corners of all active elements.</returns>
    private static (int X, int Y)[] BuildRandomLayout(int seed, bool readsPositions)
    {
        var random = new Random(seed);
        List<UiTransform> transforms = [SceneObject.Create("root").Add(new UiTransform { SizeDelta = new Vector2(500) })];
        for (var step = 0; step < 30; step++)
        {
            var changedTransform = transforms[random.Next(transforms.Count)];
            // This element is chosen even if it is not read. Otherwise the two runs would draw
            // different random numbers and build different layouts.
            var readTransform = transforms[random.Next(transforms.Count)];
            ChangeRandomly(random, changedTransform, transforms);
            if (readsPositions)
            {
                _ = readTransform.Object.Position;
            }
        }

        // Deactivating the root makes the whole layout inactive, in which case both runs return an
        // empty array.
        return GetLowerLeftCorners([.. transforms.Where(static transform => transform.Object.ActiveInHierarchy)]);
    }

    /// <summary>Changes a random property of the element, or adds a child to it.</summary>
    /// <param name="transforms">The list to which a new child is added.</param>
    private static void ChangeRandomly(Random random, UiTransform transform, List<UiTransform> transforms)
    {
        // The length is 0, 40, 80 or 120. Both values are drawn before the switch, whether or not
        // the chosen case uses them.
        var length = random.Next(4) * 40;
        var isOn = random.Next(2) == 0;
        switch (random.Next(12))
        {
            // A third of the steps add a child, so the tree keeps growing while other steps change
            // it.
            case < 4:
                transforms.Add(AddChild(transform, length, length + 20));
                break;
            case 4:
                transform.SizeDelta = new Vector2(length, 60);
                break;
            case 5:
                transform.AnchorMin = isOn ? Anchor.BottomLeft : Anchor.Top;
                transform.AnchorMax = isOn ? Anchor.TopRight : Anchor.Top;
                break;
            case 6:
                transform.FitsContentWidth = isOn;
                // This is true for 80 and 120, so width and height are switched independently of
                // each other.
                transform.FitsContentHeight = length > 60;
                break;
            case 7:
                transform.Pivot = isOn ? Anchor.Left : Anchor.TopRight;
                transform.GrowShare = random.Next(2);
                transform.AspectRatio = random.Next(3);
                break;
            case 8:
                transform.Object.SetActive(isOn);
                break;
            case 9:
                transform.Object.SetSiblingIndex(random.Next(3));
                break;
            case 10:
                transform.Object.GetOrAdd<Label>().Text = isOn ? "A farm" : "A farm by the sea";
                break;
            default:
                // An existing group is kept, whether it is a row or a column, and only its padding
                // and alignment change.
                var group = transform.Object.Get<LayoutGroup>()
                    ?? transform.Object.Add<LayoutGroup>(isOn ? new Row { Gap = 5 } : new Column { StretchesChildren = true });
                group.Padding = length;
                group.Alignment = isOn ? Anchor.Top : Anchor.BottomRight;
                break;
        }
    }

    /// <summary>Returns the lower-left corner of each element in the scene, rounded to whole units.</summary>
    private static (int X, int Y)[] GetLowerLeftCorners(params UiTransform[] transforms) => [.. transforms.Select(GetLowerLeftCorner)];

    private static (int X, int Y) GetLowerLeftCorner(UiTransform transform)
    {
        // The position is that of the pivot, and the area is relative to the pivot. Adding them
        // makes elements with different pivots comparable. This holds for unscaled elements, which
        // are the only ones used here.
        var x = transform.Object.Position.X + transform.Area.X;
        var y = transform.Object.Position.Y + transform.Area.Y;
        return ((int)MathF.Round(x), (int)MathF.Round(y));
    }

    /// <summary>
    /// Adds a row with three children. The first one keeps its width of 100. The other two have a width of 20, and grow or shrink in the
    /// ratio 1 to 3.
    /// </summary>
    private (UiTransform Rigid, UiTransform Slow, UiTransform Fast) AddRowWithFlexibleChildren()
    {
        _outer.Object.Add(new Row { Gap = 10, StretchesChildren = true });
        var rigid = AddChild(100, 50);
        var slow = AddChild(20, 60);
        var fast = AddChild(20, 70);
        // The first child keeps the default share, and so it takes no part in growing or
        // shrinking.
        slow.GrowShare = 1;
        fast.GrowShare = 3;
        return (rigid, slow, fast);
    }

    private static UiTransform AddChild(UiTransform parent, float width, float height)
    {
        // The new element becomes the last child of its parent, so the order of calls is the order
        // in the layout.
        var child = SceneObject.Create("child", parent.Object).Add<UiTransform>();
        child.SizeDelta = new Vector2(width, height);
        return child;
    }

    private UiTransform AddChild(float width, float height) => AddChild(_outer, width, height);
}
