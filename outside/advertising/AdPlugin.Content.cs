using Nexo;
using Outside.Phone;

namespace Outside.Advertising;

/// <content>Ads that take their place within the game: icons over its interface, and those that it draws itself.</content>
internal sealed partial class AdPlugin
{
    /// <summary>Who has brought each offer that the program still has.</summary>
    private readonly Dictionary<string, ContentLoader> _offers = new(StringComparer.Ordinal);

    private JavaValue? AboutContent(string method, ReadOnlySpan<object?> arguments)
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
                ad.End();
                break;
            case "createQuenzaInGameAd" when arguments is [string slot, string surface]:
                return new InGameAd($"{slot}-{surface}");
            case "loadQuenzaInGameAd" or "loadNextAvailableQuenzaInGameAd" when arguments is [InGameAd ad, ..]:
                ad.Load();
                break;
            case "reportQuenzaInGameAdEvent" when arguments is [InGameAd, string name, string details]:
                Ads.Note($"{name} {details}");
                break;
            case "destroyQuenzaInGameAd" when arguments is [InGameAd ad]:
                ad.IsReleased = true;
                break;
            default:
                return AboutOffers(method, arguments);
        }

        return JavaValue.None;
    }

    private JavaValue? AboutOffers(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "createCustomContentLoader" when arguments.IsEmpty:
                return new ContentLoader();
            case "loadCustomContent" when arguments is [_, ContentLoader loader, string slot]:
                loader.Load(slot, name => _offers[name] = loader);
                break;
            case "destroyCustomContentLoader" when arguments is [ContentLoader loader]:
                loader.IsReleased = true;
                break;
            case "destroyCustomContent" when arguments is [string name]:
                _offers.Remove(name);
                break;
            case "trackDisplayedCustomContent" or "trackFailedToDisplayCustomContent" or "trackClickedCustomContent" when arguments is [string name, ..]:
                Ads.Note($"{method} {name}");
                break;
            case "trackAndHandleClickedCustomContent" when arguments is [string name, string address]:
                Ads.Note($"{method} {name}");
                Open(name, address);
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    private void Open(string offer, string address)
    {
        var isPage = Uri.TryCreate(address, UriKind.Absolute, out var target) && target.Scheme == Uri.UriSchemeHttps;
        if (isPage)
        {
            PlatformServices.Browser.Open(address);
        }

        if (_offers.TryGetValue(offer, out var loader))
        {
            loader.TellClick(offer, address, isPage ? null : "This is no address of a page.");
        }
    }
}
