using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>Information about the simulated phone. It does not depend on the window that shows the game.</summary>
public static class DeviceInfo
{
    private const float MinTabletDiagonalInInches = 6;
    private const float DefaultDpi = 96;

    public static string Model => Phone.Model;

    private static PhoneProfile Phone => PlatformServices.Phone.Profile;

    public static Platform Platform => Platform.Android;

    public static Platform PlatformForRestRequests => Platform.Android;

    public static Platform PlatformForBuild => Platform.Android;

    public static bool IsPhoneX() => false;

    public static bool IsTablet() => IsTablet(Phone.Width, Phone.Height, Phone.Density);

    /// <summary>Returns whether the diagonal of a screen is longer than six inches. An unknown density (0) counts as 96 dpi.</summary>
    public static bool IsTablet(int width, int height, float dpi)
    {
        var diagonalInPixels = MathF.Sqrt(((float)width * width) + ((float)height * height));
        var diagonalInInches = diagonalInPixels / (dpi == 0 ? DefaultDpi : dpi);
        return diagonalInInches > MinTabletDiagonalInInches;
    }
}
