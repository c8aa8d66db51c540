using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The time that passes on the farm. It is faster for players who own the time boost, and in debug mode.</summary>
internal static class FarmTime
{
    private const float DebugSpeed = 25;

    /// <summary>The farm time since the last frame, in seconds.</summary>
    public static float DeltaTime => Time.DeltaTime * (Main.DEBUG_MODE ? DebugSpeed : 1) * TimeBoost;

    private static int TimeBoost => Math.Max(1, PlayerUtils.game.player.permanentTimeBoost);

    /// <summary>Converts farm time to the time that the player must wait, in seconds.</summary>
    public static float ToWaitingTime(float seconds) => seconds / TimeBoost;

    /// <inheritdoc cref="ToWaitingTime(float)"/>
    public static int ToWaitingTime(int seconds) => Math.Max(1, seconds / TimeBoost);
}
