namespace Nexo;

/// <summary>The game's random number generator. Tests and simulations can replace the source with a seeded one.</summary>
public static class GameRandom
{
    static GameRandom() => StaticState.OnReset(() => Source = new Random());

    public static Random Source { get; set; } = new();

    /// <summary>Returns a random number between the bounds, both inclusive.</summary>
    public static float Range(float min, float max)
    {
        // Random.NextSingle never returns 1, so the fraction is made of 24 bits, the precision of a float.
        const int Steps = 1 << 24;
        var fraction = Source.Next(Steps + 1) / (float)Steps;
        return min + ((max - min) * fraction);
    }

    /// <summary>
    /// Returns a random integer from <paramref name="min"/> (inclusive) to <paramref name="max"/> (exclusive), or the bound itself if both
    /// are equal.
    /// </summary>
    public static int Range(int min, int max) => min == max ? min : Source.Next(Math.Min(min, max), Math.Max(min, max));
}
