using Nexo;

namespace Kit;

/// <summary>
/// Marks an image that occupies the left half of a wide window. While the image is active, dialogs open in the right half.
/// </summary>
public sealed class LeftHalfImage : Component
{
    /// <summary>The maximum offset, which keeps the image and the dialog close to each other in very wide windows.</summary>
    private const float MaxOffset = 820;
    private static bool _isImageVisible;

    static LeftHalfImage() => ProcessState.OnReset(static () => _isImageVisible = false);

    /// <summary>The distance between the centre of the window and the centre of each half, in screen units.</summary>
    public static float HalfOffset => MathF.Min(((2 * Layout.SideMargin) + Canvas.ReferenceSize.X) / 4, MaxOffset);

    /// <summary>The current distance of dialogs from the centre of the window.</summary>
    internal static float DialogOffset => _isImageVisible && Layout.IsWide ? HalfOffset : 0;

    protected override void OnEnabled() => _isImageVisible = true;

    protected override void OnDisabled() => _isImageVisible = false;
}
