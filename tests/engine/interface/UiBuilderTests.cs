/*
 * Checks that the fluent builders for interface and world objects yield the right hierarchy,
 * positions and components. The tests describe objects with a builder, catch the parts they need
 * with StoreIn, and inspect them after AddToScene or Templates.Instantiate has put them into the
 * scene. GetAreaOnCanvas converts scene positions back to canvas units, so that layouts can be
 * compared with plain numbers.
 */
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class UiBuilderTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ATemplateIsCompleteWhenItsComponentsAreCreated()
    {
        const string Path = "Cards/Price";
        // The function runs again for each instance, so each gets its own card, label and lock.
        // The last assertions of this test depend on that.
        Templates.Add(Path, () =>
        {
            // The card exists before its children, so that StoreIn can write straight into its
            // fields. They are filled while the builder is put together, before OnCreated reads
            // them.
            var card = new Card();
            return Ui.Box("card").With(card).Children(
                Ui.Text("12", TextStyle.Plain).StoreIn(out card.Price),
                Ui.Box("lock").Hidden().StoreIn(out card.Lock),

                // Null is ignored, so that children can be optional.
                null);
        });
        var shelf = SceneObject.Create("shelf");

        var first = Templates.Instantiate(Path, shelf);
        var second = Templates.Instantiate(Path, shelf);
        // The lock is hidden, so it is inactive, and a bool is formatted as "False".
        Assert.Equal("on shelf, price 12, locked: False", first.Get<Card>()!.StateWhenCreated);
        Assert.NotSame(first.Get<Card>()!.Price, second.Get<Card>()!.Price);
        Assert.Equal([first, second], shelf.Children);
    }

    [Fact]
    public void AnUnknownTemplateIsNotFound()
    {
        // Find answers an unknown path with null, while Instantiate throws and names the path.
        Assert.Null(Templates.Find("Cards/Other"));
        var error = Assert.Throws<ArgumentException>(static () => Templates.Instantiate("Cards/Other"));
        Assert.Contains("Cards/Other", error.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void AnchorsAndSizesCanBeSetInAnyOrder()
    {
        // The second header gets its width twice, and the later FillWidth replaces the 50 from
        // Size. It must match the first header, whose calls come in another order.
        var canvas = Ui.Canvas("canvas").Children(
            Ui.Box("header").Top(100).FillWidth(40).Height(60).StoreIn(out SceneObject header),
            Ui.Box("same header").Size(50, 60).FillWidth(40).Top(100).StoreIn(out SceneObject sameHeader),
            Ui.Box("corner").Size(100, 100).BottomRight(-20, 30).StoreIn(out SceneObject corner),
            Ui.Box("content").Fill(sides: 10, top: 300, bottom: 100).StoreIn(out SceneObject content)).AddToScene();

        // The canvas has 1080 x 1920 units.
        Assert.Equal(new Rect(40, 1920 - 100 - 60, 1080 - (2 * 40), 60), GetAreaOnCanvas(header, canvas));
        Assert.Equal(GetAreaOnCanvas(header, canvas), GetAreaOnCanvas(sameHeader, canvas));
        // A negative margin pushes the box outwards: its left edge is at 1080 - 100 + 20 = 1000,
        // so 20 of its 100 units lie beyond the right edge of the canvas.
        Assert.Equal(new Rect(1080 - 100 + 20, 30, 100, 100), GetAreaOnCanvas(corner, canvas));
        // Y counts from the bottom, so it equals the bottom margin of 100. The height is what both
        // margins leave over, 1520.
        Assert.Equal(new Rect(10, 100, 1080 - (2 * 10), 1920 - 300 - 100), GetAreaOnCanvas(content, canvas));
    }

    [Fact]
    public void AWorldObjectHasThePositionSizeAndOrderGivenToItsBuilder()
    {
        // The coin's position is relative to the tile, which gives (2 + 0, 3 + 0.5). Its own scale
        // of 2 does not change that.
        var tile = WorldObject.Empty("tile").At(2, 3).Touchable(2, 2).Children(
            WorldObject.Sprite("ui/coin").At(0, 0.5f).Scaled(2).Order(5, SortingLayers.Foreground).StoreIn(out SpriteRenderer coin),
            WorldObject.Text("120", TextStyle.Plain).Order(6)).AddToScene();

        Assert.Equal(new Vector3(2, 3.5f, 0), coin.Object.Position);
        Assert.Equal((5, SortingLayers.Foreground), (coin.SortingOrder, coin.SortingLayer));

        // The touchable area of the tile extends from (1, 2) to (3, 4).
        Assert.Equal(tile, Assert.Single(Colliders.FindAt(new Vector2(2.9f, 2.1f))).Object);
    }

    /// <summary>Returns the bounds of an object in canvas units, relative to the lower-left corner of the canvas.</summary>
    private static Rect GetAreaOnCanvas(SceneObject uiObject, SceneObject canvas)
    {
        const int UnitsPerWorldUnit = 100;
        var area = uiObject.Get<UiTransform>()!.Area;
        // Scene positions are in world units, so the distance from the centre of the canvas is
        // multiplied by 100 to get canvas units.
        var fromCenter = (uiObject.Position - canvas.Position) * UnitsPerWorldUnit;
        // The area is relative to the object's position. Adding half the canvas moves the origin
        // from the centre to the lower-left corner.
        var x = (Canvas.ReferenceSize.X / 2) + fromCenter.X + area.X;
        var y = (Canvas.ReferenceSize.Y / 2) + fromCenter.Y + area.Y;
        // Rounding removes the small errors of the conversion, so that the tests can compare
        // rectangles exactly.
        return new Rect(MathF.Round(x), MathF.Round(y), MathF.Round(area.Width), MathF.Round(area.Height));
    }

    /// <summary>
    /// Records what it can see at the moment of its creation. A label or lock that was not yet
    /// stored would still be null and make OnCreated fail.
    /// </summary>
    private sealed class Card : Component
    {
        public Label Price = null!;
        public SceneObject Lock = null!;

        public string StateWhenCreated { get; private set; } = "";

        protected override void OnCreated() =>
            StateWhenCreated = $"on {Object.Parent?.Name}, price {Price.Text}, locked: {Lock.ActiveInHierarchy}";
    }
}
