using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>The shop for buildings, decorations and animals.</summary>
public sealed class ShopMenu() : WindowMenu(MenuType.Shop, "shop_menu")
{
    private const float SmallCardHeight = 330;
    private const float WideCardHeight = 410;
    private const float CardGap = 14;

    /// <summary>The width of the shop's panel in a wide window, where all items of a tab are visible at once. In canvas units.</summary>
    private const float WideSheetWidth = 2040;
    private const float LowCardHeight = 300;
    private const float SheetWidth = 1000;
    private const float ListHeight = 880;
    private const float ListPadding = 62;
    private static readonly string[] TabIds = ["building", "decoration", "animal"];

    public UITabNavigation tabNavigation = null!;
    public ListComponentBinding scrollView = null!;

    /// <summary>The panel that contains the shop's tabs and the list of items.</summary>
    public SceneObject shopContainer = null!;
    public SceneObject RemoveAdsContainer = null!;
    public Button RemoveAdsButton = null!;
    public Label RemoveAdsText = null!;
    public ShopUIController shopUiController = null!;

    /// <summary>The number of unlocked items in each tab when the shop was last opened.</summary>
    private readonly Dictionary<string, int> _lastItemCounts = [];

    /// <summary>The scroll position of each tab.</summary>
    private readonly Dictionary<string, Vector2> _scrollPositions = [];
    private string _shownTab = "";
    private UiTransform _listBackground = null!;

    /// <summary>The tab that the player has selected since the shop was opened, or null if they have not selected one.</summary>
    private string? _selectedTab;
    private RemoveAdsOffer? _removeAdsOffer;

    /// <summary>Whether the tab shows few items on large cards instead of many on small ones.</summary>
    private static bool HasWideCards => UiUtils.Shop.GetCurrentTab() != "decoration";

    /// <summary>
    /// The name of the tab in analytics events. This is the tab that the player has selected last, even if the shop shows another one.
    /// </summary>
    private string TabAnalyticsName => tabNavigation.activeTabID switch
    {
        "building" => "shop_buildings",
        "decoration" => "shop_decorations",
        _ => "shop_animals",
    };

    internal static SceneObject Build()
    {
        var menu = new ShopMenu();
        var removeAdsOffer = RemoveAdsOffer.Build(
            static card => card.TopRight(46, 106), out menu.RemoveAdsContainer, out menu.RemoveAdsButton, out menu.RemoveAdsText);
        return Ui.Window("Shop", SheetWidth, out menu.CloseButton, out menu.shopContainer, removeAdsOffer)
            .PlaceSheetBelow(InGameLayout.CoveredInsets.Top).AdaptToWindow(_ => menu.UpdateLayout()).With(menu).Children(
            Ui.Column(gap: -10).FillWidth(-14).Children(
                menu.BuildTabs(),
                menu.BuildItemList()));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();

        // The player may have reached a new level since the last visit.
        UiUtils.Shop.UpdateShopList(UiUtils.Shop.GetCurrentTab());
        SelectInitialTab();
        _removeAdsOffer!.Refresh();
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();

        // The shop also disappears while a dialog covers it.
        if (presentingMenu == null)
        {
            _selectedTab = null;
        }
    }

    /// <summary>
    /// Subscribes to the events of the item list early, because the list may be filled before the shop is opened for the first time.
    /// </summary>
    protected override void OnCreated()
    {
        _removeAdsOffer = new RemoveAdsOffer(shopContainer, RemoveAdsContainer, RemoveAdsText);
        scrollView.OnListItemsCreatedEvent += UpdateCardLayout;
    }

    protected override void OnStart()
    {
        base.OnStart();
        RemoveAdsButton.Clicked += BuyRemoveAds;
        tabNavigation.AddListener(OnTabSelected);
        // The tab bar has just reported its first tab, which the player has not selected.
        _selectedTab = null;
        SelectInitialTab();
        shopUiController = new ShopUIController(scrollView);
    }

    protected override void OnUpdate() => _removeAdsOffer!.Update();

