using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The offer to remove advertisements. Hidden if the store does not sell it or the player already owns it.</summary>
/// <param name="sheet">The menu's main panel (the sheet), which moves up to make space for the offer.</param>
/// <param name="offer">The offer's card, placed below the panel or, in a wide window, on it.</param>
/// <param name="wideSheetPadding">The additional padding at the bottom of the menu's panel in a wide window.</param>
internal sealed class RemoveAdsOffer(SceneObject sheet, SceneObject offer, Label price, float wideSheetPadding = 0)
{
    /// <summary>The scale of the offer in a wide window, where it is on the menu's panel and must fit beside the shop's tabs.</summary>
    private const float ScaleOnSheet = 0.65f;
    private static readonly Vector2 SheetOffset = new(0, 125);
    private readonly Insets _padding = sheet.Get<LayoutGroup>()!.Padding;

    /// <param name="placeOnSheet">Sets the offer's position on the menu's panel in a wide window.</param>
    public static UiBuilder Build(Action<UiBuilder> placeOnSheet, out SceneObject offer, out Button button, out Label price) =>
        Ui.OfferCard(
            Ui.Image("ui/no-ads").Size(110, 110),
            Ui.Text("Remove Ads", Styles.Headline),
            Ui.Box("price", Styles.Green).Row().Children(Ui.Text("", Styles.Strong).StoreIn(out price)))
            .Named("offer button").With<Button>().StoreIn(out button).Hidden().StoreIn(out offer)
            .AdaptToWindow(card => placeOnSheet(card.Scaled(ScaleOnSheet)), static card => card.PlaceBelow(24).Scaled(1));

    /// <summary>
    /// Shows the offer if the store sells it and the player does not own it yet, otherwise hides it. Fetches the store's products first if
    /// necessary.
    /// </summary>
    public void Refresh()
    {
        var store = GameServices.GetStore();
        if (GameServices.GetStoreManager().hasRemoveAds)
        {
            UpdateVisibility(isAvailable: false);
        }
        else if (store.didFetchProducts)
        {
            UpdateVisibility(isAvailable: true);
        }
        else
        {
            store.FetchProducts(UpdateVisibility);
        }
    }

    /// <summary>Hides the offer if a purchase is approved while the menu is open. Must be called every frame.</summary>
    public void Update()
    {
        if (offer.ActiveSelf && StoreManager.OwnsPermanently(StoreConfig.RemoveAds))
        {
            UpdateVisibility(isAvailable: false);
        }
    }

    public void Buy() => new Purchase(StoreConfig.RemoveAds, "Remove Ads") { OnEnded = _ => Refresh() }.Start();

    /// <summary>Makes space for the offer by moving the menu's panel up or, in a wide window, by adding padding to the panel.</summary>
    /// <remarks>If there is an ad banner, the panel moves less, because the banner also moves the gold counter above the panel.</remarks>
    public void UpdateLayout()
    {
        var layout = sheet.Get<LayoutGroup>()!;
        if (Layout.IsWide)
        {
            var addedPadding = offer.ActiveSelf ? wideSheetPadding : 0;
            layout.Padding = _padding with { Bottom = _padding.Bottom + addedPadding };
            return;
        }

        layout.Padding = _padding;
        var offset = SheetOffset - new Vector2(0, InGameLayout.BannerHeight);
        sheet.Get<UiTransform>()!.AnchoredPosition = offer.ActiveSelf ? offset : Vector2.Zero;
    }

    private void UpdateVisibility(bool isAvailable)
    {
        var product = isAvailable ? GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds) : null;
        price.Text = product is { } soldProduct ? UiUtils.FormatPrice(soldProduct) : "";
        offer.SetActive(product != null);
        UpdateLayout();
    }
}
