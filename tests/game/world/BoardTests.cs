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
        var tile = _farm.Pool.grid.tiles[1, 3];
        var neighbour = _farm.Pool.grid.tiles[0, 3];
        Assert.False(neighbour.tile.data.isUnlocked);

        // The tile costs 100 gold. Its neighbour is farther from the centre and costs 200 gold.
        _farm.Player.softCurrency = 150;
        GridUtils.PurchaseTile(tile);
        Assert.Equal(50, _farm.Player.softCurrency);
        Assert.True(tile.tile.data.isBought);
        Assert.True(neighbour.tile.data is { isUnlocked: true, isBought: false });

        _farm.Player.softCurrency = 200;
        GridUtils.PurchaseTile(neighbour);
        Assert.Equal(0, _farm.Player.softCurrency);
        Assert.True(neighbour.tile.data.isBought);
    }

    [Fact]
    public void ATileThatIsBoughtLockedOrTooExpensiveCannotBeBought()
    {
        var boughtTile = _farm.Pool.grid.tiles[3, 3];
        var lockedTile = _farm.Pool.grid.tiles[0, 0];
        _farm.Player.softCurrency = 600;
        GridUtils.PurchaseTile(boughtTile);
        GridUtils.PurchaseTile(lockedTile);
        Assert.Equal(600, _farm.Player.softCurrency);
        Assert.False(lockedTile.tile.data.isBought);

        var tileForSale = _farm.Pool.grid.tiles[1, 3];
        var insufficientGold = tileForSale.tile.data.price - 1;
        _farm.Player.softCurrency = insufficientGold;
        GridUtils.PurchaseTile(tileForSale);
        Assert.Equal(insufficientGold, _farm.Player.softCurrency);
        Assert.False(tileForSale.tile.data.isBought);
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

        // Four columns with three gaps between them, and three rows without gaps.
        const float Width = (4 * 2) + (3 * 0.5f);
        const float Height = 3;
        Assert.Equal(Width, GridUtils.GetBoardWidth(config));
        Assert.Equal(Height, GridUtils.GetBoardHeight(config));

        // The centre of the first tile is half a tile away from the corner of the board.
        Assert.Equal(new Vector3(1 - (Width / 2), 0.5f - (Height / 2), 0), GridUtils.GetLocalGridPosition(config, IntVector2.zero));
        Assert.Equal(new Vector3(10, -1, 0), GridUtils.GetWorldCenterOfNodes(config, IntVector2.zero, config.gridSize));

        // The centre of the four tiles in the upper right is one column and half a row away from the centre of the board.
        var upperRightCenter = GridUtils.GetWorldCenterOfNodes(config, new IntVector2(2, 1), new IntVector2(2, 2));
        Assert.Equal(new Vector3(10 + 2.5f, -1 + 0.5f, 0), upperRightCenter);
    }

    /// <summary>
    /// At first, the two tomatoes on the nine tiles of a new farm leave no free square of four tiles. Moving one of them creates space at
    /// two positions.
    /// </summary>
    [Fact]
    public void EveryFreePositionForASizeIsFound()
    {
        var noPosition = new IntVector2(-1, -1);
        Assert.Equal([noPosition], FindPositions());

        _farm.Drop(_farm[3, 3]!, 4, 2);
        Assert.Equivalent(new[] { new IntVector2(2, 3), new IntVector2(3, 3) }, FindPositions(), strict: true);

        // Fifty random positions are enough to find each possible one.
        HashSet<IntVector2> FindPositions() =>
            [.. Enumerable.Range(0, 50).Select(_ => GridUtils.GetRandomEmptyTileWithSize(_farm.Pool.gridEntity!, IntVector2.one * 2))];
    }

    /// <summary>Two columns of six free tiles have space for three buildings only if these are placed without gaps.</summary>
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

        var buildingSize = IntVector2.one * 2;
        for (var i = 0; i < 3; i++)
        {
            var building = BoardItems.CreateAtRandomPosition(
                _farm.Pool, buildingSize, cell => GridUtils.CreateItem(_farm.Pool, "Building", cell, buildingSize));
            Assert.NotNull(building);
        }
    }

    [Fact]
    public void ANewPlantAppearsInTheOnlyFreeCellThatIsVisible()
    {
        using var game = new HeadlessGame();
        game.BuyAllTiles();
        var visibleTiles = Array.FindAll(
            game.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => CameraInputController.IsInView(tile.position.value));
        var visibleCells = Array.ConvertAll(visibleTiles, static tile => tile.tile.position);
        foreach (var cell in visibleCells.Where(cell => game[cell.x, cell.y] == null))
        {
            game.AddCrop("tomato", level: 2, cell.x, cell.y);
        }

        foreach (var cell in visibleCells.Take(5))
        {
            BoardItems.Remove(game[cell.x, cell.y]!);
            var plant = CropUtils.BuyCrop("tomato", level: 1, spendCoin: false);
            Assert.Same(plant, game[cell.x, cell.y]);
        }
    }

    [Fact]
    public void DecorationsCanBeBoughtAndSoldOnce()
    {
        var gnomeConfig = _farm.Config.decoration["gnome"];
        _farm.Player.softCurrency = 100;
        Assert.True(DecorationUtils.BuyDecoration("gnome"));
        Assert.Equal(100 - gnomeConfig.purchaseCost, _farm.Player.softCurrency);

        var gnome = _farm.Pool.GetGroup(GameMatcher.Decoration).SingleEntity!;
        var cell = gnome.gridElement.origin;
        UiUtils.Decoration.SetCurrentDecoration(gnome);
        DecorationUtils.SellDecoration(gnome);
        var goldAfterSale = 100 - gnomeConfig.purchaseCost + gnomeConfig.sellPrice;
        Assert.Equal(goldAfterSale, _farm.Player.softCurrency);
        Assert.Null(_farm[cell.x, cell.y]);

        // The gnome is already sold.
        DecorationUtils.SellDecoration(gnome);
        Assert.Equal(goldAfterSale, _farm.Player.softCurrency);
    }

    /// <summary>A pond covers 2 × 2 tiles. The two tomatoes of a new farm leave no such space.</summary>
    [Fact]
    public void ADecorationWithoutEnoughSpaceIsNotBought()
    {
        _farm.Player.softCurrency = _farm.Config.decoration["pond"].purchaseCost;
        Assert.False(DecorationUtils.BuyDecoration("pond"));
        Assert.Equal(_farm.Config.decoration["pond"].purchaseCost, _farm.Player.softCurrency);
    }
}
