using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Downloads the images used to offer ads to the player.</summary>
internal static class OfferImage
{
    private const int TimeoutSeconds = 10;
    private const int MaxFileSize = 8 * 1024 * 1024;

    /// <summary>Downloads an image, and passes it to the callback. Shows a message if the download fails.</summary>
    public static IEnumerator Download(string url, Action<Texture> onDownloaded)
    {
        using var request = new WebRequest("GET", url) { Timeout = TimeoutSeconds, MaxResponseSize = MaxFileSize };
        request.Send();
        yield return request;
        var image = request.ReadImage(out var error);
        if (image != null)
        {
            onDownloaded(image);
            yield break;
        }

        var message = $"Retrieve Image URL {url}. Error: {error}";
        AdLogger.Info(message);
        Commons.ShowDebugUI(Commons.DebugUIType.Toast, message);
    }

    /// <summary>Resizes an image to the size requested by its ad, limited to the screen size.</summary>
    public static Texture ResizeForIcon(Texture image, BrandedHudIcon icon)
    {
        var width = (int)Math.Clamp(icon.width, 0, Screen.Width);
        var height = (int)Math.Clamp(icon.height, 0, Screen.Height);
        return width > 0 && height > 0 ? Utils.ResizeTexture2D(image, width, height) : image;
    }

    /// <summary>Creates a sprite from a whole image, with the pivot at its lower-left corner.</summary>
    public static Sprite CreateSprite(Texture image) => new(image, new Rect(0, 0, 1, 1), pivot: default);
}
