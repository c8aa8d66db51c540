using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests the zoom and the position of the camera.</summary>
public sealed class FarmCameraTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    private static float Size => Camera.Main.HalfHeight;

    public void Dispose() => _game.Dispose();

    /// <summary>Rows of land for sale count as well, because the player only buys land if they can see its price.</summary>
    [Theory]
    [InlineData(1280, 800, 0, 0, 1, 5)]
    [InlineData(1024, 768, 2, 1, 1, 5)]
    [InlineData(2560, 1080, 0, 2, 0, 6)]
    [InlineData(1920, 1080, 9, 3, 0, 6)]
    public void LandFillsTheFreeHeightOfAWideWindow(int width, int height, int columns, int rows, int firstRow, int lastRow)
    {
        BuyLand(columns, rows);
        Drawing.SetWindow(width, height);
        var firstPosition = _game.GetScreenPosition(_game.CenterColumn, firstRow);
        var lastPosition = _game.GetScreenPosition(_game.CenterColumn, lastRow);
        var tileHeight = _game.GetScreenPosition(_game.CenterColumn, 1).Y - _game.GetScreenPosition(_game.CenterColumn, 0).Y;
        Assert.InRange(firstPosition.Y - (tileHeight / 2) - InGameLayout.CoveredInsets.Bottom, 0, 60);
        Assert.InRange(Screen.Height - InGameLayout.CoveredInsets.Top - lastPosition.Y - (tileHeight / 2), 0, 60);
        Assert.Equal(Screen.Width / 2f, firstPosition.X, 1f);
    }

    [Fact]
    public void APortraitWindowShowsTheWholeBoard()
    {
        var initialView = (Size, Camera.Main.Object.Position);
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(3);
        Assert.True(Size < initialView.Size / 1.3f);

        Drawing.SetWindow(540, 960);
        _game.Host.Run(3);
        Assert.Equal(initialView, (Size, Camera.Main.Object.Position));

        BuyLand(columns: 1, rows: 3);
        _game.Host.Run(3);
        Assert.Equal(initialView, (Size, Camera.Main.Object.Position));
    }

    /// <summary>
    /// If the camera moved, a dropped item, the second tap for buying land or the highlight of a lesson would end up on the wrong tile.
    /// </summary>
    [Theory]
    [InlineData("finger")]
    [InlineData("window")]
    [InlineData("lesson")]
    [InlineData("offer")]
    public void TheCameraDoesNotMoveWhileThePlayerIsBusy(string activity)
    {
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(3);
        var initialSize = Size;
        _game.Player.softCurrency = 1000;
        var meadowPosition = _game.GetScreenPosition(_game.CenterColumn + 5, 3);
        BuyLand(columns: 0, rows: 3);
        switch (activity)
        {
            case "finger":
                _game.Host.Press(meadowPosition);
                break;
            case "window":
                _game.Menus.PresentMenu(MenuType.Settings);
                break;
            case "offer":
                _game.Tap(_game.CenterColumn + 2, 3);
                break;
            default:
                Array.ForEach(_game.Config.tutorials!, static lesson => lesson.isCompleted = lesson.id != Lessons.Harvest);
                Main.tutorialController = new TutorialController(_game.Config.tutorials!) { isEnabled = true };
                _game.RunUntil(static () => Main.tutorialController.isRunning);
                break;
        }

        _game.Host.Run(4);
        Assert.Equal(initialSize, Size);
        switch (activity)
        {
            case "finger":
                _game.Host.Release(meadowPosition);
                break;
            case "window":
                _game.Menus.Pop();
                break;
            case "offer":
                _game.Tap(_game.CenterColumn + 2, 3);
                break;
            default:
                Main.tutorialController = new TutorialController([]);
                break;
        }

        _game.Host.Run(4);
        Assert.True(Size > initialSize * 1.3f);
    }

    /// <summary>Whenever a menu closes, the HUD makes room for a banner or reclaims that room. The camera must not jump.</summary>
    [Fact]
    public void TheCameraMovesSmoothlyDuringMenusAndTouches()
    {
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(3);
        BuyLand(columns: 4, rows: 3);
        var size = Size;
        var position = Camera.Main.Object.Position;
        var steps = 0;
        Action[] actions =
        [
            () => _game.Menus.PresentMenu(MenuType.Settings),
            () => _game.Menus.Pop(),
            () => FarmCamera.ReserveBannerSpace(0.08f),
            () => _game.Host.Press(new Vector2(540, 1300)),
            () => _game.Host.Release(new Vector2(540, 1300)),
            () => { },
        ];
        foreach (var action in actions)
        {
            for (var remainingFrames = 90; remainingFrames > 0; remainingFrames--)
            {
                _game.Host.RunFrames();
                Assert.InRange(MathF.Abs(Size - size), 0, 0.06f);
                Assert.InRange(Vector3.Distance(position, Camera.Main.Object.Position), 0, 0.06f);

                steps += Size != size ? 1 : 0;
                size = Size;
                position = Camera.Main.Object.Position;
            }

            action();
        }

        _game.Host.Run(3);
        Assert.InRange(steps, 90, 400);
        size = Size;
        Drawing.SetWindow(1281, 800);
        Assert.Equal(size, Size, 0.001f);
    }

    [Fact]
    public void ResizingTheWindowRestoresThePositionOfAWideFarm()
    {
        BuyLand(columns: 20, rows: 3);
        Drawing.SetWindow(1280, 800);
        _game.Host.Run(3);
        var position = Camera.Main.Object.Position;
        for (var width = 1280; width >= 540; width -= 20)
        {
            Drawing.SetWindow(width, 800);
        }

        Drawing.SetWindow(1280, 800);
        Assert.Equal(position, Camera.Main.Object.Position);
    }

    /// <summary>Touches hit the visible tile at every zoom level, and the player can reach all land.</summary>
    [Theory]
    [InlineData(1, 1, false)]
    [InlineData(3, 2, false)]
    [InlineData(9, 3, true)]
    public void TouchesHitTheVisibleTile(int columns, int rows, bool isLarge)
    {
        BuyLand(columns, rows);
        Drawing.SetWindow(1024, 768);
        _game.Host.Run(3);
        var middle = _game.CenterColumn;
        var row = 3 - rows;
        var plant = _game[middle, 3]!;
        _game.Drag((middle, 3), (middle + 1, row));
        _game.Host.Run(1);
        Assert.Same(plant, _game[middle + 1, row]);

        plant.crop.data.fruitAmount = 1;
        _game.DragSickleTo(middle + 1, row);
        Assert.Equal(0, plant.crop.data.fruitAmount);

        var lastColumn = _game.CenterColumn + columns;
        Assert.Equal(isLarge, _game.GetScreenPosition(lastColumn, 3).X > Drawing.Window.Right);
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(0, -50)));
        _game.Host.Run(2);
        Assert.InRange(_game.GetScreenPosition(lastColumn, 3).X, Screen.Width / 2, Drawing.Window.Right - 60);

        if (isLarge)
        {
            _game.Host.Press(_game.GetScreenPosition(middle + 1, row));
            _game.Host.RunFrames(2);
            _game.Host.Move(new Vector2(Drawing.Window.X + 20, 900));
            _game.Host.Run(12);
            Assert.InRange(_game.GetScreenPosition(middle - columns, 3).X, Drawing.Window.X + 60, Screen.Width / 2);

            _game.Host.Release(_game.GetScreenPosition(middle - columns, 3));
            _game.Host.Run(1);
            Assert.Same(plant, _game[middle - columns, 3]);
        }
    }

    /// <summary>Marks the land as bought up to the given number of columns and rows from the centre.</summary>
    private void BuyLand(int columns, int rows)
    {
        var middle = _game.Config.grid.gridSize / 2;
        foreach (var tile in _game.Pool.GetGroup(GameMatcher.Tile).Entities)
        {
            var distance = tile.tile.position - middle;
            if (Math.Abs(distance.x) <= columns && Math.Abs(distance.y) <= rows)
            {
                tile.tile.data.isBought = true;
                GridUtils.UnlockNeighbours(tile);
            }
        }
    }
}
