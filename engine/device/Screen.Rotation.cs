namespace Nexo;

public enum ScreenOrientation
{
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

    public static bool RotatesToPortrait { get; set; } = true;

    public static bool RotatesToPortraitUpsideDown { get; set; }

    public static bool RotatesToLandscapeLeft { get; set; }

    public static bool RotatesToLandscapeRight { get; set; }

    private static void ForgetRotation()
    {
        Orientation = ScreenOrientation.Portrait;
        RotatesToPortrait = true;
        RotatesToPortraitUpsideDown = false;
        RotatesToLandscapeLeft = false;
        RotatesToLandscapeRight = false;
    }
}
