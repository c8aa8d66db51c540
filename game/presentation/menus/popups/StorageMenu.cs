/*
 * Builds the storage window, with a product grid, a hint for the empty state and a card for
 * removing ads, and leaves the card's work to a RemoveAdsOffer. Build fills the public control
 * fields, from which OnCreated makes the offer; opening the menu refreshes it and each frame
 * updates it. Closing runs through a check for a deferred purchase, and the menu is popped only in
 * that check's callback.
 */
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Lists the products in the player's storage.</summary>
public sealed class StorageMenu() : WindowMenu(MenuType.Storage, "storage_menu")
{
    /// <summary>
    /// Bound by both the grid and the empty hint, so the two must keep using the same path.
    /// </summary>
    private const string ListPath = "storage.popup.list.content";

    public ListComponentBinding scrollView = null!;

    /// <summary>The sheet that contains the list of products.</summary>
    public SceneObject container = null!;
    public SceneObject RemoveAdsContainer = null!;
    public Button RemoveAdsButton = null!;
    public Label RemoveAdsPriceText = null!;

    private RemoveAdsOffer? _removeAdsOffer;

    internal static SceneObject Build()
    {
        var menu = new StorageMenu();
        var removeAdsOffer = RemoveAdsOffer.Build(
            static card => card.Bottom(50), out menu.RemoveAdsContainer, out menu.RemoveAdsButton, out menu.RemoveAdsPriceText);
        var window = Ui.Window("Storage", 940, out menu.CloseButton, out menu.container, removeAdsOffer);
        // The layout callback tolerates null because the offer does not exist until OnCreated has
        // run.
        return window.PlaceSheetBelow(InGameLayout.CoveredInsets.Top).AdaptToWindow(_ => menu._removeAdsOffer?.UpdateLayout()).With(menu).Children(
            Ui.Scroll("products").WideWithScrollIndicator().FitHeight(1100)
                .Grid(columns: 4, rowHeight: 258, gap: 14).ShowInColumns(maxRows: 4, additionalColumnWidth: 30)
                .List(ListPath, BuildProduct).StoreIn(out menu.scrollView),
            Ui.Column(gap: 20).ShownForValues(ListPath, ListComponentBinding.EmptyListValue).Children(
                Ui.Image("ui/basket").Size(200, 200),
                Ui.Text("Nothing here yet.\nWhat you harvest goes in here.", Styles.Body)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        // Relies on OnCreated having run, as do OnUpdate and BuyRemoveAds.
        _removeAdsOffer!.Refresh();
    }

    protected override void OnCreated() =>
        _removeAdsOffer = new RemoveAdsOffer(container, RemoveAdsContainer, RemoveAdsPriceText, wideSheetPadding: 116);

    protected override void OnStart()
    {
        base.OnStart();
        RemoveAdsButton.Clicked += BuyRemoveAds;
    }

    protected override void OnUpdate() => _removeAdsOffer!.Update();

    /// <summary>
    /// Replaces the base version without calling it. The sound plays at once, but the event and Pop
    /// wait for the callback, so the menu stays open until it runs. Calling the base method as well
    /// would pop twice.
    /// </summary>
    protected override void onCloseButtonClicked()
    {
        GameServices.PlayEffect("uiclose");
        PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            SendEvent("close");
            menuManager.Pop();
        });
    }

    private void BuyRemoveAds()
    {
        SendEvent("remove_ads");
        _removeAdsOffer!.Buy();
    }

    private static UiBuilder BuildProduct() =>
        Ui.Box("product", Styles.RecessedPanel).Children(
            Ui.BoundImage("sprite").Size(120, 120).Top(16),
            Ui.BoundText("name", Styles.Small with { Size = 30 }).Height(74).Bottom(8)
                .AdaptToWindow(static name => name.FillWidth(Layout.IsWide ? 3 : 10))
                .With<Label>(static label =>
                {
                    label.Wraps = true;
                    label.BalancesLines = true;
                }).ShrinkToFit(),
            Ui.Text("", Styles.Strong).With(new AmountBinding { path = "value" }).ShrinkToFit(160).BottomRight(14, 82));
}
