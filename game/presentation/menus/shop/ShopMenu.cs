using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Sells buildings, decorations and animals.</summary>
public sealed class ShopMenu() : WindowMenu(MenuType.Shop, "shop_menu")
{
    public UITabNavigation tabNavigation = null!;
    public ListComponentBinding scrollView = null!;

    private RemoveAdsOffer _removeAds = null!;

    private string Shelf => tabNavigation.activeTabID switch
    {
        "building" => "shop_buildings",
        "decoration" => "shop_decorations",
        _ => "shop_animals",
    };

    internal static SceneObject Build()
    {
        var menu = new ShopMenu();
        return Ui.Window("Shop", 1000, out menu.CloseButton, RemoveAdsOffer.Build(() => menu.Report("remove_ads"), out menu._removeAds)).With(menu).Children(
            Ui.Column(gap: -10).Wide(-14).Children(
                Ui.Row(gap: 10).With<UITabNavigation>().Out(out menu.tabNavigation).Children(
                    Tab("building", "Buildings"),
                    Tab("decoration", "Decorations"),
                    Tab("animal", "Animals")),
                Ui.Box("shelf", Looks.Card).Wide().Height(880).Children(
                    Ui.Scroll("items").Fill(sides: 16, top: 16, bottom: 26).Grid(columns: 3, rowHeight: 330, gap: 14)
                        .List("shop.popup.list.content", Item).Out(out menu.scrollView))));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _removeAds.Refresh();
    }

    protected override void OnStart()
    {
        base.OnStart();
        tabNavigation.AddListener(OnTabSelected);
        _ = new ShopUIController(scrollView);
    }

    protected override void Close()
    {
        GameServices.PlayEffect("uiclose");
        PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            AnalyticsUtils.SendUIEvent("close", Shelf + "_menu");
            menuManager.Pop();
        });
    }

    private static UiPart Tab(string id, string name)
    {
        var tab = new UITab
        {
            id = id,
            activeBackground = Resources.Sprite("ui/tab-active")!,
            deactiveBackground = Resources.Sprite("ui/tab")!,
        };
        return Ui.Box(name).Size(276, 126).With<Button>(button => button.DisabledTint = Color.White).With(tab).Children(
            Ui.Image("ui/tab").Fill().Out(out tab.background),
            Ui.Column().Children(
                Ui.Image($"ui/tab-{id}").Size(62, 62),
                Ui.Text(name, Looks.Small).Out(out tab.text)));
    }

    private static UiPart Item() =>
        Ui.Box("item", Looks.Card).LockedBy("state").Children(
            Ui.Name("name", Looks.Small).Wide(20).Height(44).Top(18).Shrinks(),
            Ui.BoundImage("image").BindColor("image.color").Size(180, 170).Top(66),
            Ui.Text("", Looks.Body).BindText("price", Kit.Gold).Bottom(34).ShownIn("state", "unlocked"),
            Ui.LockedUntil("unlockLevel"));

    private void OnTabSelected(string id)
    {
        Report(Shelf);
        UiUtils.Shop.UpdateShopList(id);
    }
}
