using System.Numerics;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Outside;
using Outside.Advertising;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the menus of the items on the farm.</summary>
public sealed class ItemMenuTests : IDisposable
{
    private readonly PlayedGame _game = new(hasAds: true);

    public ItemMenuTests()
    {
        _game.Player.xpLevel = 50;
        _game.BuyAllTiles();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AListFadesOnlyWhereItGoesOn()
    {
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1);
        }

        _game.Open(MenuType.Storage);
        Assert.Equal((0, 1), Fading());

        var list = _game.Menu<StorageMenu>().scrollView.Object.Get<ScrollView>()!;
        list.Content!.AnchoredPosition = new Vector2(0, list.Content.Size.Y - list.Object.Get<Rectangle>()!.Size.Y);
        _game.Host.RunFrames(2);
        Assert.Equal((1, 0), Fading());

        static (float Above, float Below) Fading() => (Edge("above"), Edge("below"));
        static float Edge(string side) => SceneObject.Find($"ui/fade-{side}")!.Get<Image>()!.Color.A;
    }

    [Theory]
    [InlineData("tomato")]
    [InlineData("cow")]
    [InlineData("bakery")]
    [InlineData("gnome")]
    public void WhatStandsOnTheFarmIsSoldOnlyAfterAQuestion(string id)
    {
        var (item, price) = Put(id);
        var gold = _game.Player.softCurrency;
        Open(item);
        var panel = _game.OpenMenu;

        Answer("custompopup.button1");
        Assert.Equal(panel, _game.OpenMenu);
        Assert.False(item.isDestroy);

        Answer("custompopup.button2");
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
        Assert.False(item.IsEnabled);
        Assert.Equal(gold + price, _game.Player.softCurrency);

        void Answer(string button)
        {
            _game.Tap("sell");
            _game.Host.Run(0.7);
            _game.Tap(button);
            _game.Host.RunFrames(2);
        }
    }

    [Fact]
    public void AnimalsAreFedOnlyWithWhatIsInStore()
    {
        var pen = _game.Put(2, place => AnimalUtils.CreateAnimalEntity(_game.Pool, place, new AnimalGridData { id = "cow", level = 1 }));
        var config = AnimalUtils.GetAnimalConfig("cow");
        UiUtils.Animal.EnableInfoPanel(pen);
        _game.Host.Run(0.7);
        _game.Tap(_game.Menu<AnimalInfoMenu>().FeedButton);
        _game.Host.Run(0.7);
        Assert.Contains("not enough resources", _game.Texts());
        Assert.False(pen.animal.data.isActive);

        // Production can be accelerated after feeding, without reopening the menu.
        _game.AwaitVideo();
        _game.Menus.Pop();
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        _game.Tap(_game.Menu<AnimalInfoMenu>().FeedButton);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(config.animalFeed));
        _game.Host.Run(0.5);
        Assert.True(_game.Menu<AnimalInfoMenu>().AccelerateButton.Object.ActiveInHierarchy);
    }

    [Fact]
    public void AVideoFillsAPlantAsSoonAsThereIsOne()
    {
        var plant = Plant(2);
        UiUtils.Crop.EnableItemInfoPanel(plant);
        _game.Host.Run(0.7);
        var button = _game.Menu<ItemInfoMenu>().AccelerateButton;
        Assert.False(button.IsActive);

        // A player who closes the video early gets nothing.
        foreach (var (viewer, fruit) in new[] { (AdViewer.ClosesImmediately, 0), (AdViewer.WatchesToEnd, _game.Config.crops["tomato"].capacity[1]) })
        {
            PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = viewer };
            _game.AwaitVideo();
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
    public void AVideoEndsTheWaitingForAPenOrABuilding(string id, bool isBuilt)
    {
        _game.AwaitVideo();
        var (item, _) = Put(id);
        if (item.hasAnimal)
        {
            (item.animal.data.isUnderConstruction, item.animal.data.isActive) = (!isBuilt, isBuilt);
        }
        else
        {
            var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
            (item.building.data.isUnderConstruction, item.building.data.activeRecipe, item.building.data.activeAmount) = (!isBuilt, isBuilt ? recipe : null, 1);
        }

        _game.Host.Run(1.5);
        Open(item);
        var oven = _game.Menu<BuildingMenu>();
        _game.Tap(item.hasAnimal ? _game.Menu<AnimalInfoMenu>().AccelerateButton
            : isBuilt ? oven.listScrollView.GetCurrentListItems()[0].Object.Get<ListItemButton>()!.secondaryButton!
            : oven.AccelerateButton);
        _game.Host.RunFrames(5);
        Assert.True(item.hasAnimal
            ? !item.animal.data.isUnderConstruction && (item.animal.data.productAmount > 0 || !isBuilt)
            : !item.building.data.isUnderConstruction && item.building.data.activeRecipe == null);
    }

    [Fact]
    public void AVideoFillsAPenWhoseFoodRunsOutMeanwhile()
    {
        _game.AwaitVideo();
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewer.Player };
        var (pen, config) = (Put("cow").Item, _game.Config.animals["cow"]);
        (pen.animal.data.isActive, pen.animal.data.generalTimer) = (true, config.activeInterval[0] - 5);
        Open(pen);
        _game.Tap(_game.Menu<AnimalInfoMenu>().AccelerateButton);
        _game.Host.Run(9);
        _game.Host.PressKeys(Key.Back);
        _game.Host.RunFrames(8);
        Assert.Equal((config.capacity[0], false), (pen.animal.data.productAmount, pen.animal.data.isActive));
    }

    [Fact]
    public void ABakeryBakesWhatIsTouched()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = _game.Put(2, place => BuildingUtils.CreateBuildingEntity(_game.Pool, place, new BuildingGridData { id = "bakery", level = 1 }));
        UiUtils.Building.EnableBuildingPanel(bakery);
        _game.Host.Run(0.7);
        _game.Tap("create");
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(recipe.inputId[0]));
        Assert.NotNull(SceneObject.Find("progress"));
    }

    [Fact]
    public void ASecondTapOnADishPlaysNoVideo()
    {
        _game.AwaitVideo();
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = _game.Put(2, place => BuildingUtils.CreateBuildingEntity(_game.Pool, place, new BuildingGridData { id = "bakery", level = 1 }));
        Open(bakery);
        _game.Host.Run(1.5);
        _game.Tap("create");
        _game.Host.Run(0.3);
        var faster = _game.Menu<BuildingMenu>().listScrollView.GetCurrentListItems()[0].Object.Get<ListItemButton>()!.secondaryButton!;
        _game.Tap(faster);
        _game.Host.RunFrames(5);
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);

        _game.Host.Run(1);
        _game.Tap(faster);
        _game.Host.RunFrames(5);
        Assert.Null(bakery.building.data.activeRecipe);
    }

    [Fact]
    public void ADishThatIsHardlySeenComesIntoViewBeforeItIsBaked()
    {
        var recipes = _game.Config.buildings["bakery"].recipes;
        var last = recipes.GetLength(1) - 1;
        ProductUtils.AddRemoveProduct(recipes[0, last].inputId[0], recipes[0, last].inputAmount[0]);
        _game.Player.orders.activeOrders.Clear();
        var oven = _game.Put(2, place => BuildingUtils.CreateBuildingEntity(_game.Pool, place, new BuildingGridData { id = "bakery", level = 1 }));
        Open(oven);
        _game.Host.Run(1);
        var dish = _game.Menu<BuildingMenu>().listScrollView.GetCurrentListItems()[last].Object.Get<ListItemButton>()!;
        dish.button!.Click();
        _game.Host.Run(1);
        Assert.Null(oven.building.data.activeRecipe);
        _game.Tap(dish.button);
        Assert.Equal(recipes[0, last].id, oven.building.data.activeRecipe?.id);
    }

    /// <summary>If no customer waits for a dish, the list is reset, wherever the player has scrolled it before.</summary>
    [Fact]
    public void AnOvenOpensAtTheFirstDishThatACustomerWaitsFor()
    {
        var oven = _game.Put(2, place => BuildingUtils.CreateBuildingEntity(_game.Pool, place, new BuildingGridData { id = "bakery", level = 1 }));
        var recipes = _game.Config.buildings["bakery"].recipes;
        var last = recipes.GetLength(1) - 1;
        var list = _game.Menu<BuildingMenu>().listScrollView;
        var scroll = list.Object.Get<ScrollView>()!;
        Want(0, last);
        Open(oven);
        _game.Host.Run(1);
        Assert.Equal((false, true), (IsSeen(1), IsSeen(last)));

        _game.Menus.Pop();
        _game.Host.Run(0.7);
        Want(1, 1);
        Open(oven);
        _game.Host.Run(1);
        Assert.Equal((true, false), (IsSeen(1), IsSeen(last)));

        void Want(int customer, int dish) =>
            _game.Player.orders.activeOrders[customer].requirements = new() { [recipes[0, dish].outputId[0]] = 5 };
        bool IsSeen(int dish) => scroll.IsInView(list.GetCurrentListItems()[dish].Object.Get<Rectangle>()!);
    }

    /// <summary>Only the sickle collects products.</summary>
    [Fact]
    public void ATapOnABuildingOrAPenOpensItsPanelAndTakesNothing()
    {
        var bakery = _game.Put(2, place => BuildingUtils.CreateBuildingEntity(
            _game.Pool, place, new BuildingGridData { id = "bakery", level = 1, readyRecipe = _game.Config.buildings["bakery"].recipes[0, 0], readyAmount = 3 }));
        Open(bakery);
        Assert.Equal((MenuType.Building, 3), (_game.OpenMenu, bakery.building.data.readyAmount));
        _game.Menus.Pop();
        _game.Host.Run(0.5);

        var (pen, _) = Put("cow");
        pen.animal.data.productAmount = AnimalUtils.GetAnimalConfig("cow").capacity[0];
        Open(pen);
        Assert.Equal((MenuType.AnimalInfo, AnimalUtils.GetAnimalConfig("cow").capacity[0]), (_game.OpenMenu, pen.animal.data.productAmount));
    }

    /// <summary>A player who taps twice by habit must not start an advertisement or sell the cow.</summary>
    [Fact]
    public void WhereAnimalsAreFedASecondTapDoesNothing()
    {
        _game.AwaitVideo();
        var config = AnimalUtils.GetAnimalConfig("cow");
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        var (pen, _) = Put("cow");
        Open(pen);
        var menu = _game.Menu<AnimalInfoMenu>();
        var (feed, sell) = (menu.FeedButton.Object, menu.SellButton.Object.Position);
        var place = feed.Position;
        _game.Tap(menu.FeedButton);
        _game.Host.Run(1.5);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal((place, sell), (feed.Position, menu.SellButton.Object.Position));
        _game.Host.Tap(feed);
        _game.Host.Run(0.7);
        Assert.Equal(MenuType.AnimalInfo, _game.OpenMenu);
    }

    [Fact]
    public void TwoKeysInOneFrameFeedAnimalsOnce()
    {
        var config = AnimalUtils.GetAnimalConfig("cow");
        ProductUtils.AddRemoveProduct(config.animalFeed, 2 * config.feedCost[0]);
        Open(Put("cow").Item1);
        Focus.MoveTo(_game.Menu<AnimalInfoMenu>().FeedButton);
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _game.Host.RunFrames(5);
        Assert.Equal(config.feedCost[0], ProductUtils.GetNumberOfProduct(config.animalFeed));
    }

    /// <summary>The seed may also grow during a video that was to accelerate it, or while the game is minimised.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AStrangeSeedSaysWhatItHasBecome(bool isAway)
    {
        var seed = Plant(1);
        seed.isUnidentifiedSeed = true;
        Open(seed);
        Assert.True(_game.Menu<ItemInfoMenu>().SellButton.IsActive);
        _game.Menus.Pop();
        _game.Host.Run(0.5);
        Assert.DoesNotContain("Tomato!", _game.Texts());
        if (isAway)
        {
            _game.Host.PauseFor(TimeSpan.FromSeconds(9));
        }
        else
        {
            CropUtils.UpgradeSeedToPlant(seed);
        }

        _game.Host.RunFrames(3);
        Assert.Contains("Tomato!", _game.Texts());
    }

    [Fact]
    public void ATapBesideTheSheetClosesTheMenuAndOneOnTheSheetDoesNot()
    {
        Open(Plant(2));
        _game.Host.Tap(SceneObject.Find("sheet")!);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemInfo, _game.OpenMenu);
        _game.Host.Tap(new Vector2(20, Screen.Height / 2f));
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.OpenMenu);
    }

    private (Entity Item, int Price) Put(string id) => id switch
    {
        "cow" => (_game.Put(2, place => _game.Fence(id, place.x, place.y)), _game.Config.animals[id].sellReward[0]),
        "bakery" => (_game.Put(2, place => _game.Build(id, place.x, place.y)), _game.Config.buildings[id].sellPrice[0]),
        "gnome" => (_game.Put(1, place => _game.Decorate(id, place.x, place.y)), _game.Config.decoration[id].sellPrice),
        _ => (Plant(2), _game.Config.crops[id].sellReward[1]),
    };

    private void Open(Entity item)
    {
        var place = item.gridElement.origin;
        Camera.Main.Object.Position = Camera.Main.Object.Position with { X = item.view.controller.position.X };
        _game.Tap(place.x, place.y);
        _game.Host.Run(0.7);
    }

    private Entity Plant(int level) =>
        _game.Put(1, place => CropUtils.CreateCropEntity(_game.Pool, place, new CropGridData { id = "tomato", level = level }));
}
