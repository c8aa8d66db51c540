using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The time of crops, pens and buildings: it runs faster for owners of the time boost, and while the game is tested.</summary>
internal static class FarmTime
{
    private const float DebugSpeed = 25;

    /// <summary>Seconds since the last frame.</summary>
    public static float Passed => Time.DeltaTime * (Main.DEBUG_MODE ? DebugSpeed : 1) * Boost;

    private static int Boost => Math.Max(1, PlayerUtils.game.player.permanentTimeBoost);

    /// <summary>How long the player waits for something that takes so many seconds on the farm.</summary>
    public static float Wait(float seconds) => seconds / Boost;

    /// <inheritdoc cref="Wait(float)"/>
    public static int Wait(int seconds) => Math.Max(1, seconds / Boost);
}
