using System.Numerics;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests buying tiles, finding free positions, and buying and selling decorations.</summary>
public sealed class BoardTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void BuyingATileUnlocksItsNeighbours()
    {
        var tiles = _farm.Pool.grid.tiles;
        _farm.Player.softCurrency = 150;
        GridUtils.PurchaseTile(tiles[1, 3]);
        Assert.Equal(50, _farm.Player.softCurrency);
        Assert.True(tiles[1, 3].tile.data.isBought);
        Assert.True(tiles[0, 3].tile.data is { isUnlocked: true, isBought: false });

        GridUtils.PurchaseTile(tiles[1, 3]);
        GridUtils.PurchaseTile(tiles[0, 0]);
        GridUtils.PurchaseTile(tiles[0, 3]);
        Assert.Equal(50, _farm.Player.softCurrency);

        _farm.Player.softCurrency = 600;
        GridUtils.PurchaseTile(tiles[0, 0]);
        Assert.False(tiles[0, 0].tile.data.isBought);

        _farm.Player.softCurrency = 200;
        GridUtils.PurchaseTile(tiles[0, 3]);
        Assert.Equal(0, _farm.Player.softCurrency);
        Assert.True(tiles[0, 3].tile.data.isBought);
    }

    [Fact]
    public void TheBoardIsPositionedAroundItsCenter()
    {
        var config = new GridConfigComponent
        {
            gridSize = new IntVector2(4, 3),
            tileSize = new Vector2(2, 1),
            spacing = new Vector2(0.5f, 0),
            gridCenter = new Vector2(10, -1),
        };
        Assert.Equal(9.5f, GridUtils.GetBoardWidth(config));
        Assert.Equal(3f, GridUtils.GetBoardHeight(config));
        Assert.Equal(new Vector3(-3.75f, -1, 0), GridUtils.GetLocalGridPosition(config, IntVector2.zero));
        Assert.Equal(new Vector3(10, -1, 0), GridUtils.GetWorldCenterOfNodes(config, IntVector2.zero, config.gridSize));
        Assert.Equal(new Vector3(12.5f, -0.5f, 0), GridUtils.GetWorldCenterOfNodes(config, new IntVector2(2, 1), new IntVector2(2, 2)));
    }

    [Fact]
    public void EveryFreePositionForASizeIsFound()
    {
        var board = _farm.Pool.gridEntity!;
        HashSet<IntVector2> FindPositions() => [.. Enumerable.Range(0, 50).Select(_ => GridUtils.GetRandomEmptyTileWithSize(board, IntVector2.one * 2))];
        Assert.Equal([new IntVector2(-1, -1)], FindPositions());

        _farm.Drop(_farm[3, 3]!, 4, 2);
        Assert.Equivalent(new[] { new IntVector2(2, 3), new IntVector2(3, 3) }, FindPositions(), strict: true);
    }

    [Fact]
    public void LargeItemsLeaveSpaceForEachOther()
    {
        for (var x = 4; x <= 5; x++)
        {
            for (var y = 0; y < 6; y++)
            {
                _farm.Pool.grid.tiles[x, y].tile.data.isBought = true;
                if (_farm[x, y] is { } item)
                {
                    BoardItems.Remove(item);
                }
            }
        }

        for (var i = 0; i < 3; i++)
        {
            var size = IntVector2.one * 2;
            var item = BoardItems.CreateAtRandomPosition(_farm.Pool, size, cell => GridUtils.CreateItem(_farm.Pool, "Building", cell, size));
            Assert.NotNull(item);
        }
    }

    [Fact]
    public void DecorationsCanBeBoughtAndSold()
    {
        _farm.Player.softCurrency = 110;
        Assert.True(DecorationUtils.BuyDecoration("gnome"));
        Assert.False(DecorationUtils.BuyDecoration("pond"));
        Assert.Equal(80, _farm.Player.softCurrency);

        var gnome = _farm.Pool.GetGroup(GameMatcher.Decoration).SingleEntity!;
        var cell = gnome.gridElement.origin;
        UiUtils.Decoration.SetCurrentDecoration(gnome);
        DecorationUtils.SellDecoration(gnome);
        DecorationUtils.SellDecoration(gnome);
        Assert.Equal(90, _farm.Player.softCurrency);
        Assert.Null(_farm[cell.x, cell.y]);
    }
}
