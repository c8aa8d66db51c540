using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests how the player moves and merges items by dragging them.</summary>
public sealed class DraggingTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DraggingTests() => _farm.CompleteLessons();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(4, 4, 4, 4)]
    [InlineData(1, 3, 3, 3)]
    [InlineData(0, 6, 3, 3)]
    public void AnItemReturnsIfItIsDroppedOnLandThatIsNotBought(int toX, int toY, int endX, int endY)
    {
        var tomato = _farm[3, 3];
        _farm.Audio.PlayedEffects.Clear();
        _farm.Drag(3, 3, toX, toY);
        Assert.Same(tomato, _farm[endX, endY]);
        Assert.Equal(["cropuprooted", "cropplanted"], _farm.Audio.PlayedEffects);
    }

    [Fact]
    public void DroppingAPlantOnAnEqualPlantMergesThem()
    {
        var stays = _farm[2, 2]!;
        _farm.Drag(3, 3, 2, 2);
        Assert.Equal(3, stays.crop.data.level);
        Assert.Null(_farm[3, 3]);
    }

    /// <summary>
    /// The dragged item is above the finger, over the next row or even outside the farm, while the finger is still on the other plant.
    /// </summary>
    [Theory]
    [InlineData(4)]
    [InlineData(6)]
    public void PlantsMergeIfTheFingerIsOnTheOtherPlant(int row)
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("wheat", level: 3, 1, row);
        _farm.AddCrop("wheat", level: 3, 3, row);
        _farm.Host.Run(0.5);
        var offset = new Vector2(0, 70);
        _farm.Host.Drag(_farm.GetScreenPosition(1, row), _farm.GetScreenPosition(3, row) + offset);
        _farm.Host.Run(0.5);
        Assert.Null(_farm[1, row]);
        Assert.Equal(4, _farm[3, row]?.crop.data.level);
    }

    /// <summary>An item that makes space moves to its new position with an animation, during which it can be dragged again.</summary>
    [Fact]
    public void AnItemThatIsStillMovingCanBeDraggedAgain()
    {
        _farm.AddCrop("wheat", level: 3, 4, 4);
        _farm.Host.Run(0.5);
        var tomato = _farm[3, 3]!;
        DragQuickly(4, 4, 3, 3);
        Assert.Same(tomato, _farm[4, 4]);

        DragQuickly(4, 4, 4, 2);
        _farm.Host.Run(0.5);
        Assert.Same(tomato, _farm[4, 2]);
        Assert.Equal(_farm.Pool.grid.tiles[4, 2].position.value, tomato.view.controller.position, new PointComparer(0.001f));

        void DragQuickly(int fromX, int fromY, int toX, int toY)
        {
            _farm.Host.Press(_farm.GetScreenPosition(fromX, fromY));
            _farm.Host.RunFrames();
            _farm.Host.Release(_farm.GetFingerPosition(toX, toY));
            _farm.Host.RunFrames();
        }
    }

    [Fact]
    public void ADraggedItemIsAboveTheFingerAndItsTargetIsMarked()
    {
        var tomato = _farm[3, 3]!.view.controller.sceneObject;
        _farm.DragWithoutDropping(3, 3, 4, 2);
        Assert.Equal(_farm.Pool.grid.tiles[4, 2].position.value, tomato.Position, new PointComparer(0.001f));

        var marker = SceneObject.Find("world/cell")!;
        Assert.Equal(tomato.Position, marker.Position, new PointComparer(0.001f));

        _farm.Host.Release(_farm.GetFingerPosition(4, 2));
        _farm.Host.RunFrames();
        Assert.False(marker.ActiveInHierarchy);
    }

    [Fact]
    public void MatchingItemsAreHighlightedDuringADrag()
    {
        _farm.AddCrop("wheat", level: 3, 4, 4);
        _farm.Host.Run(0.5);
        var imageBefore = _farm.Host.RenderImage();
        _farm.DragWithoutDropping(3, 3, 4, 2);
        _farm.Host.Run(0.5);
        var imageDuring = _farm.Host.RenderImage();
        Assert.InRange(GetBrightnessChange(4, 4), 0.93f, 1);
        Assert.InRange(GetBrightnessChange(2, 2), 1.15f, 2);

        float GetBrightnessChange(int x, int y)
        {
            var position = _farm.GetScreenPosition(x, y);
            return GetBrightness(imageDuring, position) / GetBrightness(imageBefore, position);
        }
    }

    [Fact]
    public void HiddenPartsRegainTheirColorsAfterADrag()
    {
        _farm.BuyAllTiles();
        var bakery = _farm.AddBuilding("bakery", 5, 5);
        StartCrafting();
        _farm.DragWithoutDropping(3, 3, 4, 2);
        _farm.Host.Run(11);
        Assert.Null(bakery.building.data.activeRecipe);

        _farm.Host.Release(_farm.GetFingerPosition(4, 2));
        _farm.Host.RunFrames(2);
        StartCrafting();
        Assert.All(bakery.view.controller.sceneObject.GetAllInChildren<SpriteRenderer>(), static part => Assert.Equal(Color.White, part.Color));

        void StartCrafting()
        {
            bakery.building.data.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
            bakery.building.data.activeAmount = 1;
            _farm.Host.RunFrames(2);
        }
    }

    [Fact]
    public void PausingTheGameCancelsDragsAndTaps()
    {
        var held = _farm[3, 3]!;
        var other = _farm[2, 2];
        _farm.DragWithoutDropping(3, 3, 2, 2);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(1));
        _farm.Host.Run(0.3);
        Assert.Equal(held, _farm[3, 3]);
        Assert.Equal(other, _farm[2, 2]);
        Assert.Equal(held.position.value, held.view.controller.position);

        _farm.Host.Press(_farm.GetScreenPosition(3, 3));
        _farm.Host.RunFrames(3);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(1));
        Assert.Null(UiUtils.Crop.GetCurrentCrop());
    }

    /// <summary>A building of two by two tiles is held at its centre and placed by its lower-left corner.</summary>
    [Fact]
    public void ALargeItemOccupiesTheTilesBelowIt()
    {
        _farm.BuyAllTiles();
        var pond = _farm.AddDecoration("pond", 0, 4);
        _farm.Host.RunFrames();
        var middle = pond.view.controller.position;
        _farm.Host.Drag(_farm.GetScreenPosition(0, 4), Camera.Main.WorldToScreen(new Vector2(middle.X + 8, middle.Y - 6 - 0.75f)));
        _farm.Host.RunFrames();
        Assert.All([_farm[4, 1], _farm[5, 2]], covered => Assert.Same(pond, covered));
    }

    /// <summary>Buildings are large, so the player rarely hits the centre. They can still be placed beside each other.</summary>
    [Theory]
    [InlineData("bakery", 3.3f, 3, "merged")]
    [InlineData("bakery", 4.7f, 2.3f, "merged")]
    [InlineData("bakery", 2, 3, "moved")]
    [InlineData("pond", 3.3f, 3, "exchanged")]
    [InlineData("pond", 4.7f, 2.3f, "exchanged")]
    [InlineData("pond", 2, 3, "moved")]
    public void ABuildingMergesOrSwapsWithTheBuildingBelowIt(string kind, float x, float y, string expected)
    {
        _farm.BuyAllTiles();
        var dragged = _farm.AddBuilding("bakery", 0, 4);
        var other = kind == "pond" ? _farm.AddDecoration(kind, 4, 3) : _farm.AddBuilding(kind, 4, 3);
        _farm.Host.RunFrames();
        var middle = dragged.view.controller.position;
        _farm.Host.Drag(_farm.GetScreenPosition(0, 4), Camera.Main.WorldToScreen(new Vector2(middle.X + (2 * x), middle.Y + (2 * (y - 4)) - 0.75f)));
        _farm.Host.RunFrames();
        Assert.Equal(expected, GetOutcome());

        string GetOutcome()
        {
            if (!dragged.IsEnabled)
            {
                return "merged";
            }

            var isExchanged = _farm[4, 3] == dragged && _farm[0, 4] == other;
            return isExchanged ? "exchanged" : "moved";
        }
    }

    [Theory]
    [InlineData(0, 4, 4, "3,3")]
    [InlineData(1, 4, 4, "3,3")]
    [InlineData(1, 2, 2, "merged")]
    [InlineData(2, 4, 4, "4,4")]
    public void TheFirstLessonsRestrictWherePlantsCanBeMoved(int lessons, int toX, int toY, string expected)
    {
        _farm.CompleteLessons(lessons);
        var tomato = _farm[3, 3]!;
        _farm.Drag(3, 3, toX, toY);
        Assert.Equal(expected, tomato.IsEnabled ? $"{tomato.gridElement.origin.x},{tomato.gridElement.origin.y}" : "merged");
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void ATapOpensThePanelOnlyAfterTheFirstLessons(int lessons, bool opens)
    {
        _farm.CompleteLessons(lessons);
        _farm.Tap(3, 3);
        Assert.Equal(opens ? _farm[3, 3] : null, UiUtils.Crop.GetCurrentCrop());
        Assert.DoesNotContain("cropuprooted", _farm.Audio.PlayedEffects);
    }

    /// <summary>If the item were not returned, it would float above the farm, and the game would never be saved again.</summary>
    [Fact]
    public void DisablingInputReturnsTheDraggedItem()
    {
        var tomato = _farm[3, 3]!;
        _farm.DragWithoutDropping(3, 3, 4, 4);
        _farm.GameModule.Get<InputController>()!.gridDraggingController.isEnabled = false;
        _farm.Host.Run(0.5);
        Assert.False(tomato.isSelected);
        Assert.Same(tomato, _farm[3, 3]);
        Assert.Equal(tomato.position.value, tomato.view.controller.sceneObject.Position);

        _farm.Host.Release(_farm.GetFingerPosition(4, 4));
        _farm.Host.RunFrames(2);
        Assert.Same(tomato, _farm[3, 3]);
    }

    [Fact]
    public void AnItemCanBeSoldDuringADrag()
    {
        var tomato = _farm[3, 3]!;
        _farm.DragWithoutDropping(3, 3, 4, 4);
        BoardItems.Remove(tomato);
        _farm.Host.RunFrames(2);
        _farm.Host.Release(_farm.GetFingerPosition(4, 4));
        _farm.Host.RunFrames(2);
        Assert.DoesNotContain(_farm.Log, static line => line.Contains("Exception", StringComparison.Ordinal));

        _farm.Drag(2, 2, 4, 4);
        Assert.NotNull(_farm[4, 4]);

        var next = _farm.AddCrop("tomato", level: 1, 3, 3);
        _farm.Host.RunFrames();
        Assert.Equal(SortingLayers.Default, next.FindView<CropViewController>()!.visual.SortingLayer);
    }

    [Fact]
    public void LiftingAnotherFingerDropsTheItemAtItsOwnFinger()
    {
        var tomato = _farm[3, 3];
        _farm.DragWithoutDropping(3, 3, 4, 4);
        _farm.Host.Press(_farm.GetScreenPosition(2, 2), pointer: 1);
        _farm.Host.RunFrames();
        _farm.Host.Release(_farm.GetScreenPosition(2, 2), pointer: 1);
        _farm.Host.RunFrames(3);
        Assert.Same(tomato, _farm[4, 4]);
    }

    /// <summary>Returns the average brightness of a tile and the item on it.</summary>
    private static float GetBrightness(Texture image, Vector2 center) =>
        Enumerable.Range(0, 120 * 120).Average(i =>
        {
            var color = image.GetPixel((int)center.X - 60 + (i % 120), (int)center.Y - 60 + (i / 120));
            return (color.R + color.G + color.B) / 3;
        });
}

/// <summary>Compares points with a tolerance, because they are computed in different ways.</summary>
internal sealed class PointComparer(float tolerance) : IEqualityComparer<Vector3>
{
    public bool Equals(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < tolerance;

    public int GetHashCode(Vector3 point) => 0;
}
