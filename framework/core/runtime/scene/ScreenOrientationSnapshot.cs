using Nexo;

namespace Vrelworks.Framework.Core.PlatformUtils;

/// <summary>How the screen may turn, kept around something that changes it.</summary>
public readonly record struct ScreenOrientationSnapshot(
    bool Portrait, bool LandscapeLeft, bool LandscapeRight, bool PortraitUpsideDown, ScreenOrientation Orientation)
{
    public static ScreenOrientationSnapshot Take() => new(
        Screen.RotatesToPortrait, Screen.RotatesToLandscapeLeft, Screen.RotatesToLandscapeRight, Screen.RotatesToPortraitUpsideDown, Screen.Orientation);

    public void Rollback()
    {
        Screen.RotatesToPortrait = Portrait;
        Screen.RotatesToLandscapeLeft = LandscapeLeft;
        Screen.RotatesToLandscapeRight = LandscapeRight;
        Screen.RotatesToPortraitUpsideDown = PortraitUpsideDown;
        Screen.Orientation = Orientation;
    }
}
