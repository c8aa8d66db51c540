using Nexo;

namespace Kit;

/// <summary>
/// Marks an image that occupies the left half of a wide window. While the image is active, dialogs open in the right half.
/// </summary>
public sealed class Halves : Component
{
    /// <summary>The maximum offset, which keeps the image and the dialog close to each other in very wide windows.</summary>
    private const float Furthest = 820;
    private static bool _hasPicture;

    static Halves() => ProcessState.OnReset(static () => _hasPicture = false);

    /// <summary>The distance between the centre of the window and the centre of each half, in screen units.</summary>
    public static float Middle => MathF.Min(((2 * Layout.Beside) + Canvas.Reference.X) / 4, Furthest);

    /// <summary>The current distance of dialogs from the centre of the window.</summary>
    internal static float Aside => _hasPicture && Layout.IsWide ? Middle : 0;

    protected override void OnEnabled() => _hasPicture = true;

    protected override void OnDisabled() => _hasPicture = false;
}
