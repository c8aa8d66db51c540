using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a game without advertisements. It is there only while the shop sells it and the player lacks it.</summary>
/// <param name="sheet">The sheet of the menu, which moves up to make room.</param>
/// <param name="offer">Hangs below the sheet, and lies on that of a wide window.</param>
/// <param name="room">What the sheet of a wide window keeps free for it at its foot.</param>
internal sealed class RemoveAdsOffer(SceneObject sheet, SceneObject offer, Label price, float room = 0)
{
    /// <summary>Its size beside the tabs of the shop, where it has no more room.</summary>
    private const float OnSheet = 0.65f;
    private static readonly Vector2 Raised = new(0, 125);
    private readonly Insets _padding = sheet.Get<LayoutGroup>()!.Padding;

    /// <param name="inWide">Gives it a place on the sheet of a wide window.</param>
    public static UiBuilder Build(Action<UiBuilder> inWide, out SceneObject offer, out Button button, out Label price) =>
        Ui.Offer(
            Ui.Image("ui/no-ads").Size(110, 110),
            Ui.Text("Remove Ads", Styles.Headline),
            Ui.Button("", Styles.Green).Named("offer button").StoreIn(out button).StoreIn(out price)).Hidden().StoreIn(out offer)
            .AdaptToWindow(offer => inWide(offer.Scaled(OnSheet)), static offer => offer.PlaceBelow(24).Scaled(1));

    /// <summary>Asks the shop, when nobody has done so, and shows or hides the offer.</summary>
    public void Refresh()
    {
        var store = GameServices.GetStore();
        if (GameServices.GetStoreManager().hasRemoveAds)
        {
            Show(false);
        }
        else if (store.didFetchProducts)
        {
            Show(true);
        }
        else
        {
            store.FetchProducts(Show);
        }
    }

    /// <summary>Called each frame: a purchase may be approved while the menu is open.</summary>
    public void Update()
    {
        if (offer.ActiveSelf && StoreManager.Owns(StoreConfig.RemoveAds))
        {
            Show(false);
        }
    }

    public void Buy() => new Purchase(StoreConfig.RemoveAds, "Remove Ads") { Ended = _ => Refresh() }.Start();

    /// <summary>
    /// Makes room for the offer. The banner pushes down the purse, which stands above the sheet; in a wide window there is room for all of them.
    /// </summary>
    public void Place()
    {
        var isOnSheet = Layout.IsWide && offer.ActiveSelf;
        sheet.Get<LayoutGroup>()!.Padding = _padding with { Bottom = _padding.Bottom + (isOnSheet ? room : 0) };
        if (!Layout.IsWide)
        {
            sheet.Get<Rectangle>()!.AnchoredPosition = offer.ActiveSelf ? Raised - new Vector2(0, WideDisplay.RoomForBanner) : Vector2.Zero;
        }
    }

    private void Show(bool isSold)
    {
        var product = isSold ? GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds) : null;
        price.Text = product is { } sold ? UiUtils.FormatPrice(sold) : "";
        offer.SetActive(product != null);
        Place();
    }
}
