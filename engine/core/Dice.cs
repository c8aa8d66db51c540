namespace Nexo;

/// <summary>The game's random numbers. A test or a simulation sets the seed.</summary>
public static class Dice
{
    static Dice() => ProcessState.OnReset(() => Source = new Random());

    public static Random Source { get; set; } = new();

    /// <summary>A uniform number between both ends, both included.</summary>
    public static float Range(float low, float high) => low + ((high - low) * (Source.Next(0x1000001) / (float)0x1000000));

    /// <summary>A uniform whole number from <paramref name="low"/> up to but without <paramref name="high"/>; equal ends give that number.</summary>
    public static int Range(int low, int high) => low == high ? low : Source.Next(Math.Min(low, high), Math.Max(low, high));
}
