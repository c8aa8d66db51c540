namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The ways to pick the next ad slot.</summary>
public enum AdSlotPickBehavior
{
    Randomized = 0,
    Ordered = 1,
    AlwaysFirst = 2,
    Weighted = 3,
}

public static class AdSlotPickBehaviorExtensions
{
    /// <summary>Returns whether the behaviour always picks the same slot.</summary>
    public static bool IsStaticBehavior(this AdSlotPickBehavior behavior) => behavior == AdSlotPickBehavior.AlwaysFirst;
}
