using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>Ads inside the game: icons over its interface, and ads that the game draws itself.</content>
internal sealed partial class AdPlugin
{
    /// <summary>The loader of each offer, by the name of the offer. Offers are removed when the program no longer needs them.</summary>
    private readonly Dictionary<string, ContentLoader> _loadersByOffer = new(StringComparer.Ordinal);

    /// <summary>
    /// Runs the given method if it belongs to ads inside the game, and returns its result. Returns null for any other method.
    /// </summary>
    /// <remarks>These are ads that the player opens with an icon, ads that the game draws in its scene, and offers.</remarks>
    private JavaValue? InvokePlacementMethod(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "createDAPView" when arguments is [_, var slot, var surface, int, int]:
                return new PlacementAd(this, slot as string ?? "", surface as string ?? "");
            case "precacheDAP" when arguments is [PlacementAd ad]:
                ad.Load();
                break;
            case "showDAPIcon" when arguments is [_, PlacementAd ad, int x, int y, int width, int height]:
                ad.ShowIcon(new Rect(x, y, width, height));
                break;
            case "hideDAPIcon" when arguments is [PlacementAd ad]:
                ad.HideIcon();
                break;
            case "destroyDAP" when arguments is [PlacementAd ad]:
                ad.Release();
                break;
            case "createQuenzaInGameAd" when arguments is [string slot, string surface]:
                return new InGameAd($"{slot}-{surface}");
            case "loadQuenzaInGameAd" or "loadNextAvailableQuenzaInGameAd" when arguments is [InGameAd ad, ..]:
                ad.Load();
                break;
            case "reportQuenzaInGameAdEvent" when arguments is [InGameAd, string name, string details]:
                Ads.AddEvent($"{name} {details}");
                break;
            case "destroyQuenzaInGameAd" when arguments is [InGameAd ad]:
                ad.IsReleased = true;
                break;
            default:
                return InvokeOfferMethod(method, arguments);
        }

        return JavaValue.None;
    }

    /// <summary>
    /// Runs the given method if it belongs to offers ("custom content"), which the game displays itself, and returns its result. Returns
    /// null for any other method.
    /// </summary>
    private JavaValue? InvokeOfferMethod(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "createCustomContentLoader" when arguments.IsEmpty:
                return new ContentLoader();
            case "loadCustomContent" when arguments is [_, ContentLoader loader, string slot]:
                loader.Load(slot, offerName => _loadersByOffer[offerName] = loader);
                break;
            case "destroyCustomContentLoader" when arguments is [ContentLoader loader]:
                loader.IsReleased = true;
                break;
            case "destroyCustomContent" when arguments is [string offerName]:
                _loadersByOffer.Remove(offerName);
                break;
            case "trackDisplayedCustomContent" or "trackFailedToDisplayCustomContent" or "trackClickedCustomContent"
                when arguments is [string offerName, ..]:
                Ads.AddEvent($"{method} {offerName}");
                break;
            case "trackAndHandleClickedCustomContent" when arguments is [string offerName, string url]:
                Ads.AddEvent($"{method} {offerName}");
                OpenOffer(offerName, url);
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    private void OpenOffer(string offerName, string url)
    {
        var isWebPage = Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) && parsedUrl.Scheme == Uri.UriSchemeHttps;
        if (isWebPage)
        {
            PlatformServices.Browser.Open(url);
        }

        if (_loadersByOffer.TryGetValue(offerName, out var loader))
        {
            loader.SendClickResult(offerName, url, error: isWebPage ? null : "The URL does not start with https:");
        }
    }
}
