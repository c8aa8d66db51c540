using Nexo;

namespace Kit;

/// <summary>
/// Marks an image that occupies the left half of a wide window. While the image is active, dialogs open in the right half.
/// </summary>
public sealed class LeftSideImage : Component
{
    /// <summary>
    /// The maximum of <see cref="OffsetToHalfCenter"/>, which keeps the image and the dialog close to each other in very wide windows.
    /// </summary>
    private const float MaxOffset = 820;
    private static bool _isImageVisible;

    static LeftSideImage() => StaticState.OnReset(static () => _isImageVisible = false);

    /// <summary>The distance from the centre of the window to the centre of its left or right half, in screen units.</summary>
    public static float OffsetToHalfCenter => MathF.Min(((2 * Layout.SideMargin) + Canvas.ReferenceSize.X) / 4, MaxOffset);

    /// <summary>How far dialogs are currently moved to the right from the centre of the window, in screen units.</summary>
    internal static float DialogOffset => _isImageVisible && Layout.IsWide ? OffsetToHalfCenter : 0;

    protected override void OnEnabled() => _isImageVisible = true;

    protected override void OnDisabled() => _isImageVisible = false;
}
