using System.Numerics;
using Nexo;
using Nexo.Entities;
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
    [InlineData(4, 4, 4, 4)] // This tile is bought.
    [InlineData(1, 3, 3, 3)] // This tile is for sale.
    [InlineData(0, 6, 3, 3)] // This tile is not even for sale.
    public void AnItemReturnsIfItIsDroppedOnLandThatIsNotBought(int toX, int toY, int expectedX, int expectedY)
    {
        var tomato = _farm[3, 3];
        _farm.Audio.PlayedEffects.Clear();
        _farm.Drag(3, 3, toX, toY);
        Assert.Same(tomato, _farm[expectedX, expectedY]);
        Assert.Equal(["cropuprooted", "cropplanted"], _farm.Audio.PlayedEffects);
    }

    [Fact]
    public void DroppingAPlantOnAnEqualPlantMergesThem()
    {
        var targetPlant = _farm[2, 2]!;
        _farm.Drag(3, 3, 2, 2);
        Assert.Equal(3, targetPlant.crop.data.level);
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
        var nearUpperEdge = new Vector2(0, 70);
        _farm.Host.Drag(_farm.GetScreenPosition(1, row), _farm.GetScreenPosition(3, row) + nearUpperEdge);
        _farm.Host.Run(0.5);
        Assert.Null(_farm[1, row]);
        Assert.Equal(4, _farm[3, row]?.crop.data.level);
    }

    /// <summary>An item that is pushed aside moves to its new tile with an animation, during which it can be dragged again.</summary>
    [Fact]
    public void AnItemThatIsStillMovingCanBeDraggedAgain()
    {
        _farm.AddCrop("wheat", level: 3, x: 4, y: 4);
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
        _farm.AddCrop("wheat", level: 3, x: 4, y: 4);
        _farm.Host.Run(0.5);
        var imageBefore = _farm.Host.RenderImage();
        _farm.DragWithoutDropping(3, 3, 4, 2);
        _farm.Host.Run(0.5);
        var imageDuring = _farm.Host.RenderImage();

        // The dragged tomato can merge with the other tomato, but not with the wheat.
        var changeOfWheat = GetBrightnessChange(4, 4);
        var changeOfOtherTomato = GetBrightnessChange(2, 2);
        Assert.InRange(changeOfWheat, 0.93f, 1);
        Assert.InRange(changeOfOtherTomato, 1.15f, 2);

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
        var bakery = _farm.AddBuilding("bakery", x: 5, y: 5);
        StartCrafting();

        // During the drag, all other items are dimmed. The bread is finished then, which hides some parts of the bakery.
        _farm.DragWithoutDropping(3, 3, 4, 2);
        _farm.Host.Run(11);
        Assert.Null(bakery.building.data.activeRecipe);

        _farm.Host.Release(_farm.GetFingerPosition(4, 2));
        _farm.Host.RunFrames(2);
        StartCrafting();
        var parts = bakery.view.controller.sceneObject.GetAllInChildren<SpriteRenderer>();
        Assert.All(parts, static part => Assert.Equal(Color.White, part.Color));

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
        var draggedPlant = _farm[3, 3]!;
        var plantBelow = _farm[2, 2];
        _farm.DragWithoutDropping(3, 3, 2, 2);
        _farm.Host.PauseFor(TimeSpan.FromSeconds(1));
        _farm.Host.Run(0.3);
        Assert.Equal(draggedPlant, _farm[3, 3]);
        Assert.Equal(plantBelow, _farm[2, 2]);
        Assert.Equal(draggedPlant.position.value, draggedPlant.view.controller.position);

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
        var pond = _farm.AddDecoration("pond", x: 0, y: 4);
        _farm.Host.RunFrames();
        DragLargeItem(pond, targetColumn: 4, targetRow: 1);
        Assert.Same(pond, _farm[4, 1]);
        Assert.Same(pond, _farm[5, 2]);
    }

    /// <summary>The player rarely drops a large building exactly on another one, so a partial overlap is enough.</summary>
    /// <param name="targetColumn">The column to which the lower-left corner is dragged. The other building begins in column 4.</param>
    /// <param name="targetRow">The row to which the lower-left corner is dragged. The other building begins in row 3.</param>
    [Theory]
    [InlineData("bakery", 3.3f, 3, "merged")]
    [InlineData("bakery", 4.7f, 2.3f, "merged")]
    [InlineData("bakery", 2, 3, "moved")]
    [InlineData("pond", 3.3f, 3, "exchanged")]
    [InlineData("pond", 4.7f, 2.3f, "exchanged")]
    [InlineData("pond", 2, 3, "moved")]
    public void ABuildingMergesOrSwapsWithTheBuildingBelowIt(string otherId, float targetColumn, float targetRow, string expectedOutcome)
    {
        _farm.BuyAllTiles();
        var draggedBakery = _farm.AddBuilding("bakery", x: 0, y: 4);
        var otherItem = otherId == "pond" ? _farm.AddDecoration(otherId, x: 4, y: 3) : _farm.AddBuilding(otherId, x: 4, y: 3);
        _farm.Host.RunFrames();
        DragLargeItem(draggedBakery, targetColumn, targetRow);
        Assert.Equal(expectedOutcome, GetOutcome());

        string GetOutcome()
        {
            if (!draggedBakery.IsEnabled)
            {
                return "merged";
            }

            var isExchanged = _farm[4, 3] == draggedBakery && _farm[0, 4] == otherItem;
            return isExchanged ? "exchanged" : "moved";
        }
    }

    /// <summary>Drags an item of two by two tiles, so that its lower-left corner is at the given column and row.</summary>
    private void DragLargeItem(Entity item, float targetColumn, float targetRow)
    {
        const int TileSize = 2;
        const float DistanceAboveFinger = 0.75f;
        var origin = item.gridElement.origin;
        var center = item.view.controller.position;
        var target = new Vector2(
            center.X + (TileSize * (targetColumn - origin.x)),
            center.Y + (TileSize * (targetRow - origin.y)) - DistanceAboveFinger);
        _farm.Host.Drag(_farm.GetScreenPosition(origin.x, origin.y), Camera.Main.WorldToScreen(target));
        _farm.Host.RunFrames();
    }

    /// <summary>
    /// The player drags the tomato on (3, 3). During the first lesson, it cannot be moved. During the second lesson, it can only be merged
    /// with the tomato on (2, 2).
    /// </summary>
    [Theory]
    [InlineData(0, 4, 4, "3,3")]
    [InlineData(1, 4, 4, "3,3")]
    [InlineData(1, 2, 2, "merged")]
    [InlineData(2, 4, 4, "4,4")]
    public void TheFirstLessonsRestrictWherePlantsCanBeMoved(int completedLessonCount, int toX, int toY, string expectedOutcome)
    {
        _farm.CompleteLessons(completedLessonCount);
        var tomato = _farm[3, 3]!;
        _farm.Drag(3, 3, toX, toY);
        Assert.Equal(expectedOutcome, tomato.IsEnabled ? $"{tomato.gridElement.origin.x},{tomato.gridElement.origin.y}" : "merged");
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void ATapOpensThePanelOnlyAfterTheFirstLessons(int completedLessonCount, bool isPanelOpen)
    {
        _farm.CompleteLessons(completedLessonCount);
        _farm.Tap(3, 3);
        Assert.Equal(isPanelOpen ? _farm[3, 3] : null, UiUtils.Crop.GetCurrentCrop());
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

        // Other items can still be dragged, and a new item is drawn behind dragged ones.
        _farm.Drag(2, 2, 4, 4);
        Assert.NotNull(_farm[4, 4]);

        var newPlant = _farm.AddCrop("tomato", level: 1, x: 3, y: 3);
        _farm.Host.RunFrames();
        Assert.Equal(SortingLayers.Default, newPlant.FindView<CropViewController>()!.visual.SortingLayer);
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
    private static float GetBrightness(Texture image, Vector2 center)
    {
        const int TileSize = 120;
        var left = (int)center.X - (TileSize / 2);
        var bottom = (int)center.Y - (TileSize / 2);
        return Enumerable.Range(0, TileSize * TileSize).Average(i =>
        {
            var color = image.GetPixel(left + (i % TileSize), bottom + (i / TileSize));
            return (color.R + color.G + color.B) / 3;
        });
    }
}

/// <summary>Compares points with a tolerance, because they are computed in different ways.</summary>
internal sealed class PointComparer(float tolerance) : IEqualityComparer<Vector3>
{
    public bool Equals(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < tolerance;

    public int GetHashCode(Vector3 point) => 0;
}
