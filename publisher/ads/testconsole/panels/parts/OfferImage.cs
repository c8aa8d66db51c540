using System.Collections;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Loads the pictures with which ads can be offered.</summary>
internal static class OfferImage
{
    private const int Patience = 10;
    private const int LargestFile = 8 << 20;

    /// <summary>A picture that does not come is reported.</summary>
    public static IEnumerator Download(string url, Action<Texture> show)
    {
        using var request = new WebRequest("GET", url) { Timeout = Patience, MaxResponseSize = LargestFile };
        request.Send();
        yield return request;
        if (request.ReadPicture(out var error) is { } picture)
        {
            show(picture);
            yield break;
        }

        var text = $"Retrieve Image URL {url}. Error: {error}";
        AdLogger.Info(text);
        Commons.ShowDebugUI(Commons.DebugUIType.Toast, text);
    }

    /// <summary>The picture in the size that the ad names, which no screen need exceed.</summary>
    public static Texture Fit(Texture picture, BrandedHudIcon icon)
    {
        var (width, height) = ((int)Math.Clamp(icon.width, 0, Screen.Width), (int)Math.Clamp(icon.height, 0, Screen.Height));
        return width > 0 && height > 0 ? Utils.ResizeTexture2D(picture, width, height) : picture;
    }

    /// <summary>All of the picture, placed by its lower left corner.</summary>
    public static Sprite Whole(Texture picture) => new(picture, new Rect(0, 0, 1, 1), default);
}
