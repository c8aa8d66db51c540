using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests the zoom and the position of the camera.</summary>
public sealed class FarmCameraTests : IDisposable
{
    private const int CenterRow = 3;
    private readonly HeadlessGame _game = new();

    private static float Size => Camera.Main.HalfHeight;

    public void Dispose() => _game.Dispose();

    /// <summary>Rows of land for sale count as well, because the player only buys land if they can see its price.</summary>
    /// <param name="firstRow">The lowest row that contains land that is bought or for sale.</param>
    /// <param name="lastRow">The highest row that contains land that is bought or for sale.</param>
    [Theory]
    [InlineData(1280, 800, 0, 0, 1, 5)]
    [InlineData(1024, 768, 2, 1, 1, 5)]
    [InlineData(2560, 1080, 0, 2, 0, 6)]
    [InlineData(1920, 1080, 9, 3, 0, 6)]
    public void LandFillsTheFreeHeightOfAWideWindow(
        int width, int height, int columnsFromCenter, int rowsFromCenter, int firstRow, int lastRow)
    {
        BuyLand(columnsFromCenter, rowsFromCenter);
        Rendering.SetWindow(width, height);
        var firstPosition = _game.GetScreenPosition(_game.CenterColumn, firstRow);
        var lastPosition = _game.GetScreenPosition(_game.CenterColumn, lastRow);
        var tileHeight = _game.GetScreenPosition(_game.CenterColumn, 1).Y - _game.GetScreenPosition(_game.CenterColumn, 0).Y;

        // The HUD covers the window above and below the farm.
        var spaceBelow = firstPosition.Y - (tileHeight / 2) - InGameLayout.CoveredInsets.Bottom;
        var spaceAbove = Screen.Height - InGameLayout.CoveredInsets.Top - lastPosition.Y - (tileHeight / 2);
        Assert.InRange(spaceBelow, 0, 60);
        Assert.InRange(spaceAbove, 0, 60);
        Assert.Equal(Screen.Width / 2f, firstPosition.X, 1f);
    }

    [Fact]
    public void APortraitWindowShowsTheWholeBoard()
    {
        var initialView = (Size, Camera.Main.Object.Position);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(3);

        // In a wide window, the camera shows only the land that is bought or for sale.
        Assert.True(Size < initialView.Size / 1.3f);

        Rendering.SetWindow(540, 960);
        _game.Host.Run(3);
        Assert.Equal(initialView, (Size, Camera.Main.Object.Position));

        BuyLand(columnsFromCenter: 1, rowsFromCenter: 3);
        _game.Host.Run(3);
        Assert.Equal(initialView, (Size, Camera.Main.Object.Position));
    }

    /// <summary>
    /// If the camera moved, a dropped item, the second tap for buying land or the highlight of a lesson would end up on the wrong tile.
    /// </summary>
    [Theory]
    [InlineData("touch")]
    [InlineData("menu")]
    [InlineData("selected land")]
    [InlineData("lesson")]
    public void TheCameraDoesNotMoveWhileThePlayerIsBusy(string activity)
    {
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(3);
        var initialSize = Size;
        _game.Player.softCurrency = 1000;
        var meadowPosition = _game.GetScreenPosition(_game.CenterColumn + 5, CenterRow);
        BuyLand(columnsFromCenter: 0, rowsFromCenter: 3);
        var endActivity = StartActivity(activity, meadowPosition);
        _game.Host.Run(4);
        Assert.Equal(initialSize, Size);

        // The new land is higher, so the camera zooms out to show all of it.
        endActivity();
        _game.Host.Run(4);
        Assert.True(Size > initialSize * 1.3f);
    }

    /// <summary>Whenever a menu closes, the HUD makes room for a banner or reclaims that room. The camera must not jump.</summary>
    [Fact]
    public void TheCameraMovesSmoothlyDuringMenusAndTouches()
    {
        const float MaxChangePerFrame = 0.06f;
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(3);
        BuyLand(columnsFromCenter: 4, rowsFromCenter: 3);
        var touchedPosition = new Vector2(540, 1300);
        var previousSize = Size;
        var previousPosition = Camera.Main.Object.Position;
        var zoomingFrameCount = 0;
        Action[] actions =
        [
            () => _game.Menus.PresentMenu(MenuType.Settings),
            () => _game.Menus.Pop(),
            () => FarmCamera.ReserveBannerSpace(0.08f),
            () => _game.Host.Press(touchedPosition),
            () => _game.Host.Release(touchedPosition),

            // The camera is checked before each action, so the last one does nothing.
            () => { },
        ];
        foreach (var action in actions)
        {
            for (var remainingFrames = 90; remainingFrames > 0; remainingFrames--)
            {
                _game.Host.RunFrames();
                Assert.InRange(MathF.Abs(Size - previousSize), 0, MaxChangePerFrame);
                Assert.InRange(Vector3.Distance(previousPosition, Camera.Main.Object.Position), 0, MaxChangePerFrame);

                zoomingFrameCount += Size != previousSize ? 1 : 0;
                previousSize = Size;
                previousPosition = Camera.Main.Object.Position;
            }

            action();
        }

        // The camera was zooming for a while, but not all the time.
        Assert.InRange(zoomingFrameCount, 90, 400);
    }

