namespace Vrelworks.Framework.Services.Advertising;

/// <summary>How the next slot is found among several.</summary>
public enum AdSlotPickBehavior
{
    Randomized = 0,
    Ordered = 1,
    AlwaysFirst = 2,
    Weighted = 3,
}

public static class AdSlotPickBehaviorExtensions
{
    /// <summary>Whether there never is another slot.</summary>
    public static bool IsStaticBehavior(this AdSlotPickBehavior behavior) => behavior == AdSlotPickBehavior.AlwaysFirst;
}
