/*
 * Holds rotation settings in static properties, which the reset callback registered by Screen's
 * static constructor restores through ResetRotation.
 */
namespace Nexo;

public enum ScreenOrientation
{
    /// <summary>
    /// Must stay first: as the zero value, it is the initial Orientation, which has no initialiser.
    /// </summary>
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
    AutoRotation,
}

/// <content>The allowed orientations. A desktop screen does not rotate, so these settings are only stored.</content>
public static partial class Screen
{
    public static ScreenOrientation Orientation { get; set; }

    public static bool CanRotateToPortrait { get; set; } = true;

    public static bool CanRotateToPortraitUpsideDown { get; set; }

    public static bool CanRotateToLandscapeLeft { get; set; }

    public static bool CanRotateToLandscapeRight { get; set; }

    /// <summary>
    /// Repeats the initial values of the properties, so change both together.
    /// </summary>
    private static void ResetRotation()
    {
        Orientation = ScreenOrientation.Portrait;
        CanRotateToPortrait = true;
        CanRotateToPortraitUpsideDown = false;
        CanRotateToLandscapeLeft = false;
        CanRotateToLandscapeRight = false;
    }
}