    [Fact]
    public void ASmallChangeOfTheWindowHardlyChangesTheZoom()
    {
        BuyLand(columnsFromCenter: 4, rowsFromCenter: 3);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(6);
        var initialSize = Size;
        Rendering.SetWindow(1281, 800);
        Assert.Equal(initialSize, Size, 0.001f);
    }

    [Fact]
    public void ResizingTheWindowRestoresThePositionOfAWideFarm()
    {
        BuyLand(columnsFromCenter: 20, rowsFromCenter: 3);
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(3);
        var position = Camera.Main.Object.Position;
        for (var width = 1280; width >= 540; width -= 20)
        {
            Rendering.SetWindow(width, 800);
        }

        Rendering.SetWindow(1280, 800);
        Assert.Equal(position, Camera.Main.Object.Position);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 2)]
    [InlineData(9, 3)]
    public void TouchesHitTheVisibleTileAtEveryZoomLevel(int columnsFromCenter, int rowsFromCenter)
    {
        ShowFarmInWideWindow(columnsFromCenter, rowsFromCenter);
        var column = _game.CenterColumn + 1;
        var row = CenterRow - rowsFromCenter;
        var plant = _game[_game.CenterColumn, CenterRow]!;
        _game.Drag((_game.CenterColumn, CenterRow), (column, row));
        _game.Host.Run(1);
        Assert.Same(plant, _game[column, row]);

        plant.crop.data.fruitAmount = 1;
        _game.DragSickleTo(column, row);
        Assert.Equal(0, plant.crop.data.fruitAmount);
    }

    [Theory]
    [InlineData(1, 1, false)]
    [InlineData(3, 2, false)]
    [InlineData(9, 3, true)]
    public void TheLastColumnCanBeReachedByScrolling(int columnsFromCenter, int rowsFromCenter, bool isWiderThanWindow)
    {
        ShowFarmInWideWindow(columnsFromCenter, rowsFromCenter);
        var lastColumn = _game.CenterColumn + columnsFromCenter;
        Assert.Equal(isWiderThanWindow, _game.GetScreenPosition(lastColumn, CenterRow).X > Rendering.Window.Right);

        ScrollToTheRight();
        Assert.InRange(_game.GetScreenPosition(lastColumn, CenterRow).X, Screen.Width / 2, Rendering.Window.Right - 60);
    }

    /// <summary>The farm scrolls while the player holds a plant at the edge of the window.</summary>
    [Fact]
    public void APlantCanBeDraggedToTheOtherEndOfAWideFarm()
    {
        const int ColumnsFromCenter = 9;
        ShowFarmInWideWindow(ColumnsFromCenter, rowsFromCenter: 3);
        ScrollToTheRight();
        var plant = _game.AddCrop("tomato", level: 2, _game.CenterColumn + 1, y: 0);
        _game.Host.RunFrames(2);
        _game.Host.Press(_game.GetScreenPosition(_game.CenterColumn + 1, 0));
        _game.Host.RunFrames(2);
        var leftEdge = new Vector2(Rendering.Window.X + 20, 900);
        _game.Host.Move(leftEdge);
        _game.Host.Run(12);
        var firstColumn = _game.CenterColumn - ColumnsFromCenter;
        Assert.InRange(_game.GetScreenPosition(firstColumn, CenterRow).X, Rendering.Window.X + 60, Screen.Width / 2);

        _game.Host.Release(_game.GetScreenPosition(firstColumn, CenterRow));
        _game.Host.Run(1);
        Assert.Same(plant, _game[firstColumn, CenterRow]);
    }

    private void ShowFarmInWideWindow(int columnsFromCenter, int rowsFromCenter)
    {
        BuyLand(columnsFromCenter, rowsFromCenter);
        Rendering.SetWindow(1024, 768);
        _game.Host.Run(3);
    }

    private void ScrollToTheRight()
    {
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(0, -50)));
        _game.Host.Run(2);
    }

    /// <summary>Starts an activity that keeps the player busy. Returns the action that ends it.</summary>
    private Action StartActivity(string activity, Vector2 meadowPosition)
    {
        switch (activity)
        {
            case "touch":
                _game.Host.Press(meadowPosition);
                return () => _game.Host.Release(meadowPosition);
            case "menu":
                _game.Menus.PresentMenu(MenuType.Settings);
                return () => _game.Menus.Pop();
            case "selected land":
                // The second tap buys the land.
                _game.Tap(_game.CenterColumn + 2, CenterRow);
                return () => _game.Tap(_game.CenterColumn + 2, CenterRow);
            default:
                Array.ForEach(_game.Config.tutorials!, static lesson => lesson.isCompleted = lesson.id != Lessons.Harvest);
                Main.tutorialController = new TutorialController(_game.Config.tutorials!) { isEnabled = true };
                _game.RunUntil(static () => Main.tutorialController.isRunning);
                return static () => Main.tutorialController = new TutorialController([]);
        }
    }

    /// <summary>Marks the land as bought up to the given number of columns and rows from the centre.</summary>
    private void BuyLand(int columnsFromCenter, int rowsFromCenter)
    {
        var centerCell = _game.Config.grid.gridSize / 2;
        foreach (var tile in _game.Pool.GetGroup(GameMatcher.Tile).Entities)
        {
            var distance = tile.tile.position - centerCell;
            if (Math.Abs(distance.x) <= columnsFromCenter && Math.Abs(distance.y) <= rowsFromCenter)
            {
                tile.tile.data.isBought = true;
                GridUtils.UnlockNeighbours(tile);
            }
        }
    }
}
