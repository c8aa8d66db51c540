using Nexo;

namespace Orchado;

/// <summary>Preloads images in the sizes that a window needs.</summary>
internal static class ImagePreloader
{
    /// <summary>The minimum window height for full-size images in the user interface, in pixels.</summary>
    private const float MinFullSizeHeight = Screen.Height * 0.75f;

    /// <summary>
    /// Above this window height in pixels, and below <see cref="MaxMixedHeight"/>, a wide window shows a small farm with full-size images
    /// and a grown farm with half-size images.
    /// </summary>
    private const float MinMixedHeight = 1150;
    private const float MaxMixedHeight = 1620;
    private static readonly string[] FarmFolders = ["world", "crops", "particles", "buildings", "animals", "decorations", "fruits"];

    public static void PreloadForWindow(WindowShape shape, float density)
    {
        var height = shape.Height * density;
        var usesHalfSize = height < MinFullSizeHeight;
        _ = Resources.Preload(usesHalfSize);

        var isWide = shape.Width * 3 >= shape.Height * 4;
        if (isWide && height is > MinMixedHeight and < MaxMixedHeight)
        {
            _ = Resources.Preload(!usesHalfSize, FarmFolders);
        }
    }
}
