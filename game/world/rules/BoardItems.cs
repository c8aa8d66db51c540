using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>What all items of the board share: how they find a place, how they leave it, how they are bought and sold.</summary>
public static class BoardItems
{
    /// <summary>How often a place is drawn for a better one.</summary>
    private const int Draws = 50;

    /// <summary>More than any place has neighbours.</summary>
    private const int Seen = 100;

    /// <summary>
    /// Creates an item somewhere on the board; none when no place is large enough. It comes where the player sees it, and a large one close to
    /// others, so that it leaves room for the next.
    /// </summary>
    public static Entity? CreateAnywhere(Pool pool, IntVector2 size, Func<IntVector2, Entity> create)
    {
        var board = pool.gridEntity!;
        var (place, worth) = (IntVector2.zero, -1);
        for (var i = 0; i < Draws && (worth < Seen || size != IntVector2.one); i++)
        {
            var cell = GridUtils.GetRandomEmptyTileWithSize(board, size);
            if (cell.x < 0)
            {
                return null;
            }

            var offered = (IsInView(board, cell, size) ? Seen : 0) + (size == IntVector2.one ? 0 : CountNeighbours(board, cell, size));
            (place, worth) = offered > worth ? (cell, offered) : (place, worth);
        }

        return create(place);
    }

    /// <summary>Takes an item off the board and ends it with this frame.</summary>
    public static void Discard(Entity item)
    {
        GridUtils.Remove(item.gridElement.gridEntity, item.gridElement.origin);
        item.isDestroy = true;
    }

    /// <summary>Sells the player a new item; false when the gold or the room for it is missing.</summary>
    public static bool Buy(string id, IntVector2 size, int cost, Func<Pool, Entity?> create)
    {
        if (PlayerUtils.game.player.softCurrency < cost)
        {
            ErrorPopups.ShowNotEnoughGold();
            return false;
        }

        if (create(Pools.sharedInstance.game!) is not { } item)
        {
            ErrorPopups.ShowNoEmptySpace(size);
            return false;
        }

        PlayerUtils.SpendSoftCurrency(cost);
        AnalyticsUtils.SendEconSpendEvent("buy", id, 1, cost);
        GameServices.PlayEffect("productpurchased");
        AnimationUtils.CreateArrivalEffect(item);
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.ScrollIntoView(item.viewPosition, size.x);
        return true;
    }

    /// <summary>How many cells around a block cannot take anything.</summary>
    private static int CountNeighbours(Entity board, IntVector2 cell, IntVector2 size)
    {
        var count = 0;
        for (var x = -1; x <= size.x; x++)
        {
            for (var y = -1; y <= size.y; y++)
            {
                var isBeside = (x < 0 || x == size.x) != (y < 0 || y == size.y);
                count += isBeside && !GridUtils.IsFree(board, cell + new IntVector2(x, y), IntVector2.one) ? 1 : 0;
            }
        }

        return count;
    }

    private static bool IsInView(Entity board, IntVector2 cell, IntVector2 size) =>
        Main.GetInstance().game == null || CameraInputController.IsInView(GridUtils.GetWorldCenterOfNodes(board.gridConfig, cell, size));

    /// <summary>Takes an item off the farm and pays the player for it.</summary>
    public static void Sell(Entity item, string id, int level, int reward)
    {
        PlayerUtils.EarnSoftCurrency(reward);
        Discard(item);
        AnalyticsUtils.SendEconEarnEvent("sell", id, level, reward);
        AnimationUtils.CreateCoinCollectionAnimation(reward, item.viewPosition);
    }
}
