using System.Globalization;
using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>The phone's screen as banners see it.</summary>
public static class BannerUtils
{
    private const int MAX_PHONE_SIZE = 7;
    private const int DEFAULT_SCALE_FACTOR = 1;
    private const float UnknownDensity = 96;

    private static float? _densityFactor;
    private static int _screenWidthInPoints;
    private static int _screenHeightInPoints;
    private static int _safeAreaTopOffset;
    private static int _safeAreaBottomOffset;

    static BannerUtils() => ProcessState.OnReset(static () =>
        (_densityFactor, _screenWidthInPoints, _screenHeightInPoints, _safeAreaTopOffset, _safeAreaBottomOffset) = (null, 0, 0, 0, 0));

    private static PhoneProfile Phone => PlatformServices.Phone.Profile;

    /// <summary>Pixels for each of the phone's units, as it was when it was first needed.</summary>
    private static float DensityFactor => _densityFactor ??= (float)Phone.Density / NativeInterface.GetDefaultScreenDensity();

    public static AdSize GetDefaultAdSize() => IsTablet() ? AdSize.Leaderboard : AdSize.Standard;

    /// <summary>Banners have a limit of their own between phones and tablets.</summary>
    public static bool IsTablet() => IsTablet(Phone.Width, Phone.Height, Phone.Density);

    public static bool IsTablet(int width, int height, float dpi) =>
        MathF.Sqrt(((float)width * width) + ((float)height * height)) / (dpi == 0 ? UnknownDensity : dpi) > MAX_PHONE_SIZE;

    public static int PixelsToDp(int pixels) => (int)(pixels / DensityFactor);

    public static int DpToPixels(int adSizeUnit) => (int)(DensityFactor * adSizeUnit);

    public static float ScaleFactor() => DEFAULT_SCALE_FACTOR;

    public static long ConvertAdSizeToLong(int w, int h) => ((long)w * (h > 99 ? 1000 : 100)) + h;

    public static AdSize? ConvertAdWidthAndHeightInDpToPixels(int bannerWidthInDp, int bannerHeightInDp) =>
        NativeInterface.ConvertAdWidthAndHeightInDpToPixels(bannerWidthInDp, bannerHeightInDp);

    public static AdSize? GetBannerWidthAndHeightInPixels(int bannerWidth, int bannerHeight) => ConvertAdWidthAndHeightInDpToPixels(bannerWidth, bannerHeight);

    /// <summary>Measures the screen.</summary>
    /// <param name="useSafeAreaOnly">Keeps free at both ends what a notch above takes. The upper end also leaves out what is hidden below.</param>
    public static void GetScreenInfo(bool useSafeAreaOnly)
    {
        (_screenWidthInPoints, _screenHeightInPoints) = (Phone.Width, Phone.Height);
        var hidden = useSafeAreaOnly ? Phone.Height - Screen.SafeArea.Height : 0;
        (_safeAreaTopOffset, _safeAreaBottomOffset) = ((int)hidden, useSafeAreaOnly ? (int)(hidden - Screen.SafeArea.Y) : 0);
        AdLogger.Info(
            $"GetScreenInfo screenWidthInPoints {_screenWidthInPoints} screenHeightInPoints {_screenHeightInPoints} "
            + $"safeAreaTopOffset {_safeAreaTopOffset} safeAreaBottomOffset {_safeAreaBottomOffset}");
        AdLogger.Info($"GetScreenInfo Screen Scale scaleFactor {DEFAULT_SCALE_FACTOR}");
        AdLogger.Info(string.Create(CultureInfo.InvariantCulture, $"GetScreenInfo dpi {Phone.Density} densityFactor {DensityFactor}"));
    }

    public static int ScreenWidthInPoints() => _screenWidthInPoints;

    public static int ScreenHeightInPoints() => _screenHeightInPoints;

    public static int SafeAreaTopOffset() => _safeAreaTopOffset;

    public static int SafeAreaBottomOffset() => _safeAreaBottomOffset;
}
