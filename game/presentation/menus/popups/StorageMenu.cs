using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows what is in store.</summary>
public sealed class StorageMenu() : WindowMenu(MenuType.Storage, "storage_menu")
{
    private const string Products = "storage.popup.list.content";

    private RemoveAdsOffer _removeAds = null!;

    internal static SceneObject Build()
    {
        var menu = new StorageMenu();
        return Ui.Window("Storage", 940, out menu.CloseButton, RemoveAdsOffer.Build(() => menu.Report("remove_ads"), out menu._removeAds)).With(menu).Children(
            Ui.Scroll("products").Wide().GrowTo(1100).Grid(columns: 4, rowHeight: 224, gap: 14).List(Products, Product),
            Ui.Column(gap: 20).ShownIn(Products, "null").Children(
                Ui.Image("ui/basket").Size(200, 200),
                Ui.Text("Nothing here yet.\nWhat you harvest comes in here.", Looks.Body)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _removeAds.Refresh();
    }

    protected override void Close()
    {
        GameServices.PlayEffect("uiclose");
        PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            Report("close");
            menuManager.Pop();
        });
    }

    private static UiPart Product() =>
        Ui.Box("product", Looks.Dent).Children(
            Ui.BoundImage("sprite").Size(120, 120).Top(20),
            Ui.BoundText("name", Looks.Small).Wide(10).Height(34).Bottom(12).Shrinks(),
            Ui.BoundText("value", Looks.Strong).BottomRight(14, 46));
}
