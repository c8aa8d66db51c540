using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>What all items of the board share: how they find a place, how they leave it, how they are bought and sold.</summary>
public static class BoardItems
{
    /// <summary>How often a place is drawn for one that the player sees.</summary>
    private const int Draws = 50;

    /// <summary>Creates an item somewhere on the board, in view if possible; none when no place is large enough.</summary>
    public static Entity? CreateAnywhere(Pool pool, IntVector2 size, Func<IntVector2, Entity> create)
    {
        var board = pool.gridEntity!;
        var cell = GridUtils.GetRandomEmptyTileWithSize(board, size);
        for (var i = 1; i < Draws && cell.x >= 0 && !IsInView(board, cell, size); i++)
        {
            cell = GridUtils.GetRandomEmptyTileWithSize(board, size);
        }

        return cell.x < 0 ? null : create(cell);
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
            Refusals.NotEnoughGold();
            return false;
        }

        if (create(Pools.sharedInstance.game!) is not { } item)
        {
            Refusals.NoEmptySpace(size);
            return false;
        }

        PlayerUtils.SpendSoftCurrency(cost);
        AnalyticsUtils.SendEconSpendEvent("buy", id, 1, cost);
        GameServices.PlayEffect("productpurchased");
        AnimationUtils.CreateArrivalEffect(item);
        Main.GetInstance().game?.Get<InputController>()?.cameraInputController.Show(item.viewPosition, size.x);
        return true;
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
