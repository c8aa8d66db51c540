namespace Nexo;

/// <summary>Moves values over time.</summary>
public static class Tweens
{
    internal static void Advance()
    {
    }
}
