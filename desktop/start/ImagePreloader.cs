using Nexo;

namespace Orchado;

/// <summary>Preloads images in the sizes that a window needs.</summary>
internal static class ImagePreloader
{
    /// <summary>The minimum window height for full-size images in the user interface, in pixels.</summary>
    private const float MinFullSizeHeight = Screen.Height * 0.75f;

    /// <summary>
    /// The lower limit of the window heights, in pixels, at which a wide window needs images in both sizes: full-size images for a small
    /// farm and half-size images for a farm that has grown.
    /// </summary>
    private const float MinMixedHeight = 1150;
    /// <summary>The upper limit of the window heights at which a wide window needs images in both sizes, in pixels.</summary>
    private const float MaxMixedHeight = 1620;

    private static readonly string[] FarmFolders = ["world", "crops", "particles", "buildings", "animals", "decorations", "fruits"];

    /// <summary>Starts loading the images in the background, in the size that suits the window.</summary>
    /// <param name="pixelDensity">The number of pixels per unit of the window system.</param>
    public static void PreloadForWindow(WindowShape shape, float pixelDensity)
    {
        var heightInPixels = shape.Height * pixelDensity;
        var usesHalfSize = heightInPixels < MinFullSizeHeight;
        _ = Resources.Preload(usesHalfSize);

        // An aspect ratio of 4:3 or more.
        var isWide = shape.Width * 3 >= shape.Height * 4;
        if (isWide && heightInPixels is > MinMixedHeight and < MaxMixedHeight)
        {
            // The images of the farm are needed in the other size as well.
            _ = Resources.Preload(!usesHalfSize, FarmFolders);
        }
    }
}
