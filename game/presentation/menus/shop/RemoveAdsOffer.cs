using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a game without advertisements, below the sheet of a menu. It is there only while the shop sells it and the player lacks it.</summary>
internal sealed class RemoveAdsOffer : Component
{
    private Label _price = null!;
    private Action _onBuy = null!;

    /// <param name="onBuy">Reports the purchase that begins.</param>
    public static UiPart Build(Action onBuy, out RemoveAdsOffer offer)
    {
        offer = new RemoveAdsOffer { _onBuy = onBuy };
        return Ui.Offer(
            Ui.Image("ui/no-ads").Size(110, 110),
            Ui.Text("No more ads", Looks.Headline),
            Ui.Button("", Looks.Green).Named("offer button").Out(out offer._price).OnClick(offer.Buy)).With(offer).Hidden();
    }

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

    private void Show(bool isSold)
    {
        var product = isSold ? GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds) : null;
        _price.Text = product?.localPrice ?? "";
        Object.SetActive(product != null);
    }

    private void Buy()
    {
        _onBuy();
        new Purchase(StoreConfig.RemoveAds, "Remove Ads") { Ended = _ => Refresh() }.Start();
    }
}
