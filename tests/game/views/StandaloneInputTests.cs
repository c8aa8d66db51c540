using System.Numerics;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>The components that answer to touches without the usual input controller.</summary>
public sealed class StandaloneInputTests : IDisposable
{
    private readonly PlayedFarm _farm = new(static config => config.grid.gridSize = new IntVector2(11, 7));

    public StandaloneInputTests()
    {
        _farm.FinishLessons();
        _farm.Module.Get<InputController>()!.Remove();
        _farm.Host.Frame();
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void OneComponentMovesItemsOffersLandAndPansTheView()
    {
        _farm.Module.Add<GridInputController>();
        var tomato = _farm[5, 3];
        _farm.Drag(5, 3, 6, 4);
        Assert.Same(tomato, _farm[6, 4]);

        _farm.Tap(5, 5);
        Assert.True(_farm.Pool.grid.tiles[5, 5].tile.data.isSelected);

        _farm.Host.Drag(new Vector2(900, 1500), new Vector2(500, 1500));
        Assert.True(Camera.Main.Object.Position.X > 3);
    }

    [Fact]
    public void TheHarvesterFollowsTheFingerWhileItIsInUse()
    {
        var tool = _farm.Module.Add(new HarvestController { indicator = SceneObject.Create("tool") });
        _farm.Plant("wheat", 3, 4, 3, fruit: 2);
        _farm.Tap(4, 3);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("wheat"));

        _farm.Pool.ReplaceInputStatus(InputStatus.HARVESTER);
        _farm.Tap(4, 3);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("wheat"));
        Assert.Equal((InputStatus.GRID_SELECTING, false), (_farm.Pool.inputStatus.status, tool.indicator.ActiveSelf));
    }
}