    protected override void onCloseButtonClicked()
    {
        GameServices.PlayEffect("uiclose");
        PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            AnalyticsUtils.SendUIEvent("close", TabAnalyticsName + "_menu");
            menuManager.Pop();
        });
    }

    private static void PlaceList(UiBuilder list)
    {
        if (Layout.IsWide)
        {
            list.Fill(sides: 28, top: 26, bottom: 36);
        }
        else
        {
            list.Fill(sides: 16, top: 16, bottom: 26);
        }
    }

    private UiBuilder BuildTabs() =>
        Ui.Row(gap: 10).With<UITabNavigation>().StoreIn(out tabNavigation).Children(
            BuildTab("building", "Buildings"),
            BuildTab("decoration", "Decorations"),
            BuildTab("animal", "Animals"));

    private UiBuilder BuildItemList() =>
        Ui.Box("shelf", Styles.Card).FillWidth().Height(ListHeight).StoreIn(out _listBackground).Children(
            Ui.Scroll("items").AdaptToWindow(PlaceList).Grid(columns: 3, rowHeight: SmallCardHeight, gap: CardGap)
                .List("shop.popup.list.content", BuildItem).StoreIn(out scrollView).With<ListEdgeFade>());

    private static UiBuilder BuildTab(string id, string name)
    {
        var tab = new UITab { id = id };
        return Ui.Box(name).Size(276, 126).With<Button>(button => button.DisabledTint = Color.White).With(tab).Children(
            Ui.Image("ui/tab").Fill().StoreIn(out tab.background),
            Ui.Column().Children(
                Ui.Image($"ui/tab-{id}").Size(62, 62),
                Ui.Text(name, Styles.Small).StoreIn(out tab.text)));
    }

    private static UiBuilder BuildItem() => (HasWideCards ? BuildWideItem() : BuildSmallItem()).EnabledIfUnlocked("state");

    /// <summary>Builds a small card with name, image and price from top to bottom.</summary>
    private static UiBuilder BuildSmallItem() =>
        Ui.Box("item", Styles.Card).Children(
            Ui.BoundCapitalizedText("name", Styles.Small).FillWidth(20).Height(44).Top(18).ShrinkToFit(),
            Ui.BoundImage("image").BindColor("image.color").AdaptToWindow(static image => image.Size(180, Layout.IsWide ? 152 : 170)).Top(66),
            Ui.Text("", Styles.Body).BindText("price", FarmUiElements.GoldFormat).ShrinkToFit(240).Bottom(34)
                .ShownForValues("state", "unlocked"),
            Ui.LockedOverlay("unlockLevel", right: 16, top: 66));

    /// <summary>Builds a wide card with a large image on the left and the item's details on the right.</summary>
    private static UiBuilder BuildWideItem() =>
        Ui.Box("item", Styles.Card).Children(
            Ui.Box("picture").Size(370, 354).Left(22).Offset(0, 5).Children(
                Ui.Box("meadow", Styles.Stage).Fill().ShownForValues("state", "unlocked"),
                Ui.Box("not yet", Styles.RecessedPanel).Fill().ShownForValues("state", "locked"),
                Ui.BoundImage("image").BindColor("image.color").Size(310, 310)),
            Ui.Box("facts").Size(420, 350).AdaptToWindow(static facts => facts.Right(Layout.IsWide ? 62 : 20)).Offset(0, 5).Children(
                Ui.BoundCapitalizedText("name", Styles.Headline).FillWidth(10).Height(64).Top(-2).ShrinkToFit(),
                Ui.BoundText("info", Styles.Small).Wrap(390).Top(66),
                Ui.Row(gap: 12).Top(148).Children(
                    BuildProductImage(index: 0),
                    BuildProductImage(index: 1),
                    BuildProductImage(index: 2),
                    BuildProductImage(index: 3)),
                Ui.Row(gap: 28).Bottom(4).ShownForValues("state", "unlocked").Children(
                    Ui.TileGrid("size", 46),
                    Ui.Box("price", Styles.Green).Row().Children(
                        Ui.Text("", Styles.Strong).BindText("price", FarmUiElements.GoldFormat).ShrinkToFit(220))),
                Ui.LockedOverlay("unlockLevel")));

    /// <summary>Builds the image of one of the products that the item yields.</summary>
    private static UiBuilder BuildProductImage(int index) =>
        Ui.BoundImage($"product.{index}.image").Size(80, 80).ShownIf($"product.{index}.active");

    private static int CountUnlockedItems(string tab) => tab switch
    {
        "building" => ConfigUtils.config.buildings.Keys.Count(BuildingUtils.IsBuildingUnlocked),
        "decoration" => ConfigUtils.config.decoration.Keys.Count(DecorationUtils.IsDecorationUnlocked),
        _ => ConfigUtils.config.animals.Keys.Count(AnimalUtils.IsAnimalUnlocked),
    };

    /// <summary>
    /// Selects the tab for buildings or animals if it has new items. A tab without unlocked items is shown only if the player has selected
    /// it.
    /// </summary>
    private void SelectInitialTab()
    {
        var currentTab = UiUtils.Shop.GetCurrentTab();

        // This must happen before the counts are updated, because it looks for tabs whose count has increased.
        var newTab = FindTabToShow(currentTab);
        foreach (var tab in TabIds)
        {
            _lastItemCounts[tab] = CountUnlockedItems(tab);
        }

        if (newTab != null && newTab != currentTab)
        {
            UiUtils.Shop.UpdateTabs(newTab);
            ShowTab(newTab);
        }
    }

    /// <summary>Returns the tab that the shop should show when it opens, or null if no tab has unlocked items.</summary>
    private string? FindTabToShow(string currentTab)
    {
        // On the first visit, no items count as new.
        var tabWithNewItems = Array.Find(
            ["building", "animal"], tab => CountUnlockedItems(tab) > _lastItemCounts.GetValueOrDefault(tab, int.MaxValue));
        if (tabWithNewItems != null)
        {
            return tabWithNewItems;
        }

        // A tab that the player has selected stays open even if it has no unlocked items.
        if (currentTab == _selectedTab || CountUnlockedItems(currentTab) > 0)
        {
            return currentTab;
        }

        return Array.Find(TabIds, static tab => CountUnlockedItems(tab) > 0);
    }

    /// <summary>Sets the size and number of columns of the cards for the current tab and window.</summary>
    private void UpdateCardLayout()
    {
        var grid = scrollView.Object.Get<ScrollView>()!.Content!.Object.Get<Grid>()!;
        var (columnCount, cardHeight) = (HasWideCards, Layout.IsWide) switch
        {
            (true, true) => (2, WideCardHeight),
            (true, false) => (1, WideCardHeight),
            (false, true) => (6, LowCardHeight),
            (false, false) => (3, SmallCardHeight),
        };
        grid.Columns = columnCount;
        grid.CellSize = new Vector2(0, cardHeight);

        var sheet = shopContainer.Get<UiTransform>()!;
        sheet.SizeDelta = sheet.SizeDelta with { X = Layout.IsWide ? WideSheetWidth : SheetWidth };

        // In a wide window, the list is just high enough for all items of the tab.
        var rowCount = HasWideCards ? 1 : 3;
        var heightOfAllRows = ListPadding + (rowCount * (cardHeight + CardGap)) - CardGap;
        _listBackground.SizeDelta = _listBackground.SizeDelta with { Y = Layout.IsWide ? heightOfAllRows : ListHeight };
    }

    private void UpdateLayout()
    {
        if (_removeAdsOffer != null)
        {
            UpdateCardLayout();
            _removeAdsOffer.UpdateLayout();
        }
    }

    private void BuyRemoveAds()
    {
        SendEvent("remove_ads");
        _removeAdsOffer!.Buy();
    }

    private void OnTabSelected(string id)
    {
        SendEvent(TabAnalyticsName);
        _selectedTab = id;
        ShowTab(id);
    }

    /// <summary>Fills the list with the items of a tab, and restores the tab's scroll position.</summary>
    private void ShowTab(string id)
    {
        var itemList = scrollView.Object.Get<ScrollView>()!;
        itemList.Stop();
        _scrollPositions[_shownTab] = itemList.Content!.AnchoredPosition;
        _shownTab = id;
        UiUtils.Shop.UpdateShopList(id);
        itemList.Content.AnchoredPosition = _scrollPositions.GetValueOrDefault(id);
    }
}
