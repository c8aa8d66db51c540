using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <content>Sells tiles, and calculates their prices.</content>
public static partial class GridUtils
{
    internal static readonly IntVector2[] Directions = [new(0, 1), new(0, -1), new(1, 0), new(-1, 0)];

    public static GridConfigData CreateGridConfigData(string path) => ConfigFactory.Read<GridConfigData>(path);

    /// <summary>
    /// Returns the price of a tile, which depends on its distance from the centre of the board. The first three rings have the same price.
    /// </summary>
    public static int GetTilePrice(IntVector2 gridSize, IntVector2 position)
    {
        var prices = ConfigUtils.config.grid.tierPrices;
        var tier = Math.Clamp(GetRing(gridSize, position) - 2, 0, prices.Length - 1);
        return prices[tier];
    }

    /// <summary>
    /// Returns the distance of a tile from the centre of the board, in rings. A new farm consists of the tiles in rings 0 and 1.
    /// </summary>
    public static int GetRing(IntVector2 gridSize, IntVector2 position)
    {
        var center = gridSize / 2;
        return Math.Max(Math.Abs(position.x - center.x), Math.Abs(position.y - center.y));
    }

    /// <summary>Buys a tile if it is for sale. If the player does not have enough gold, shows a message instead.</summary>
    public static void PurchaseTile(Entity entity)
    {
        var tile = entity.tile.data;
        if (tile.isBought || !tile.isUnlocked)
        {
            return;
        }

        if (PlayerUtils.game.player.softCurrency < tile.price)
        {
            ErrorPopups.ShowNotEnoughGold();
            return;
        }

        PlayerUtils.SpendSoftCurrency(tile.price);
        tile.isBought = true;
        UnlockNeighbours(entity);
        SessionUtils.IncreaseBoardSize();
        SessionUtils.IncreaseTilesBought();
        AnalyticsUtils.SendEconSpendEvent("expand_grid", tile.price);
        GameServices.PlayEffect("productpurchased");
        entity.FindView<TileViewController>()?.UpdateVisual();
    }

    /// <summary>Makes the tiles on all four sides of a tile available for purchase.</summary>
    public static void UnlockNeighbours(Entity entity)
    {
        var grid = entity.tile.gridEntity;
        foreach (var direction in Directions)
        {
            var position = entity.tile.position + direction;
            if (!IsInBounds(grid.gridConfig.gridSize, position))
            {
                continue;
            }

            var neighbour = grid.grid.tiles[position.x, position.y];
            neighbour.tile.data.isUnlocked = true;
            neighbour.FindView<TileViewController>()?.UpdateVisual();
        }
    }

    public static void UpdateAllTileVisuals()
    {
        foreach (var tile in Pools.sharedInstance.game!.GetGroup(GameMatcher.Tile).Entities)
        {
            tile.FindView<TileViewController>()?.UpdateVisual();
        }
    }
}
