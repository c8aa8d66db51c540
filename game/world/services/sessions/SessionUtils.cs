using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Counts what the player does during a session.</summary>
public static class SessionUtils
{
    static SessionUtils() => ProcessState.OnReset(static () => sessionData = null);

    /// <summary>None before the farm stands.</summary>
    public static SessionData? sessionData { get; private set; }

    public static void InitSessionData() => sessionData = new SessionData();

    public static void IncreaseDuration(float value)
    {
    }

    public static void IncreaseMergeCount()
    {
    }

    public static void IncreaseGoldSpent(int value)
    {
    }

    public static void IncreaseGoldEarned(int value)
    {
    }

    public static void IncraseXpEarned(int value)
    {
    }

    public static void IncreaseBoardSize()
    {
    }

    public static void IncreaseTilesBought()
    {
    }

    public static void IncreaseCompletedOrders()
    {
    }

    public static void IncreaseLeavesDropped()
    {
    }

    public static void IncreaseLeavesCaught()
    {
    }

    /// <summary>Begins to count what the harvester takes in until it is put away.</summary>
    public static void InitHarvestData()
    {
    }

    public static void Increasel1LeavesMerged()
    {
    }

    public static void Increasel2LeavesMerged()
    {
    }

    public static void IncreaseCraft()
    {
    }

    /// <summary>Counts a crop that is harvested, while it still has its fruit.</summary>
    public static void HarvestItem(Entity entity)
    {
    }
}
