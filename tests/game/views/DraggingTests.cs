using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Items of the board in the player's hand.</summary>
public sealed class DraggingTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DraggingTests() => _farm.FinishLessons();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(4, 4, 4, 4)]
    [InlineData(1, 3, 3, 3)]
    [InlineData(0, 6, 3, 3)]
    public void AnItemGoesWhereItIsDroppedAndHomeFromLandThatIsNotBought(int toX, int toY, int endX, int endY)
    {
        var tomato = _farm[3, 3];
        _farm.Audio.Played.Clear();
        _farm.Drag(3, 3, toX, toY);
        Assert.Same(tomato, _farm[endX, endY]);
        Assert.Equal(["cropuprooted", "cropplanted"], _farm.Audio.Played);
    }

    [Fact]
    public void TwoEqualPlantsMergeInTheHand()
    {
        var stays = _farm[2, 2]!;
        _farm.Drag(3, 3, 2, 2);
        Assert.Equal((3, null), (stays.crop.data.level, _farm[3, 3]));
    }

    /// <summary>The item is held above the finger, over the next row or already beyond the farm, while the finger is still on its equal.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(6)]
    public void WhoPointsAtAnEqualPlantMergesWithIt(int row)
    {
        _farm.BuyAllTiles();
        _farm.Plant("wheat", 3, 1, row);
        _farm.Plant("wheat", 3, 3, row);
        _farm.Host.Run(0.5);
        var lift = new Vector2(0, 70);
        _farm.Host.Drag(_farm.PointOf(1, row), _farm.PointOf(3, row) + lift);
        _farm.Host.Run(0.5);
        Assert.Equal((null, 4), (_farm[1, row], _farm[3, row]?.crop.data.level));
    }

    /// <summary>An item that makes room is on its way to its new place, while it may be carried on from there already.</summary>
    [Fact]
    public void WhatHasMadeRoomIsSeenWhereAQuickHandHasPutItSince()
    {
        _farm.Plant("wheat", 3, 4, 4);
        _farm.Host.Run(0.5);
        var tomato = _farm[3, 3]!;
        Fling(4, 4, 3, 3);
        Assert.Same(tomato, _farm[4, 4]);
        Fling(4, 4, 4, 2);
        _farm.Host.Run(0.5);
        Assert.Same(tomato, _farm[4, 2]);
        Assert.Equal(_farm.Pool.grid.tiles[4, 2].position.value, tomato.view.controller.position, new Near(0.001f));

        void Fling(int fromX, int fromY, int toX, int toY)
        {
            _farm.Host.Press(_farm.PointOf(fromX, fromY));
            _farm.Host.RunFrames();
            _farm.Host.Release(_farm.FingerOver(toX, toY));
            _farm.Host.RunFrames();
        }
    }

    [Fact]
    public void AnItemIsSeenAboveTheFingerAndItsNewPlaceIsMarked()
    {
        var tomato = _farm[3, 3]!.view.controller.sceneObject;
        _farm.Hold(3, 3, 4, 2);
        Assert.Equal(_farm.Pool.grid.tiles[4, 2].position.value, tomato.Position, new Near(0.001f));
        var marker = SceneObject.Find("world/cell")!;
        Assert.Equal(tomato.Position, marker.Position, new Near(0.001f));

        _farm.Host.Release(_farm.FingerOver(4, 2));
        _farm.Host.RunFrames();
        Assert.False(marker.ActiveInHierarchy);
    }

    [Fact]
    public void WhatMatchesTheItemInTheHandShinesAndTheFarmKeepsItsColours()
    {
        _farm.Plant("wheat", 3, 4, 4);
        _farm.Host.Run(0.5);
        var before = _farm.Host.RenderImage();
        _farm.Hold(3, 3, 4, 2);
        _farm.Host.Run(0.5);
        var during = _farm.Host.RenderImage();
        float Change(int x, int y) => LightOf(during, _farm.PointOf(x, y)) / LightOf(before, _farm.PointOf(x, y));
        Assert.InRange(Change(4, 4), 0.93f, 1);
        Assert.InRange(Change(2, 2), 1.15f, 2);
    }

    [Fact]
    public void WhatIsHiddenWhileAnItemIsInTheHandComesBackInItsColours()
    {
        _farm.BuyAllTiles();
        var bakery = _farm.Build("bakery", 5, 5);
        Craft();
        _farm.Hold(3, 3, 4, 2);
        _farm.Host.Run(11);
        Assert.Null(bakery.building.data.activeRecipe);
        _farm.Host.Release(_farm.FingerOver(4, 2));
        _farm.Host.RunFrames(2);
        Craft();
        Assert.All(bakery.view.controller.sceneObject.GetAllInChildren<SpriteRenderer>(), static part => Assert.Equal(Color.White, part.Color));

        void Craft()
        {
            (bakery.building.data.activeRecipe, bakery.building.data.activeAmount) = (_farm.Config.buildings["bakery"].recipes[0, 0], 1);
            _farm.Host.RunFrames(2);
        }
    }

    [Fact]
    public void WhoIsCalledAwayNeitherMergesWhatIsInTheHandNorTapsWhatIsBelowTheFinger()
    {
        var (held, other) = (_farm[3, 3]!, _farm[2, 2]);
        _farm.Hold(3, 3, 2, 2);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(1));
        _farm.Host.Run(0.3);
        Assert.Equal((held, other), (_farm[3, 3], _farm[2, 2]));
        Assert.Equal(held.position.value, held.view.controller.position);

        _farm.Host.Press(_farm.PointOf(3, 3));
        _farm.Host.RunFrames(3);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(1));
        Assert.Null(UiUtils.Crop.GetCurrentCrop());
    }

    /// <summary>A house of two by two tiles is held by its middle and placed by its lower left corner.</summary>
    [Fact]
    public void ALargeItemCoversTheTilesBelowIt()
    {
        _farm.BuyAllTiles();
        var pond = _farm.Decorate("pond", 0, 4);
        _farm.Host.RunFrames();
        var middle = pond.view.controller.position;
        _farm.Host.Drag(_farm.PointOf(0, 4), Camera.Main.WorldToScreen(new Vector2(middle.X + 8, middle.Y - 6 - 0.75f)));
        _farm.Host.RunFrames();
        Assert.All([_farm[4, 1], _farm[5, 2]], covered => Assert.Same(pond, covered));
    }

    /// <summary>A house is large, and few fingers hit its middle. But whoever wants it beside another one gets it there.</summary>
    [Theory]
    [InlineData("bakery", 3.3f, 3, "merged")]
    [InlineData("bakery", 4.7f, 2.3f, "merged")]
    [InlineData("bakery", 2, 3, "moved")]
    [InlineData("pond", 3.3f, 3, "exchanged")]
    [InlineData("pond", 4.7f, 2.3f, "exchanged")]
    [InlineData("pond", 2, 3, "moved")]
    public void AHouseMeansTheOneThatItIsHeldOver(string kind, float x, float y, string expected)
    {
        _farm.BuyAllTiles();
        var (house, other) = (_farm.Build("bakery", 0, 4), kind == "pond" ? _farm.Decorate(kind, 4, 3) : _farm.Build(kind, 4, 3));
        _farm.Host.RunFrames();
        var middle = house.view.controller.position;
        _farm.Host.Drag(_farm.PointOf(0, 4), Camera.Main.WorldToScreen(new Vector2(middle.X + (2 * x), middle.Y + (2 * (y - 4)) - 0.75f)));
        _farm.Host.RunFrames();
        Assert.Equal(expected, !house.IsEnabled ? "merged" : _farm[4, 3] == house && _farm[0, 4] == other ? "exchanged" : "moved");
    }

    [Theory]
    [InlineData(0, 4, 4, "3,3")]
    [InlineData(1, 4, 4, "3,3")]
    [InlineData(1, 2, 2, "merged")]
    [InlineData(2, 4, 4, "4,4")]
    public void TheFirstLessonsDecideWhereAPlantMayGo(int lessons, int toX, int toY, string end)
    {
        _farm.FinishLessons(lessons);
        var tomato = _farm[3, 3]!;
        _farm.Drag(3, 3, toX, toY);
        Assert.Equal(end, tomato.IsEnabled ? $"{tomato.gridElement.origin.x},{tomato.gridElement.origin.y}" : "merged");
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void ATapOpensThePanelOnceTheLessonsAllowIt(int lessons, bool opens)
    {
        _farm.FinishLessons(lessons);
        _farm.Tap(3, 3);
        Assert.Equal(opens ? _farm[3, 3] : null, UiUtils.Crop.GetCurrentCrop());
        Assert.DoesNotContain("cropuprooted", _farm.Audio.Played);
    }

    /// <summary>Otherwise the item would float over the farm, and nothing would be saved any more.</summary>
    [Fact]
    public void ALessonThatTakesTheFarmAwaySendsTheItemInTheHandHome()
    {
        var tomato = _farm[3, 3]!;
        _farm.Hold(3, 3, 4, 4);
        _farm.Module.Get<InputController>()!.gridDraggingController.isEnabled = false;
        _farm.Host.Run(0.5);
        Assert.False(tomato.isSelected);
        Assert.Same(tomato, _farm[3, 3]);
        Assert.Equal(tomato.position.value, tomato.view.controller.sceneObject.Position);

        _farm.Host.Release(_farm.FingerOver(4, 4));
        _farm.Host.RunFrames(2);
        Assert.Same(tomato, _farm[3, 3]);
    }

    [Fact]
    public void AnItemThatIsSoldInTheHandIsForgotten()
    {
        var tomato = _farm[3, 3]!;
        _farm.Hold(3, 3, 4, 4);
        BoardItems.Remove(tomato);
        _farm.Host.RunFrames(2);
        _farm.Host.Release(_farm.FingerOver(4, 4));
        _farm.Host.RunFrames(2);
        Assert.DoesNotContain(_farm.Log, static line => line.Contains("Exception", StringComparison.Ordinal));
        _farm.Drag(2, 2, 4, 4);
        Assert.NotNull(_farm[4, 4]);

        var next = _farm.Plant("tomato", 1, 3, 3);
        _farm.Host.RunFrames();
        Assert.Equal(SortingLayers.Default, next.FindView<CropViewController>()!.visual.SortingLayer);
    }

    [Fact]
    public void LiftingAnotherFingerDropsTheItemWhereItsOwnFingerIs()
    {
        var tomato = _farm[3, 3];
        _farm.Hold(3, 3, 4, 4);
        _farm.Host.Press(_farm.PointOf(2, 2), pointer: 1);
        _farm.Host.RunFrames();
        _farm.Host.Release(_farm.PointOf(2, 2), pointer: 1);
        _farm.Host.RunFrames(3);
        Assert.Same(tomato, _farm[4, 4]);
    }

    /// <summary>How bright a tile and what stands on it are.</summary>
    private static float LightOf(Texture picture, Vector2 middle) =>
        Enumerable.Range(0, 120 * 120).Average(i =>
        {
            var color = picture.GetPixel((int)middle.X - 60 + (i % 120), (int)middle.Y - 60 + (i / 120));
            return (color.R + color.G + color.B) / 3;
        });
}

/// <summary>Compares points that are computed in different ways.</summary>
internal sealed class Near(float distance) : IEqualityComparer<Vector3>
{
    public bool Equals(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < distance;

    public int GetHashCode(Vector3 point) => 0;
}
