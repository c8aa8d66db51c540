using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The time that passes on the farm. It runs faster for players who own the time boost, and in debug mode.</summary>
internal static class FarmTime
{
    private const float DebugSpeed = 25;

    /// <summary>
    /// The time that has passed on the farm since the last frame, in seconds. Longer than the real time if the player owns the time boost.
    /// </summary>
    public static float DeltaTime => Time.DeltaTime * (Main.DEBUG_MODE ? DebugSpeed : 1) * TimeBoost;

    private static int TimeBoost => Math.Max(1, PlayerUtils.game.player.permanentTimeBoost);

    /// <summary>
    /// Converts a duration on the farm to the time that the player has to wait, in seconds. The waiting time is shorter if the player owns
    /// the time boost.
    /// </summary>
    public static float ToRealSeconds(float seconds) => seconds / TimeBoost;

    /// <inheritdoc cref="ToRealSeconds(float)"/>
    public static int ToRealSeconds(int seconds) => Math.Max(1, seconds / TimeBoost);
}
