using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Creates, removes, buys and sells items on the board: crops, buildings, animal pens and decorations.</summary>
public static class BoardItems
{
    /// <summary>
    /// The score that a new item's position gets for being visible on the screen. Always outweighs the score for occupied neighbours.
    /// </summary>
    private const int VisibleScore = 100;

    /// <summary>
    /// Creates an item at a random free position, preferably one that is visible on the screen. Returns null if there is not enough space.
    /// </summary>
    /// <remarks>Places large items next to other items if possible, to leave more space for further large items.</remarks>
    public static Entity? CreateAtRandomPosition(Pool pool, IntVector2 size, Func<IntVector2, Entity> createItem)
    {
        var board = pool.gridEntity!;
        var freePositions = GridUtils.FindFreePositions(board, size).ToArray();
        if (freePositions.Length == 0)
        {
            return null;
        }

        // Several positions may be equally good, and MaxBy returns the first of them.
        GameRandom.Source.Shuffle(freePositions);
        return createItem(freePositions.MaxBy(GetScore));

        int GetScore(IntVector2 position)
        {
            var score = IsVisible(board, position, size) ? VisibleScore : 0;
            return size == IntVector2.one ? score : score + CountOccupiedNeighbours(board, position, size);
        }
    }

    /// <summary>Removes the item from the board. The entity is destroyed at the end of the frame.</summary>
    public static void Remove(Entity item)
    {
        GridUtils.Remove(item.gridElement.gridEntity, item.gridElement.origin);
        item.isDestroy = true;
    }

    /// <summary>Sells a new item to the player. If they do not have enough gold or space, shows a message and returns false.</summary>
    public static bool BuyItem(string id, IntVector2 size, int cost, Func<Pool, Entity?> createItem)
    {
        if (PlayerUtils.game.player.softCurrency < cost)
        {
            ErrorPopups.ShowNotEnoughGold();
            return false;
        }

        // Only the creation shows whether there is enough space, so the player pays afterwards.
        var item = createItem(Pools.sharedInstance.game!);
        if (item == null)
        {
            ErrorPopups.ShowNoEmptySpace(size);
            return false;
        }

        PlayerUtils.SpendSoftCurrency(cost);
        AnalyticsUtils.SendEconSpendEvent("buy", id, itemLevel: 1, cost);
        GameServices.PlayEffect("productpurchased");
        AnimationUtils.CreateArrivalEffect(item);
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.ScrollIntoView(item.viewPosition, size.x);
        return true;
    }

    /// <summary>Returns how many of the cells next to an item are occupied, not bought or outside the board.</summary>
    private static int CountOccupiedNeighbours(Entity board, IntVector2 cell, IntVector2 size)
    {
        var count = 0;
        for (var x = -1; x <= size.x; x++)
        {
            for (var y = -1; y <= size.y; y++)
            {
                var isBeside = (x < 0 || x == size.x) != (y < 0 || y == size.y);
                if (isBeside && !GridUtils.IsAreaFree(board, cell + new IntVector2(x, y), IntVector2.one))
                {
                    count++;
                }
            }
        }

        return count;
    }

    private static bool IsVisible(Entity board, IntVector2 cell, IntVector2 size)
    {
        // Everything is visible until the farm has a camera.
        if (Main.GetInstance().game == null)
        {
            return true;
        }

        return CameraInputController.IsInView(GridUtils.GetWorldCenterOfNodes(board.gridConfig, cell, size));
    }

    /// <summary>Removes a sold item from the board, and gives the player gold for it.</summary>
    public static void Sell(Entity item, string id, int level, int reward)
    {
        PlayerUtils.EarnSoftCurrency(reward);
        Remove(item);
        AnalyticsUtils.SendEconEarnEvent("sell", id, level, reward);
        AnimationUtils.CreateCoinCollectionAnimation(reward, item.viewPosition);
    }
}
