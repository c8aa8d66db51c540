using System.Globalization;
using Nexo;
using Outside;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>Provides screen measurements for banners.</summary>
public static class BannerUtils
{
    private const int MAX_PHONE_SIZE = 7;
    private const int DEFAULT_SCALE_FACTOR = 1;
    private const float DefaultPixelsPerInch = 96;

    private static float? _densityFactor;
    private static int _screenWidthInPoints;
    private static int _screenHeightInPoints;
    private static int _safeAreaTopOffset;
    private static int _safeAreaBottomOffset;

    static BannerUtils() => StaticState.OnReset(static () =>
    {
        _densityFactor = null;
        _screenWidthInPoints = 0;
        _screenHeightInPoints = 0;
        _safeAreaTopOffset = 0;
        _safeAreaBottomOffset = 0;
    });

    private static PhoneProfile Phone => PlatformServices.Phone.Profile;

    /// <summary>The number of pixels per dp. Cached after the first calculation.</summary>
    private static float PixelsPerDp => _densityFactor ??= (float)Phone.Density / NativeInterface.GetDefaultScreenDensity();

    public static AdSize GetDefaultAdSize() => IsTablet() ? AdSize.Leaderboard : AdSize.Standard;

    /// <summary>Returns whether the screen diagonal is longer than 7 inches. Only used for the size of banners.</summary>
    public static bool IsTablet() => IsTablet(Phone.Width, Phone.Height, Phone.Density);

    public static bool IsTablet(int width, int height, float dpi)
    {
        var diagonalInPixels = MathF.Sqrt(((float)width * width) + ((float)height * height));
        var pixelsPerInch = dpi == 0 ? DefaultPixelsPerInch : dpi;
        return diagonalInPixels / pixelsPerInch > MAX_PHONE_SIZE;
    }

    public static int PixelsToDp(int pixels) => (int)(pixels / PixelsPerDp);

    public static int DpToPixels(int adSizeUnit) => (int)(PixelsPerDp * adSizeUnit);

    public static float ScaleFactor() => DEFAULT_SCALE_FACTOR;

    /// <summary>Concatenates the digits of width and height into one number, such as 32050 for 320 × 50.</summary>
    public static long ConvertAdSizeToLong(int width, int height)
    {
        var heightFactor = height > 99 ? 1000 : 100;
        return ((long)width * heightFactor) + height;
    }

    public static AdSize? ConvertAdWidthAndHeightInDpToPixels(int bannerWidthInDp, int bannerHeightInDp) =>
        NativeInterface.ConvertAdWidthAndHeightInDpToPixels(bannerWidthInDp, bannerHeightInDp);

    public static AdSize? GetBannerWidthAndHeightInPixels(int bannerWidth, int bannerHeight) =>
        ConvertAdWidthAndHeightInDpToPixels(bannerWidth, bannerHeight);

    /// <summary>
    /// Measures the screen and the margins outside its safe area. Methods such as <see cref="SafeAreaTopOffset"/> return the results.
    /// </summary>
    /// <param name="useSafeAreaOnly">Whether banners must avoid the parts of the screen outside the safe area, such as notches.</param>
    public static void GetScreenInfo(bool useSafeAreaOnly)
    {
        _screenWidthInPoints = Phone.Width;
        _screenHeightInPoints = Phone.Height;
        _safeAreaTopOffset = 0;
        _safeAreaBottomOffset = 0;
        if (useSafeAreaOnly)
        {
            var heightOutsideSafeArea = Phone.Height - Screen.SafeArea.Height;
            var heightAboveSafeArea = heightOutsideSafeArea - Screen.SafeArea.Y;

            // This is intended: banners at the top are moved down by both margins together, and banners at the bottom are moved up by the
            // upper margin. On a phone with a notch and no lower margin, both offsets are therefore the height of the notch.
            _safeAreaTopOffset = (int)heightOutsideSafeArea;
            _safeAreaBottomOffset = (int)heightAboveSafeArea;
        }

        AdLogger.Info(
            $"GetScreenInfo screenWidthInPoints {_screenWidthInPoints} screenHeightInPoints {_screenHeightInPoints} "
            + $"safeAreaTopOffset {_safeAreaTopOffset} safeAreaBottomOffset {_safeAreaBottomOffset}");
        AdLogger.Info($"GetScreenInfo Screen Scale scaleFactor {DEFAULT_SCALE_FACTOR}");
        AdLogger.Info(string.Create(CultureInfo.InvariantCulture, $"GetScreenInfo dpi {Phone.Density} densityFactor {PixelsPerDp}"));
    }

    public static int ScreenWidthInPoints() => _screenWidthInPoints;

    public static int ScreenHeightInPoints() => _screenHeightInPoints;

    public static int SafeAreaTopOffset() => _safeAreaTopOffset;

    public static int SafeAreaBottomOffset() => _safeAreaBottomOffset;
}
