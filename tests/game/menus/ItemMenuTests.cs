using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Outside;
using Outside.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the menus in which players feed, accelerate and sell the items on the farm.</summary>
public sealed class ItemMenuTests : IDisposable
{
    private readonly HeadlessGame _game = new(hasAds: true);

    public ItemMenuTests()
    {
        _game.Player.xpLevel = 50;
        _game.BuyAllTiles();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AListFadesOutOnlyWhereItContinues()
    {
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1);
        }

        _game.ShowMenu(MenuType.Storage);
        Assert.Equal((0, 1), GetFadeOpacities());

        var list = _game.GetMenu<StorageMenu>().scrollView.Object.Get<ScrollView>()!;
        list.Content!.AnchoredPosition = new Vector2(0, list.Content.Size.Y - list.Object.Get<Rectangle>()!.Size.Y);
        _game.Host.RunFrames(2);
        Assert.Equal((1, 0), GetFadeOpacities());

        static (float Above, float Below) GetFadeOpacities() => (GetFadeOpacity("above"), GetFadeOpacity("below"));
        static float GetFadeOpacity(string side) => SceneObject.Find($"ui/fade-{side}")!.Get<Image>()!.Color.A;
    }

    [Theory]
    [InlineData("tomato")]
    [InlineData("cow")]
    [InlineData("bakery")]
    [InlineData("gnome")]
    public void SellingAnItemRequiresConfirmation(string id)
    {
        var (item, price) = AddItem(id);
        var gold = _game.Player.softCurrency;
        OpenPanel(item);
        var panel = _game.ActiveMenu;

        SellAndPress("custompopup.button1");
        Assert.Equal(panel, _game.ActiveMenu);
        Assert.False(item.isDestroy);

        SellAndPress("custompopup.button2");
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.False(item.IsEnabled);
        Assert.Equal(gold + price, _game.Player.softCurrency);

        void SellAndPress(string button)
        {
            _game.Tap("sell");
            _game.Host.Run(0.7);
            _game.Tap(button);
            _game.Host.RunFrames(2);
        }
    }

    [Fact]
    public void AnimalsCanBeFedOnlyWithFoodFromTheStorage()
    {
        var pen = _game.PlaceOnEmptyTiles(2, cell => _game.AddAnimalPen("cow", cell.x, cell.y));
        var config = AnimalUtils.GetAnimalConfig("cow");
        UiUtils.Animal.EnableInfoPanel(pen);
        _game.Host.Run(0.7);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        _game.Host.Run(0.7);
        Assert.Contains("not enough resources", _game.GetVisibleTexts());
        Assert.False(pen.animal.data.isActive);

        // Production can be accelerated after feeding, without reopening the menu.
        _game.WaitForRewardedVideo();
        _game.Menus.Pop();
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(config.animalFeed));

        _game.Host.Run(0.5);
        Assert.True(_game.GetMenu<AnimalInfoMenu>().AccelerateButton.Object.ActiveInHierarchy);
    }

    [Fact]
    public void AVideoFillsAPlant()
    {
        var plant = AddTomato(2);
        UiUtils.Crop.EnableItemInfoPanel(plant);
        _game.Host.Run(0.7);
        var button = _game.GetMenu<ItemInfoMenu>().AccelerateButton;
        Assert.False(button.IsActive);

        // A player who closes the video early gets nothing.
        foreach (var (viewer, fruit) in new[] { (AdViewer.ClosesImmediately, 0), (AdViewer.WatchesToEnd, _game.Config.crops["tomato"].capacity[1]) })
        {
            PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = viewer };
            _game.WaitForRewardedVideo();
            _game.Host.Run(1.5);
            _game.Tap(button);
            _game.Host.RunFrames(5);
            Assert.Equal(fruit, plant.crop.data.fruitAmount);
        }
    }

    [Theory]
    [InlineData("cow", true)]
    [InlineData("cow", false)]
    [InlineData("bakery", true)]
    [InlineData("bakery", false)]
    public void AVideoFinishesTheWorkOfAPenOrBuilding(string id, bool isBuilt)
    {
        _game.WaitForRewardedVideo();
        var (item, _) = AddItem(id);
        if (item.hasAnimal)
        {
            item.animal.data.isUnderConstruction = !isBuilt;
            item.animal.data.isActive = isBuilt;
        }
        else
        {
            var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
            item.building.data.isUnderConstruction = !isBuilt;
            item.building.data.activeRecipe = isBuilt ? recipe : null;
            item.building.data.activeAmount = 1;
        }

        _game.Host.Run(1.5);
        OpenPanel(item);
        _game.Tap(FindAccelerateButton());
        _game.Host.RunFrames(5);
        if (item.hasAnimal)
        {
            Assert.False(item.animal.data.isUnderConstruction);
            Assert.True(item.animal.data.productAmount > 0 || !isBuilt);
        }
        else
        {
            Assert.False(item.building.data.isUnderConstruction);
            Assert.Null(item.building.data.activeRecipe);
        }

        Button FindAccelerateButton()
        {
            if (item.hasAnimal)
            {
                return _game.GetMenu<AnimalInfoMenu>().AccelerateButton;
            }

            var menu = _game.GetMenu<BuildingMenu>();
            return isBuilt ? menu.listScrollView.GetCurrentListItems()[0].Object.Get<ListItemButton>()!.secondaryButton! : menu.AccelerateButton;
        }
    }

    [Fact]
    public void AVideoFillsAPenEvenIfItsFoodRunsOutMeanwhile()
    {
        _game.WaitForRewardedVideo();
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewer.Player };
        var pen = AddItem("cow").Item;
        var config = _game.Config.animals["cow"];
        pen.animal.data.isActive = true;
        pen.animal.data.generalTimer = config.activeInterval[0] - 5;
        OpenPanel(pen);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().AccelerateButton);
        _game.Host.Run(9);
        _game.Host.PressKeys(Key.Escape);
        _game.Host.RunFrames(8);
        Assert.Equal(config.capacity[0], pen.animal.data.productAmount);
        Assert.False(pen.animal.data.isActive);
    }

    [Fact]
    public void TappingARecipeStartsBaking()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = _game.PlaceOnEmptyTiles(2, cell => _game.AddBuilding("bakery", cell.x, cell.y));
        UiUtils.Building.EnableBuildingPanel(bakery);
        _game.Host.Run(0.7);
        _game.Tap("create");
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(recipe.inputId[0]));
        Assert.NotNull(SceneObject.Find("progress"));
    }

    [Fact]
    public void ADoubleTapOnARecipeStartsNoVideo()
    {
        _game.WaitForRewardedVideo();
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = _game.PlaceOnEmptyTiles(2, cell => _game.AddBuilding("bakery", cell.x, cell.y));
        OpenPanel(bakery);
        _game.Host.Run(1.5);
        _game.Tap("create");
        _game.Host.Run(0.3);
        var faster = _game.GetMenu<BuildingMenu>().listScrollView.GetCurrentListItems()[0].Object.Get<ListItemButton>()!.secondaryButton!;
        _game.Tap(faster);
        _game.Host.RunFrames(5);
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);

        _game.Host.Run(1);
        _game.Tap(faster);
        _game.Host.RunFrames(5);
        Assert.Null(bakery.building.data.activeRecipe);
    }

    [Fact]
    public void APartlyHiddenRecipeScrollsIntoViewBeforeItCanBeStarted()
    {
        var recipes = _game.Config.buildings["bakery"].recipes;
        var last = recipes.GetLength(1) - 1;
        ProductUtils.AddRemoveProduct(recipes[0, last].inputId[0], recipes[0, last].inputAmount[0]);
        _game.Player.orders.activeOrders.Clear();
        var oven = _game.PlaceOnEmptyTiles(2, cell => _game.AddBuilding("bakery", cell.x, cell.y));
        OpenPanel(oven);
        _game.Host.Run(1);
        var dish = _game.GetMenu<BuildingMenu>().listScrollView.GetCurrentListItems()[last].Object.Get<ListItemButton>()!;
        dish.button!.Click();
        _game.Host.Run(1);
        Assert.Null(oven.building.data.activeRecipe);

        _game.Tap(dish.button);
        Assert.Equal(recipes[0, last].id, oven.building.data.activeRecipe?.id);
    }

    /// <summary>The list does not return to the position at which the player left it.</summary>
    [Fact]
    public void TheRecipeListScrollsToTheFirstProductThatACustomerNeeds()
    {
        var oven = _game.PlaceOnEmptyTiles(2, cell => _game.AddBuilding("bakery", cell.x, cell.y));
        var recipes = _game.Config.buildings["bakery"].recipes;
        var last = recipes.GetLength(1) - 1;
        var list = _game.GetMenu<BuildingMenu>().listScrollView;
        var scroll = list.Object.Get<ScrollView>()!;
        SetOrder(customer: 0, last);
        OpenPanel(oven);
        _game.Host.Run(1);
        Assert.False(IsVisible(1));
        Assert.True(IsVisible(last));

        _game.Menus.Pop();
        _game.Host.Run(0.7);
        SetOrder(customer: 1, 1);
        OpenPanel(oven);
        _game.Host.Run(1);
        Assert.True(IsVisible(1));
        Assert.False(IsVisible(last));

        void SetOrder(int customer, int dish) =>
            _game.Player.orders.activeOrders[customer].requirements = new() { [recipes[0, dish].outputId[0]] = 5 };
        bool IsVisible(int dish) => scroll.IsInView(list.GetCurrentListItems()[dish].Object.Get<Rectangle>()!);
    }

    /// <summary>Only the sickle collects products.</summary>
    [Fact]
    public void TappingABuildingOrPenOpensItsPanelAndCollectsNothing()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        var bakeryData = new BuildingGridData { id = "bakery", level = 1, readyRecipe = recipe, readyAmount = 3 };
        var bakery = _game.PlaceOnEmptyTiles(2, cell => BuildingUtils.CreateBuildingEntity(_game.Pool, cell, bakeryData));
        OpenPanel(bakery);
        Assert.Equal(MenuType.Building, _game.ActiveMenu);
        Assert.Equal(3, bakery.building.data.readyAmount);

        _game.Menus.Pop();
        _game.Host.Run(0.5);

        var (pen, _) = AddItem("cow");
        pen.animal.data.productAmount = AnimalUtils.GetAnimalConfig("cow").capacity[0];
        OpenPanel(pen);
        Assert.Equal(MenuType.AnimalInfo, _game.ActiveMenu);
        Assert.Equal(AnimalUtils.GetAnimalConfig("cow").capacity[0], pen.animal.data.productAmount);
    }

    /// <summary>A player who taps twice by habit must not start an advertisement or sell the cow.</summary>
    [Fact]
    public void ASecondTapAfterFeedingDoesNothing()
    {
        _game.WaitForRewardedVideo();
        var config = AnimalUtils.GetAnimalConfig("cow");
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        var (pen, _) = AddItem("cow");
        OpenPanel(pen);
        var menu = _game.GetMenu<AnimalInfoMenu>();
        var feedButton = menu.FeedButton.Object;
        var sellPosition = menu.SellButton.Object.Position;
        var feedPosition = feedButton.Position;
        _game.Tap(menu.FeedButton);
        _game.Host.Run(1.5);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal(feedPosition, feedButton.Position);
        Assert.Equal(sellPosition, menu.SellButton.Object.Position);

        _game.Host.Tap(feedButton);
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.AnimalInfo, _game.ActiveMenu);
    }

    [Fact]
    public void TwoKeyPressesInOneFrameFeedAnimalsOnce()
    {
        var config = AnimalUtils.GetAnimalConfig("cow");
        ProductUtils.AddRemoveProduct(config.animalFeed, 2 * config.feedCost[0]);
        OpenPanel(AddItem("cow").Item1);
        Focus.MoveTo(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _game.Host.RunFrames(5);
        Assert.Equal(config.feedCost[0], ProductUtils.GetNumberOfProduct(config.animalFeed));
    }

    /// <summary>The seed may finish growing during a video that was meant to accelerate it, or while the game is minimised.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnUnidentifiedSeedShowsWhatItHasBecome(bool isAway)
    {
        var seed = AddTomato(1);
        seed.isUnidentifiedSeed = true;
        OpenPanel(seed);
        Assert.True(_game.GetMenu<ItemInfoMenu>().SellButton.IsActive);

        _game.Menus.Pop();
        _game.Host.Run(0.5);
        Assert.DoesNotContain("Tomato!", _game.GetVisibleTexts());

        if (isAway)
        {
            _game.Host.PauseFor(TimeSpan.FromSeconds(9));
        }
        else
        {
            CropUtils.UpgradeSeedToPlant(seed);
        }

        _game.Host.RunFrames(3);
        Assert.Contains("Tomato!", _game.GetVisibleTexts());
    }

    [Fact]
    public void OnlyATapOutsideThePanelClosesTheMenu()
    {
        OpenPanel(AddTomato(2));
        _game.Host.Tap(SceneObject.Find("sheet")!);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemInfo, _game.ActiveMenu);

        _game.Host.Tap(new Vector2(20, Screen.Height / 2f));
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    private (Entity Item, int Price) AddItem(string id) => id switch
    {
        "cow" => (_game.PlaceOnEmptyTiles(2, cell => _game.AddAnimalPen(id, cell.x, cell.y)), _game.Config.animals[id].sellReward[0]),
        "bakery" => (_game.PlaceOnEmptyTiles(2, cell => _game.AddBuilding(id, cell.x, cell.y)), _game.Config.buildings[id].sellPrice[0]),
        "gnome" => (_game.PlaceOnEmptyTiles(1, cell => _game.AddDecoration(id, cell.x, cell.y)), _game.Config.decoration[id].sellPrice),
        _ => (AddTomato(2), _game.Config.crops[id].sellReward[1]),
    };

    private void OpenPanel(Entity item)
    {
        var cell = item.gridElement.origin;
        Camera.Main.Object.Position = Camera.Main.Object.Position with { X = item.view.controller.position.X };
        _game.Tap(cell.x, cell.y);
        _game.Host.Run(0.7);
    }

    private Entity AddTomato(int level) =>
        _game.PlaceOnEmptyTiles(1, cell => _game.AddCrop("tomato", level, cell.x, cell.y));
}
