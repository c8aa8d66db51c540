/*
 * Take copies the four rotation permissions and the orientation from Screen into an immutable
 * value, and Rollback writes them back.
 */
using Nexo;

namespace Vrelworks.Framework.Core.PlatformUtils;

/// <summary>The screen's orientation settings, stored so that they can be restored after a temporary change.</summary>
public readonly record struct ScreenOrientationSnapshot(
    bool Portrait, bool LandscapeLeft, bool LandscapeRight, bool PortraitUpsideDown, ScreenOrientation Orientation)
{
    /// <summary>
    /// The four flags are passed by position and are all of type bool, so the compiler would not
    /// notice two swapped arguments.
    /// </summary>
    public static ScreenOrientationSnapshot Take() => new(
        Screen.CanRotateToPortrait,
        Screen.CanRotateToLandscapeLeft,
        Screen.CanRotateToLandscapeRight,
        Screen.CanRotateToPortraitUpsideDown,
        Screen.Orientation);

    public void Rollback()
    {
        Screen.CanRotateToPortrait = Portrait;
        Screen.CanRotateToLandscapeLeft = LandscapeLeft;
        Screen.CanRotateToLandscapeRight = LandscapeRight;
        Screen.CanRotateToPortraitUpsideDown = PortraitUpsideDown;
        Screen.Orientation = Orientation;
    }
}
