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
        Templates.Add("Cards/Price", () =>
        {
            var card = new Card();
            return Ui.Box("card").With(card).Children(
                Ui.Text("12", TextStyle.Plain).StoreIn(out card.Price),
                Ui.Box("lock").Hidden().StoreIn(out card.Lock),
                null);
        });
        var shelf = SceneObject.Create("shelf");

        var first = Templates.Instantiate("Cards/Price", shelf);
        var second = Templates.Instantiate("Cards/Price", shelf);
        Assert.Equal("shelf 12 False", first.Get<Card>()!.StateWhenCreated);
        Assert.NotSame(first.Get<Card>()!.Price, second.Get<Card>()!.Price);
        Assert.Equal([first, second], shelf.Children);
        Assert.Null(Templates.Find("Cards/Other"));
        Assert.Contains("Cards/Other", Assert.Throws<ArgumentException>(() => Templates.Instantiate("Cards/Other")).Message);
    }

    [Fact]
    public void AnchorsAndSizesCanBeSetInAnyOrder()
    {
        var canvas = Ui.Canvas("canvas").Children(
            Ui.Box("a").Top(100).FillWidth(40).Height(60).StoreIn(out SceneObject a),
            Ui.Box("b").Size(50, 60).FillWidth(40).Top(100).StoreIn(out SceneObject b),
            Ui.Box("c").Size(100, 100).BottomRight(-20, 30).StoreIn(out SceneObject c),
            Ui.Box("d").Fill(sides: 10, top: 300, bottom: 100).StoreIn(out SceneObject d)).AddToScene();

        Assert.Equal(new Rect(40, 1760, 1000, 60), GetAreaOnCanvas(a, canvas));
        Assert.Equal(GetAreaOnCanvas(a, canvas), GetAreaOnCanvas(b, canvas));
        Assert.Equal(new Rect(1000, 30, 100, 100), GetAreaOnCanvas(c, canvas));
        Assert.Equal(new Rect(10, 100, 1060, 1520), GetAreaOnCanvas(d, canvas));
    }

    [Fact]
    public void WorldObjectsAreBuiltLikeUiElements()
    {
        var tile = WorldObject.Empty("tile").At(2, 3).Touchable(2, 2).Children(
            WorldObject.Sprite("ui/coin").At(0, 0.5f).Scaled(2).Order(5, SortingLayers.Foreground).StoreIn(out SpriteRenderer coin),
            WorldObject.Text("120", TextStyle.Plain).Order(6)).AddToScene();

        Assert.Equal(new Vector3(2, 3.5f, 0), coin.Object.Position);
        Assert.Equal((5, SortingLayers.Foreground), (coin.SortingOrder, coin.SortingLayer));
        Assert.Equal(tile, Assert.Single(Colliders.FindAt(new Vector2(2.9f, 2.1f))).Object);
    }

    /// <summary>Returns the bounds of an object in canvas units, relative to the lower-left corner of the canvas.</summary>
    private static Rect GetAreaOnCanvas(SceneObject uiObject, SceneObject canvas)
    {
        var area = uiObject.Get<Rectangle>()!.Area;
        var position = (uiObject.Position - canvas.Position) * 100;
        var x = 540 + position.X + area.X;
        var y = 960 + position.Y + area.Y;
        return new Rect(MathF.Round(x), MathF.Round(y), MathF.Round(area.Width), MathF.Round(area.Height));
    }

    private sealed class Card : Component
    {
        public Label Price = null!;
        public SceneObject Lock = null!;

        public string StateWhenCreated { get; private set; } = "";

        protected override void OnCreated() => StateWhenCreated = $"{Object.Parent?.Name} {Price.Text} {Lock.ActiveInHierarchy}";
    }
}
