using Nexo;

namespace Kit;

/// <summary>
/// Shares a wide window between a picture and what is asked meanwhile: as long as the picture is there, it has the left half, and dialogs
/// stand in the right one.
/// </summary>
public sealed class Halves : Component
{
    /// <summary>Keeps the picture and the question together in the widest windows.</summary>
    private const float Furthest = 820;
    private static bool _hasPicture;

    static Halves() => ProcessState.OnReset(static () => _hasPicture = false);

    /// <summary>How far the middle of a half is from that of the window, in units of the screen.</summary>
    public static float Middle => MathF.Min(((2 * Layout.Beside) + Canvas.Reference.X) / 4, Furthest);

    /// <summary>How far from the middle of the window dialogs stand now.</summary>
    internal static float Aside => _hasPicture && Layout.IsWide ? Middle : 0;

    protected override void OnEnabled() => _hasPicture = true;

    protected override void OnDisabled() => _hasPicture = false;
}
