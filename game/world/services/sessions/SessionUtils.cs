using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Counts what the player does during a session.</summary>
public static class SessionUtils
{
    public static void IncreaseCompletedOrders()
    {
    }

    public static void IncreaseLeavesDropped()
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
