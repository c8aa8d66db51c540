using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>Ads inside the game: icons over its interface, and ads that the game draws itself.</content>
internal sealed partial class AdPlugin
{
    /// <summary>The loader of each offer, by the name of the offer. Offers are removed when the program no longer needs them.</summary>
    private readonly Dictionary<string, ContentLoader> _loadersByOffer = new(StringComparer.Ordinal);

    /// <summary>
    /// Runs the given method if it belongs to ads that the player opens with an icon inside the game. Otherwise returns null.
    /// </summary>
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
    /// Runs the given method if it belongs to offers, whose data the game receives and displays itself. Otherwise returns null.
    /// </summary>
    private JavaValue? InvokeOfferMethod(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "createCustomContentLoader" when arguments.IsEmpty:
                return new ContentLoader();
            case "loadCustomContent" when arguments is [_, ContentLoader loader, string slot]:
                loader.Load(slot, name => _loadersByOffer[name] = loader);
                break;
            case "destroyCustomContentLoader" when arguments is [ContentLoader loader]:
                loader.IsReleased = true;
                break;
            case "destroyCustomContent" when arguments is [string name]:
                _loadersByOffer.Remove(name);
                break;
            case "trackDisplayedCustomContent" or "trackFailedToDisplayCustomContent" or "trackClickedCustomContent"
                when arguments is [string name, ..]:
                Ads.AddEvent($"{method} {name}");
                break;
            case "trackAndHandleClickedCustomContent" when arguments is [string name, string url]:
                Ads.AddEvent($"{method} {name}");
                OpenOffer(name, url);
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    private void OpenOffer(string offer, string url)
    {
        var isWebPage = Uri.TryCreate(url, UriKind.Absolute, out var parsedUrl) && parsedUrl.Scheme == Uri.UriSchemeHttps;
        if (isWebPage)
        {
            PlatformServices.Browser.Open(url);
        }

        if (_loadersByOffer.TryGetValue(offer, out var loader))
        {
            loader.SendClickResult(offer, url, error: isWebPage ? null : "The URL does not start with https:");
        }
    }
}
