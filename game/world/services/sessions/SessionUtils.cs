using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Collects statistics about the player's session, and about each use of the harvester.</summary>
public static class SessionUtils
{
    private const int SeedLevel = 1;
    private const float SecondsPerMinute = 60;

    static SessionUtils() => StaticState.OnReset(static () =>
    {
        sessionData = null;
        harvestData = null;
    });

    /// <summary>The statistics of the current session, or null before the farm was created.</summary>
    public static SessionData? sessionData { get; private set; }

    /// <summary>The statistics of the last use of the harvester, or null if the player has not used it yet.</summary>
    public static HarvestData? harvestData { get; private set; }

    public static void InitSessionData() => sessionData = new SessionData { boardSize = CalculateBoardSize() };

    public static void InitHarvestData() => harvestData = new HarvestData();

    public static void IncreaseDuration(float value) => sessionData?.duration += value;

    public static void IncreaseCompletedOrders() => sessionData?.ordersCompleted += 1;

    public static void IncreaseMergeCount() => sessionData?.mergeCount += 1;

    public static void IncreaseGoldSpent(int value) => sessionData?.goldSpent += value;

    public static void IncreaseGoldEarned(int value) => sessionData?.goldEarned += value;

    public static void IncraseXpEarned(int value) => sessionData?.xpEarned += value;

    public static void IncreaseBoardSize() => sessionData?.boardSize += 1;

    public static void IncreaseTilesBought() => sessionData?.tilesBought += 1;

    public static void IncreaseLeavesDropped() => sessionData?.leavesDropped += 1;

    public static void IncreaseLeavesCaught() => sessionData?.leavesCaught += 1;

    public static void Increasel1LeavesMerged() => sessionData?.l1LeavesMerged += 1;

    public static void Increasel2LeavesMerged() => sessionData?.l2Leavesmerged += 1;

    public static void IncreaseCraft() => sessionData?.totalCraft += 1;

    /// <param name="type">"endg", "rewarded" or "interstitial".</param>
    public static void SetEndGameType(string type) => sessionData?.endGameType = type;

    /// <summary>Returns how many tiles the player owns, or 1 before the first session, because callers divide by the result.</summary>
    public static int GetBoardSize() => sessionData?.boardSize ?? 1;

    /// <summary>Returns the number of tiles that the player has bought.</summary>
    public static int CalculateBoardSize()
    {
        var boughtTileCount = 0;
        foreach (var tile in Pools.sharedInstance.game?.GetGroup(GameMatcher.Tile).Entities ?? [])
        {
            if (tile.tile.data.isBought)
            {
                boughtTileCount++;
            }
        }

        return boughtTileCount;
    }

    /// <summary>Adds a harvested crop to the statistics. Must be called before its fruit is removed.</summary>
    public static void HarvestItem(Entity entity)
    {
        var harvest = harvestData;
        if (harvest == null)
        {
            return;
        }

        var crop = entity.crop.data;
        if (HarvestData.CropCounters.TryGetValue(crop.id, out var getCounter))
        {
            // The function returns a reference to the counter, which can be changed directly.
            getCounter(harvest) += crop.fruitAmount;
        }

        var capacity = CropUtils.GetCropConfig(crop.id).capacity[crop.level - 1];
        harvest.ripeness += capacity == 0 ? 0 : (float)crop.fruitAmount / capacity;
        harvest.plantCount++;
    }

    /// <summary>Returns how many times per minute all plants of a kind together produce fruit.</summary>
    public static float GetCpmForPlantType(string id)
    {
        var yieldsPerMinute = 0f;
        foreach (var entity in Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop).Entities)
        {
            // A crop that has just been created has no view, and does not count yet. Seeds do not bear fruit.
            var crop = entity.crop.data;
            if (entity.hasView && crop.id == id && crop.level != SeedLevel)
            {
                yieldsPerMinute += SecondsPerMinute / CropUtils.GetCropConfig(id).yieldInterval[crop.level - 1];
            }
        }

        return yieldsPerMinute;
    }
}
