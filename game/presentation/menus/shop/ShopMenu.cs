using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>Sells buildings, decorations and animals.</summary>
public sealed class ShopMenu() : WindowMenu(MenuType.Shop, "shop_menu")
{
    private const float SmallCard = 330;
    private const float WideCard = 410;
    private const float Gap = 14;

    /// <summary>The sheet in a wide window, on which all that is sold stands side by side.</summary>
    private const float BroadSheet = 2040;
    private const float LowCard = 300;
    private const float UprightSheet = 1000;
    private const float UprightShelf = 880;
    private const float ShelfEdges = 62;
    private static readonly string[] Shelves = ["building", "decoration", "animal"];

    public UITabNavigation tabNavigation = null!;
    public ListComponentBinding scrollView = null!;

    /// <summary>The sheet with the tabs and the list.</summary>
    public SceneObject shopContainer = null!;
    public SceneObject RemoveAdsContainer = null!;
    public Button RemoveAdsButton = null!;
    public Label RemoveAdsText = null!;
    public ShopUIController shopUiController = null!;

    /// <summary>How much each shelf sold when the player came last.</summary>
    private readonly Dictionary<string, int> _known = [];

    /// <summary>Where the player has left each shelf.</summary>
    private readonly Dictionary<string, Vector2> _left = [];
    private string _shelf = "";
    private Rectangle _shelfBoard = null!;

    /// <summary>What the player has gone to on this visit.</summary>
    private string? _wanted;
    private RemoveAdsOffer? _removeAds;

    /// <summary>Few things of a kind are praised on wide cards; many stand side by side.</summary>
    private static bool HasWideCards => UiUtils.Shop.GetCurrentTab() != "decoration";

    private string Shelf => tabNavigation.activeTabID switch
    {
        "building" => "shop_buildings",
        "decoration" => "shop_decorations",
        _ => "shop_animals",
    };

    internal static SceneObject Build()
    {
        var menu = new ShopMenu();
        var offer = RemoveAdsOffer.Build(static offer => offer.TopRight(46, 106), out menu.RemoveAdsContainer, out menu.RemoveAdsButton, out menu.RemoveAdsText);
        return Ui.Window("Shop", UprightSheet, out menu.CloseButton, out menu.shopContainer, offer)
            .PlaceSheetBelow(WideDisplay.Covered.Top).AdaptToWindow(_ => menu.FitWindow()).With(menu).Children(
            Ui.Column(gap: -10).FillWidth(-14).Children(
                Ui.Row(gap: 10).With<UITabNavigation>().StoreIn(out menu.tabNavigation).Children(
                    Tab("building", "Buildings"),
                    Tab("decoration", "Decorations"),
                    Tab("animal", "Animals")),
                Ui.Box("shelf", Styles.Card).FillWidth().Height(UprightShelf).StoreIn(out menu._shelfBoard).Children(
                    Ui.Scroll("items").AdaptToWindow(static items => _ = Layout.IsWide ? items.Fill(sides: 28, top: 26, bottom: 36) : items.Fill(sides: 16, top: 16, bottom: 26)).Grid(columns: 3, rowHeight: SmallCard, gap: Gap)
                        .List("shop.popup.list.content", Item).StoreIn(out menu.scrollView).With<ListEdgeFade>())));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();

        // The player may have reached a new level since the last visit.
        UiUtils.Shop.UpdateShopList(UiUtils.Shop.GetCurrentTab());
        ChooseShelf();
        _removeAds!.Refresh();
    }

    /// <summary>The list may be filled before the shop is opened for the first time; its cards are built right after this.</summary>
    protected override void OnCreated()
    {
        _removeAds = new RemoveAdsOffer(shopContainer, RemoveAdsContainer, RemoveAdsText);
        scrollView.OnListItemsCreatedEvent += ArrangeCards;
    }

    protected override void OnStart()
    {
        base.OnStart();
        RemoveAdsButton.Clicked += BuyRemoveAds;
        tabNavigation.AddListener(OnTabSelected);
        _wanted = null;
        ChooseShelf();
        shopUiController = new ShopUIController(scrollView);
    }

    protected override void OnUpdate() => _removeAds!.Update();

