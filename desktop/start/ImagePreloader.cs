using Nexo;

namespace Orchado;

/// <summary>Preloads images in the sizes that the window needs: full size, half size or both.</summary>
internal static class ImagePreloader
{
    /// <summary>The minimum window height for full-size images in the user interface, in pixels.</summary>
    private const float MinFullSizeHeight = Screen.Height * 0.75f;

    /// <summary>
    /// The window height in pixels above which a wide window needs the farm's images in both sizes. Below it, half-size images are
    /// sufficient.
    /// </summary>
    private const float MinHeightForBothSizes = 1150;

    /// <summary>
    /// The window height in pixels below which a wide window needs the farm's images in both sizes. Above it, full-size images are
    /// sufficient.
    /// </summary>
    private const float MaxHeightForBothSizes = 1620;

    private static readonly string[] FarmFolders = ["world", "crops", "particles", "buildings", "animals", "decorations", "fruits"];

    /// <summary>Starts loading the images in the background, in the size that suits the window.</summary>
    /// <param name="pixelDensity">The number of pixels per unit of the window system.</param>
    public static void PreloadForWindow(WindowSize size, float pixelDensity)
    {
        var heightInPixels = size.Height * pixelDensity;
        var usesHalfSize = heightInPixels < MinFullSizeHeight;
        _ = Resources.Preload(usesHalfSize);

        // An aspect ratio of 4:3 or more.
        var isWide = size.Width * 3 >= size.Height * 4;
        if (isWide && heightInPixels is > MinHeightForBothSizes and < MaxHeightForBothSizes)
        {
            // Between the two heights, a small farm needs full-size images, and a farm that has grown needs half-size images.
            _ = Resources.Preload(!usesHalfSize, FarmFolders);
        }
    }
}
