using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests the components that handle touches without an <see cref="InputController"/>.</summary>
public sealed class StandaloneInputTests : IDisposable
{
    /// <summary>
    /// A farm of 11 × 7 tiles. Its nine bought tiles begin at (4, 2), and there is a tomato on (5, 3). The adjacent land is for sale, for
    /// example (5, 5).
    /// </summary>
    private readonly RunningFarm _farm = new(static config => config.grid.gridSize = new IntVector2(11, 7));

    public StandaloneInputTests()
    {
        _farm.CompleteLessons();
        _farm.GameModule.Get<InputController>()!.Remove();
        _farm.Host.RunFrames();
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void OneComponentMovesItemsSelectsLandAndScrolls()
    {
        StartInput();
        var tomato = _farm[5, 3];
        _farm.Drag(5, 3, 6, 4);
        Assert.Same(tomato, _farm[6, 4]);

        _farm.Tap(5, 5);
        Assert.True(_farm.Pool.grid.tiles[5, 5].tile.data.isSelected);

        _farm.Host.Drag(new Vector2(900, 1500), new Vector2(500, 1500));
        Assert.True(Camera.Main.Object.Position.X > 3);
    }

    /// <summary>
    /// The player drags the tomato on (5, 3). During the second lesson, plants can only be moved to two tiles in the middle of the board.
    /// </summary>
    [Theory]
    [InlineData(0, 6, 2, 5, 3)]
    [InlineData(1, 6, 2, 6, 2)]
    [InlineData(1, 6, 4, 5, 3)]
    [InlineData(2, 6, 4, 6, 4)]
    public void TheFirstLessonsRestrictWherePlantsCanBeMoved(
        int completedLessonCount, int targetX, int targetY, int expectedX, int expectedY)
    {
        StartInput();
        _farm.CompleteLessons(completedLessonCount);
        var tomato = _farm[5, 3];
        _farm.Drag(5, 3, targetX, targetY);
        Assert.Same(tomato, _farm[expectedX, expectedY]);
    }

    [Fact]
    public void PausingTheGameReturnsTheDraggedItem()
    {
        var input = StartInput();
        var tomato = _farm[5, 3]!;
        _farm.DragWithoutDropping(5, 3, 6, 4);
        Assert.True(tomato.isSelected);

        input.HandleApplicationPause(isPaused: true);
        _farm.Host.Release(_farm.GetFingerPosition(6, 4));
        _farm.Host.RunFrames(2);
        Assert.Equal(tomato, _farm[5, 3]);
        Assert.False(tomato.isSelected);
    }

    [Fact]
    public void ATapHarvestsOnlyWhileTheHarvesterIsInUse()
    {
        var harvester = _farm.GameModule.Add(new HarvestController { indicator = SceneObject.Create("harvester") });
        _farm.AddCrop("wheat", level: 3, x: 4, y: 3, fruitAmount: 2);
        _farm.Tap(4, 3);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("wheat"));

        _farm.Pool.ReplaceInputStatus(InputStatus.HARVESTER);
        _farm.Tap(4, 3);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("wheat"));
        Assert.Equal(InputStatus.GRID_SELECTING, _farm.Pool.inputStatus.status);
        Assert.False(harvester.indicator.ActiveSelf);
    }

    private GridInputController StartInput()
    {
        var input = _farm.GameModule.Add<GridInputController>();
        _farm.Host.RunFrames();
        return input;
    }
}
