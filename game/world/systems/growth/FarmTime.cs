using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The time of crops, pens and buildings: it runs faster for owners of the time boost, and while the game is tested.</summary>
internal static class FarmTime
{
    private const float DebugSpeed = 25;

    /// <summary>Seconds since the last frame.</summary>
    public static float Passed => Time.DeltaTime * (Main.DEBUG_MODE ? DebugSpeed : 1) * PlayerUtils.game.player.permanentTimeBoost;
}
