using Nexo;

namespace Quenza.Ads;

/// <summary>The size of a banner, in density-independent pixels (dp).</summary>
public class AdSize
{
    public const int MAX_BANNER_DEFAULT_HEIGHT_IN_DP = 90;

    public static readonly AdSize Standard = new(320, 50);
    public static readonly AdSize Leaderboard = new(728, 90);
    public static readonly AdSize Medium = new(300, 250);

    public AdSize()
    {
    }

    public AdSize(int adWidth, int adHeight)
    {
        Width = adWidth;
        Height = adHeight;
    }

    public int Width { get; set; }

    public int Height { get; set; }

    public static AdSize? CreateFromJson(string? jsonString) => AdJson.Read<AdSize>(jsonString);

    /// <summary>
    /// Returns the size of a banner that is as wide as the screen and has the given height. If adaptive banners are disabled, returns the
    /// default banner size instead.
    /// </summary>
    /// <remarks>Call <see cref="BannerUtils.GetScreenInfo"/> first. Until then, the width of the screen is 0.</remarks>
    public static AdSize MaxWidthWithHeightInDp(int heightInDp)
    {
        if (!QADEManager.IsAdaptiveBannersEnabled)
        {
            return BannerUtils.GetDefaultAdSize();
        }

        var widthInDp = BannerUtils.PixelsToDp(BannerUtils.ScreenWidthInPoints());
        return new AdSize(widthInDp, heightInDp);
    }

    public static AdSize MaxWidthWithHeightInDp(int phoneHeightInDp, int tabletHeightInDp) =>
        MaxWidthWithHeightInDp(BannerUtils.IsTablet() ? tabletHeightInDp : phoneHeightInDp);

    public override string ToString() => RecordJson.Write(this);
}

public enum BannerPosition
{
    Bottom = 0,
    Top = 1,
    Middle = 2,
    TopLeft = 3,
    TopRight = 4,
    BottomLeft = 5,
    BottomRight = 6,
    Unset = 7,
}