    protected override void onCloseButtonClicked()
    {
        GameServices.PlayEffect("uiclose");
        _wanted = null;
        PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            AnalyticsUtils.SendUIEvent("close", Shelf + "_menu");
            menuManager.Pop();
        });
    }

    private static UiBuilder Tab(string id, string name)
    {
        var tab = new UITab { id = id };
        return Ui.Box(name).Size(276, 126).With<Button>(button => button.DisabledTint = Color.White).With(tab).Children(
            Ui.Image("ui/tab").Fill().StoreIn(out tab.background),
            Ui.Column().Children(
                Ui.Image($"ui/tab-{id}").Size(62, 62),
                Ui.Text(name, Styles.Small).StoreIn(out tab.text)));
    }

    private static UiBuilder Item() => (HasWideCards ? WideItem() : SmallItem()).LockedBy("state");

    private static UiBuilder SmallItem() =>
        Ui.Box("item", Styles.Card).Children(
            Ui.Name("name", Styles.Small).FillWidth(20).Height(44).Top(18).ShrinkToFit(),
            Ui.BoundImage("image").BindColor("image.color").AdaptToWindow(static image => image.Size(180, Layout.IsWide ? 152 : 170)).Top(66),
            Ui.Text("", Styles.Body).BindText("price", FarmParts.Gold).ShrinkToFit(240).Bottom(34).ShownIn("state", "unlocked"),
            Ui.LockedUntil("unlockLevel", right: 16, top: 66));

    /// <summary>A large picture, and beside it what one gets for the gold.</summary>
    private static UiBuilder WideItem() =>
        Ui.Box("item", Styles.Card).Children(
            Ui.Box("picture").Size(370, 354).Left(22).Offset(0, 5).Children(
                Ui.Box("meadow", Styles.Stage).Fill().ShownIn("state", "unlocked"),
                Ui.Box("not yet", Styles.RecessedPanel).Fill().ShownIn("state", "locked"),
                Ui.BoundImage("image").BindColor("image.color").Size(310, 310)),
            Ui.Box("facts").Size(420, 350).AdaptToWindow(static facts => facts.Right(Layout.IsWide ? 62 : 20)).Offset(0, 5).Children(
                Ui.Name("name", Styles.Headline).FillWidth(10).Height(64).Top(-2).ShrinkToFit(),
                Ui.BoundText("info", Styles.Small).Wrap(390).Top(66),
                Ui.Row(gap: 12).Top(148).Children(
                    Product(0),
                    Product(1),
                    Product(2),
                    Product(3)),
                Ui.Row(gap: 28).Bottom(4).ShownIn("state", "unlocked").Children(
                    Ui.Fields("size", 46),
                    Ui.Box("price", Styles.Green).Row().Children(
                        Ui.Text("", Styles.Strong).BindText("price", FarmParts.Gold).ShrinkToFit(220))),
                Ui.LockedUntil("unlockLevel")));

    private static UiBuilder Product(int number) =>
        Ui.BoundImage($"product.{number}.image").Size(80, 80).ShownIf($"product.{number}.active");

    private static int CountOffers(string shelf) => shelf switch
    {
        "building" => ConfigUtils.config.buildings.Keys.Count(BuildingUtils.IsBuildingUnlocked),
        "decoration" => ConfigUtils.config.decoration.Keys.Count(DecorationUtils.IsDecorationUnlocked),
        _ => ConfigUtils.config.animals.Keys.Count(AnimalUtils.IsAnimalUnlocked),
    };

    /// <summary>Goes to a building or an animal that is new, and leaves a shelf that sells nothing yet unless the player wants to see it.</summary>
    private void ChooseShelf()
    {
        var current = UiUtils.Shop.GetCurrentTab();
        var chosen = Array.Find(["building", "animal"], shelf => CountOffers(shelf) > _known.GetValueOrDefault(shelf, int.MaxValue))
            ?? (current == _wanted || CountOffers(current) > 0 ? current : Array.Find(Shelves, static shelf => CountOffers(shelf) > 0));
        Array.ForEach(Shelves, shelf => _known[shelf] = CountOffers(shelf));
        if (chosen != null && chosen != current)
        {
            UiUtils.Shop.UpdateTabs(chosen);
            GoTo(chosen);
        }
    }

    /// <summary>Places the cards for what they show and for the window: side by side in a wide one, and on an upright screen below one another.</summary>
    private void ArrangeCards()
    {
        var cards = scrollView.Object.Get<ScrollView>()!.Content!.Object.Get<Grid>()!;
        var (columns, height) = (HasWideCards, Layout.IsWide) switch
        {
            (true, true) => (2, WideCard),
            (true, false) => (1, WideCard),
            (false, true) => (6, LowCard),
            (false, false) => (3, SmallCard),
        };
        (cards.Columns, cards.CellSize) = (columns, new Vector2(0, height));

        var sheet = shopContainer.Get<Rectangle>()!;
        sheet.SizeDelta = sheet.SizeDelta with { X = Layout.IsWide ? BroadSheet : UprightSheet };
        var rows = HasWideCards ? 1 : 3;
        _shelfBoard.SizeDelta = _shelfBoard.SizeDelta with { Y = Layout.IsWide ? ShelfEdges + (rows * (height + Gap)) - Gap : UprightShelf };
    }

    private void FitWindow()
    {
        if (_removeAds != null)
        {
            ArrangeCards();
            _removeAds.Place();
        }
    }

    private void BuyRemoveAds()
    {
        Report("remove_ads");
        _removeAds!.Buy();
    }

    private void OnTabSelected(string id)
    {
        Report(Shelf);
        _wanted = id;
        GoTo(id);
    }

    private void GoTo(string id)
    {
        var list = scrollView.Object.Get<ScrollView>()!;
        list.Stop();
        _left[_shelf] = list.Content!.AnchoredPosition;
        _shelf = id;
        UiUtils.Shop.UpdateShopList(id);
        list.Content.AnchoredPosition = _left.GetValueOrDefault(id);
    }
}
