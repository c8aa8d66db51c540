using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Rectangle _outer = SceneObject.Create("outer").Add<Rectangle>();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AColumnPlacesItsActiveChildrenFromTopToBottom()
    {
        _outer.SizeDelta = new Vector2(300, 500);
        var column = _outer.Object.Add(new Column { Gap = 10, Padding = new Insets(20, 30), Alignment = Anchor.TopLeft });
        var a = AddChild(100, 50);
        var b = AddChild(200, 60);
        var c = AddChild(50, 70);
        Assert.Equal([(-130, 170), (-130, 100), (-130, 20)], GetCorners(a, b, c));

        b.Object.SetActive(false);
        Assert.Equal([(-130, 170), (-130, 90)], GetCorners(a, c));

        c.Object.MoveToFirst();
        Assert.Equal([(-130, 90), (-130, 150)], GetCorners(a, c));

        c.Object.Destroy();
        Assert.Equal([(-130, 170)], GetCorners(a));

        column.Alignment = Anchor.BottomRight;
        Assert.Equal([(30, -220)], GetCorners(a));
    }

    [Fact]
    public void ATextKeepsItsWidthWhenTheColumnAroundItGrows()
    {
        _outer.FitsHeight = true;
        _outer.Object.Add(new Column());
        var text = AddChild(300, 50);
        text.FitsHeight = true;
        text.Object.Add(new Label { Text = "A farm by the sea", Wraps = true });
        Assert.InRange(_outer.Size.Y, 1, 200);

        _outer.SizeDelta = new Vector2(600, 0);
        Assert.Equal(300, text.Size.X);
    }

    [Fact]
    public void AnInactiveLayoutFollowsItsComponents()
    {
        _outer.Object.SetActive(false);
        _outer.FitsWidth = true;
        Assert.Equal(0, _outer.Size.X);
        _outer.Object.Add(new Label { Text = "A farm by the sea" });
        Assert.InRange(_outer.Size.X, 100, 1000);

        _outer.FitsWidth = false;
        var row = _outer.Object.Add(new Row { Gap = 50 });
        var left = AddChild(100, 50);
        var right = AddChild(100, 50);
        Assert.Equal(150, right.Object.LocalPosition.X - left.Object.LocalPosition.X);

        row.Enabled = false;
        left.AnchoredPosition = Vector2.Zero;
        right.AnchoredPosition = Vector2.Zero;
        Assert.Equal(left.Object.LocalPosition, right.Object.LocalPosition);
        row.Enabled = true;
        Assert.Equal(150, right.Object.LocalPosition.X - left.Object.LocalPosition.X);
    }

    [Fact]
    public void FlexibleRectanglesShareTheRemainingSpace()
    {
        _outer.SizeDelta = new Vector2(500, 100);
        _outer.Object.Add(new Row { Gap = 10, StretchesChildren = true });
        var a = AddChild(100, 50);
        var b = AddChild(20, 60);
        var c = AddChild(20, 70);
        b.GrowShare = 1;
        c.GrowShare = 3;
        Assert.Equal([new(100, 100), new(105, 100), new(275, 100)], [a.Size, b.Size, c.Size]);
        Assert.Equal([(-250, -50), (-140, -50), (-25, -50)], GetCorners(a, b, c));

        _outer.SizeDelta = new Vector2(130, 100);
        Assert.Equal([100, 12.5f, 0], [a.Size.X, b.Size.X, c.Size.X]);
    }

    [Fact]
    public void AStretchedRectangleFillsItsColumn()
    {
        _outer.SizeDelta = new Vector2(300, 500);
        _outer.Object.Add(new Column { Gap = 10, Padding = 20 });
        var head = AddChild(100, 50);
        var body = AddChild(-40, 0);
        body.AnchorMin = Vector2.Zero;
        body.AnchorMax = Vector2.One;
        Assert.Equal(new Vector2(220, 400), body.Size);
        Assert.Equal([(-50, 180), (-110, -230)], GetCorners(head, body));
    }

    [Fact]
    public void AFittingRectangleFollowsTheSizeOfItsContent()
    {
        _outer.Object.Add(new Column { Gap = 10, Padding = 5 });
        _outer.FitsWidth = true;
        _outer.FitsHeight = true;
        var row = AddChild(0, 0);
        row.FitsWidth = true;
        row.FitsHeight = true;
        row.Object.Add(new Row { Gap = 4 });
        var a = AddChild(row, 100, 50);
        var b = AddChild(row, 30, 80);
        AddChild(60, 20);
        Assert.Equal(new Vector2(144, 120), _outer.Size);

        b.SizeDelta = new Vector2(50, 40);
        Assert.Equal(new Vector2(164, 90), _outer.Size);

        a.Object.SetParent(null);
        Assert.Equal(new Vector2(70, 80), _outer.Size);

        b.AspectRatio = 0.5f;
        Assert.Equal(new Vector2(70, 140), _outer.Size);
    }

    [Fact]
    public void AGridFillsItsRowsFromTheTopLeft()
    {
        _outer.SizeDelta = new Vector2(320, 0);
        _outer.FitsHeight = true;
        _outer.Object.Add(new Grid { Columns = 3, CellSize = new Vector2(0, 50), Gap = new Vector2(10, 20) });
        var cells = Enumerable.Range(0, 4).Select(_ => AddChild(1, 1)).ToArray();
        Assert.Equal(new Vector2(320, 120), _outer.Size);
        Assert.All(cells, cell => Assert.Equal(new Vector2(100, 50), cell.Size));
        Assert.Equal([(-160, 10), (-50, 10), (60, 10), (-160, -60)], GetCorners(cells));
    }

    [Fact]
    public void EnablingALayoutGroupArrangesItsChildrenAgain()
    {
        var column = _outer.Object.Add<Column>();
        var child = AddChild(20, 20);
        Assert.Equal([(-10, -10)], GetCorners(child));
        child.AnchoredPosition = new Vector2(7, 7);
        Assert.Equal([(-3, -3)], GetCorners(child));

        column.Enabled = false;
        column.Enabled = true;
        Assert.Equal([(-10, -10)], GetCorners(child));
    }

    [Fact]
    public void PositionsDoNotDependOnWhenTheyAreRead()
    {
        for (var seed = 0; seed < 500; seed++)
        {
            var oftenRead = BuildRandomLayout(seed, readsPositions: true);
            var readAtTheEnd = BuildRandomLayout(seed, readsPositions: false);
            Assert.True(
                oftenRead.SequenceEqual(readAtTheEnd),
                $"Seed {seed}: {string.Join(' ', oftenRead)} is not {string.Join(' ', readAtTheEnd)}");
        }
    }

    /// <summary>Builds and changes random rectangles and returns their corners. The same seed always creates the same rectangles.</summary>
    /// <param name="seed">The seed of the random number generator.</param>
    /// <param name="readsPositions">Whether to read a position after each change.</param>
    private static (int X, int Y)[] BuildRandomLayout(int seed, bool readsPositions)
    {
        var random = new Random(seed);
        List<Rectangle> all = [SceneObject.Create("root").Add(new Rectangle { SizeDelta = new Vector2(500) })];
        for (var step = 0; step < 30; step++)
        {
            var changed = all[random.Next(all.Count)];
            var read = all[random.Next(all.Count)];
            ChangeRandomly(random, changed, all);
            if (readsPositions)
            {
                _ = read.Object.Position;
            }
        }

        return GetCorners([.. all.Where(static r => r.Object.ActiveInHierarchy)]);
    }

    /// <summary>Changes a random property of the rectangle, or adds a child to it.</summary>
    private static void ChangeRandomly(Random random, Rectangle rectangle, List<Rectangle> all)
    {
        var length = random.Next(4) * 40;
        var isOn = random.Next(2) == 0;
        switch (random.Next(12))
        {
            case < 4:
                all.Add(AddChild(rectangle, length, length + 20));
                break;
            case 4:
                rectangle.SizeDelta = new Vector2(length, 60);
                break;
            case 5:
                rectangle.AnchorMin = isOn ? Anchor.BottomLeft : Anchor.Top;
                rectangle.AnchorMax = isOn ? Anchor.TopRight : Anchor.Top;
                break;
            case 6:
                rectangle.FitsWidth = isOn;
                rectangle.FitsHeight = length > 60;
                break;
            case 7:
                rectangle.Pivot = isOn ? Anchor.Left : Anchor.TopRight;
                rectangle.GrowShare = random.Next(2);
                rectangle.AspectRatio = random.Next(3);
                break;
            case 8:
                rectangle.Object.SetActive(isOn);
                break;
            case 9:
                rectangle.Object.SetSiblingIndex(random.Next(3));
                break;
            case 10:
                rectangle.Object.GetOrAdd<Label>().Text = isOn ? "A farm" : "A farm by the sea";
                break;
            default:
                var group = rectangle.Object.Get<LayoutGroup>()
                    ?? rectangle.Object.Add<LayoutGroup>(isOn ? new Row { Gap = 5 } : new Column { StretchesChildren = true });
                group.Padding = length;
                group.Alignment = isOn ? Anchor.Top : Anchor.BottomRight;
                break;
        }
    }

    /// <summary>Returns the lower-left corner of each rectangle in the scene, rounded to whole units.</summary>
    private static (int X, int Y)[] GetCorners(params Rectangle[] rectangles) => [.. rectangles.Select(GetCorner)];

    private static (int X, int Y) GetCorner(Rectangle rectangle)
    {
        var x = rectangle.Object.Position.X + rectangle.Area.X;
        var y = rectangle.Object.Position.Y + rectangle.Area.Y;
        return ((int)MathF.Round(x), (int)MathF.Round(y));
    }

    private static Rectangle AddChild(Rectangle parent, float width, float height)
    {
        var child = SceneObject.Create("child", parent.Object).Add<Rectangle>();
        child.SizeDelta = new Vector2(width, height);
        return child;
    }

    private Rectangle AddChild(float width, float height) => AddChild(_outer, width, height);
}
