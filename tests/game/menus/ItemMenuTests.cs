/*
 * Plays through the panels of pens, buildings, plants and decorations, and checks what feeding,
 * baking, selling and watching videos change in the data of the items and the player. Most tests
 * place an item on free tiles, open its panel with a tap, press a button and run some frames
 * before they check the result, because menus, videos and input need frames to take effect. Videos
 * are simulated: the settings of the advertising service decide whether loading succeeds and how
 * the viewer behaves, and a test has to wait for a loaded video before it can offer one.
 */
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
        // Pens and buildings take 2 by 2 tiles, so the helpers need a farm with enough free
        // ground.
        _game.BuyAllTiles();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AListFadesOutOnlyWhereItContinues()
    {
        // One piece of each product makes the list longer than its visible part, so it starts at
        // the top with a fade only below.
        foreach (var product in ConfigUtils.config.products.Keys)
        {
            ProductUtils.AddRemoveProduct(product, 1);
        }

        _game.ShowMenu(MenuType.Storage);
        Assert.Equal((0, 1), GetFadeOpacities());

        var list = _game.GetMenu<StorageMenu>().scrollView.Object.Get<ScrollView>()!;
        // The height of the content minus the height of the view is the scroll position at the
        // end: 1000 and 400 would give 600.
        list.Content!.AnchoredPosition = new Vector2(0, list.Content.Size.Y - list.Object.Get<UiTransform>()!.Size.Y);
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
        const string CancelButton = "custompopup.button1";
        const string ConfirmButton = "custompopup.button2";
        // The price is the entry for the item's level, counted from 0: entry 1 for the tomato of
        // level 2, entry 0 for the cow and the bakery. A gnome has a single price.
        var (item, price) = AddItem(id);
        // Read after the item is placed, so that only the sale can account for the difference.
        var goldBefore = _game.Player.softCurrency;
        OpenPanel(item);
        var panel = _game.ActiveMenu;

        SellAndPress(CancelButton);
        Assert.Equal(panel, _game.ActiveMenu);
        Assert.False(item.isDestroy);

        SellAndPress(ConfirmButton);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        // After the sale the entity itself is no longer enabled; after cancelling, the missing
        // isDestroy mark is what shows that nothing was sold.
        Assert.False(item.IsEnabled);
        Assert.Equal(goldBefore + price, _game.Player.softCurrency);

        void SellAndPress(string button)
        {
            _game.Tap("sell");
            _game.WaitForMenuAnimation();
            _game.Tap(button);
            _game.Host.RunFrames(2);
        }
    }

    [Fact]
    public void AnimalsCanBeFedOnlyWithFoodFromTheStorage()
    {
        var pen = AddPen("cow");
        var config = AnimalUtils.GetAnimalConfig("cow");
        UiUtils.Animal.EnableInfoPanel(pen);
        _game.WaitForMenuAnimation();
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        _game.WaitForMenuAnimation();
        // The tap is answered with a message instead of feeding, since the storage holds too
        // little food.
        Assert.Contains("not enough resources", _game.GetVisibleTexts());
        Assert.False(pen.animal.data.isActive);

        // Closes the message.
        _game.Menus.Pop();
        // Exactly the cost of one feeding, so the remainder of 0 at the end proves that the whole
        // cost was taken.
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(config.animalFeed));
    }

    [Fact]
    public void ProductionCanBeAcceleratedAsSoonAsTheAnimalsAreFed()
    {
        var config = AnimalUtils.GetAnimalConfig("cow");
        ProductUtils.AddRemoveProduct(config.animalFeed, config.feedCost[0]);
        OpenPanelWithVideo(AddItem("cow").Item);
        // A video is ready at this point, so the button is hidden only because the animals are
        // hungry.
        Assert.False(_game.GetMenu<AnimalInfoMenu>().AccelerateButton.Object.ActiveInHierarchy);

        _game.Tap(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        _game.Host.Run(0.5);
        Assert.True(_game.GetMenu<AnimalInfoMenu>().AccelerateButton.Object.ActiveInHierarchy);
    }

    [Fact]
    public void OnlyAVideoThatIsWatchedToItsEndFillsAPlant()
    {
        var plant = AddTomato(level: 2);
        UiUtils.Crop.EnableItemInfoPanel(plant);
        _game.WaitForMenuAnimation();
        var accelerateButton = _game.GetMenu<ItemInfoMenu>().AccelerateButton;
        Assert.False(accelerateButton.IsActive);

        WatchVideo(AdViewerBehavior.ClosesImmediately);
        Assert.Equal(0, plant.crop.data.fruitAmount);

        WatchVideo(AdViewerBehavior.WatchesToEnd);
        // The capacities start with level 1 at index 0, so a plant of level 2 is filled up to
        // entry 1.
        Assert.Equal(_game.Config.crops["tomato"].capacity[1], plant.crop.data.fruitAmount);

        // Sets the viewer before the video is played, and waits for a video each time because the
        // previous one has been used. The 1.5 seconds let the open panel notice the video before
        // the tap.
        void WatchVideo(AdViewerBehavior viewer)
        {
            PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = viewer };
            _game.WaitForRewardedVideo();
            _game.Host.Run(1.5);
            _game.Tap(accelerateButton);
            _game.Host.RunFrames(5);
        }
    }

    [Fact]
    public void AVideoFinishesTheConstructionOfAPen()
    {
        var pen = AddItem("cow").Item;
        pen.animal.data.isUnderConstruction = true;
        AcceleratePen(pen);
        Assert.False(pen.animal.data.isUnderConstruction);
    }

    [Fact]
    public void AVideoLetsAFedPenProduce()
    {
        var pen = AddItem("cow").Item;
        pen.animal.data.isActive = true;
        AcceleratePen(pen);
        Assert.True(pen.animal.data.productAmount > 0);
    }

    [Fact]
    public void AVideoFinishesTheConstructionOfABuilding()
    {
        var bakery = AddItem("bakery").Item;
        bakery.building.data.isUnderConstruction = true;
        OpenPanelWithVideo(bakery);
        _game.Tap(_game.GetMenu<BuildingMenu>().AccelerateButton);
        _game.Host.RunFrames(5);
        Assert.False(bakery.building.data.isUnderConstruction);
    }

    [Fact]
    public void AVideoFinishesTheRecipeOfABuilding()
    {
        var bakery = AddItem("bakery").Item;
        // Starting the recipe through the data needs no ingredients. The second index is the
        // position of the recipe in the list, here 0 as for the button below.
        bakery.building.data.activeRecipe = _game.Config.buildings["bakery"].recipes[0, 0];
        bakery.building.data.activeAmount = 1;
        OpenPanelWithVideo(bakery);
        _game.Tap(GetRecipeButton(0).secondaryButton!);
        _game.Host.RunFrames(5);
        Assert.Null(bakery.building.data.activeRecipe);
    }

    /// <summary>Loading the next video takes a while, and fails if the player is offline.</summary>
    [Fact]
    public void ARecipeOffersAVideoOnlyIfThereIsOne()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        // Enough for two rounds, since the recipe is started again after a video has finished the
        // first one.
        ProductUtils.AddRemoveProduct(recipe.inputId[0], 2 * recipe.inputAmount[0]);
        var bakery = AddItem("bakery").Item;
        OpenPanelWithVideo(bakery);
        StartRecipe();
        Assert.True(GetRecipeButton(0).secondaryButton!.IsActive);

        // Only loading fails from here on. The video that is already loaded still plays and
        // finishes the first recipe, but no other one follows it.
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Load = AdOutcome.Failed };
        _game.Tap(GetRecipeButton(0).secondaryButton!);
        _game.Host.RunFrames(8);
        Assert.Null(bakery.building.data.activeRecipe);

        StartRecipe();
        Assert.False(GetRecipeButton(0).secondaryButton!.IsActive);

        // Loading works again while the second recipe is running, so the button must become active
        // without reopening the panel.
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Load = AdOutcome.Succeeded };
        _game.WaitForRewardedVideo();
        _game.Host.RunFrames(2);
        Assert.True(GetRecipeButton(0).secondaryButton!.IsActive);

        void StartRecipe()
        {
            _game.Tap("create");
            // The button for the video ignores taps shortly after it appears, so the recipe runs
            // for a while before a test taps that button.
            _game.Host.Run(1.5);
            Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);
        }
    }

    [Fact]
    public void AVideoFillsAPenEvenIfItsFoodRunsOutMeanwhile()
    {
        _game.WaitForRewardedVideo();
        // This viewer does not close the video by himself, so the test decides when the game gets
        // control back.
        PlatformServices.Ads.Settings = PlatformServices.Ads.Settings with { Viewer = AdViewerBehavior.Player };
        var pen = AddItem("cow").Item;
        var config = _game.Config.animals["cow"];
        pen.animal.data.isActive = true;

        // The food runs out five seconds after the beginning of the video.
        pen.animal.data.generalTimer = config.activeInterval[0] - 5;
        OpenPanel(pen);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().AccelerateButton);
        // Longer than the five seconds of food, so the pen becomes hungry while the video is still
        // open.
        _game.Host.Run(9);

        // Closes the video, which has ended by now.
        _game.Host.PressKeys(Key.Escape);
        _game.Host.RunFrames(8);
        // The reward is the full capacity, although the pen is inactive when it arrives, and it
        // does not count as a new feeding.
        Assert.Equal(config.capacity[0], pen.animal.data.productAmount);
        Assert.False(pen.animal.data.isActive);
    }

    [Fact]
    public void TappingARecipeStartsBaking()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = AddBuilding("bakery");
        UiUtils.Building.EnableBuildingPanel(bakery);
        _game.WaitForMenuAnimation();
        _game.Tap("create");
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct(recipe.inputId[0]));
        Assert.NotNull(SceneObject.Find("progress"));
    }

    /// <summary>When a recipe has been started, the button for a video appears at the same position.</summary>
    [Fact]
    public void ADoubleTapOnARecipeStartsNoVideo()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        ProductUtils.AddRemoveProduct(recipe.inputId[0], recipe.inputAmount[0]);
        var bakery = AddItem("bakery").Item;
        OpenPanelWithVideo(bakery);
        _game.Host.Run(1.5);
        _game.Tap("create");
        _game.Host.Run(0.3);
        var videoButton = GetRecipeButton(0).secondaryButton!;
        _game.Tap(videoButton);
        _game.Host.RunFrames(5);
        Assert.Equal(recipe.id, bakery.building.data.activeRecipe?.id);

        // A later tap starts the video.
        _game.Host.Run(1);
        // Only the time since the start differs from the ignored tap above: over a second instead
        // of 0.3 seconds.
        _game.Tap(videoButton);
        _game.Host.RunFrames(5);
        Assert.Null(bakery.building.data.activeRecipe);
    }

    [Fact]
    public void APartlyHiddenRecipeScrollsIntoViewBeforeItCanBeStarted()
    {
        var recipes = _game.Config.buildings["bakery"].recipes;
        var lastIndex = recipes.GetLength(1) - 1;
        var lastRecipe = recipes[0, lastIndex];
        ProductUtils.AddRemoveProduct(lastRecipe.inputId[0], lastRecipe.inputAmount[0]);

        // The list would scroll to a product that a customer needs.
        _game.Player.orders.activeOrders.Clear();
        var bakery = AddItem("bakery").Item;
        OpenPanel(bakery);
        _game.Host.Run(1);
        var recipeButton = GetRecipeButton(lastIndex).button!;
        // The ingredients are in the storage, so only the hidden part of the button keeps this
        // click from starting the recipe. It scrolls the list instead.
        recipeButton.Click();
        _game.Host.Run(1);
        Assert.Null(bakery.building.data.activeRecipe);

        _game.Tap(recipeButton);
        Assert.Equal(lastRecipe.id, bakery.building.data.activeRecipe?.id);
    }

    /// <summary>The list does not return to the position at which the player left it.</summary>
    [Fact]
    public void TheRecipeListScrollsToTheFirstProductThatACustomerNeeds()
    {
        var bakery = AddItem("bakery").Item;
        var recipes = _game.Config.buildings["bakery"].recipes;
        var lastIndex = recipes.GetLength(1) - 1;
        var list = _game.GetMenu<BuildingMenu>().listScrollView;
        SetOrder(customerIndex: 0, lastIndex);
        OpenPanel(bakery);
        _game.Host.Run(1);
        Assert.False(IsVisible(1));
        Assert.True(IsVisible(lastIndex));

        _game.Menus.Pop();
        _game.WaitForMenuAnimation();
        // Customer 0 still wants the last recipe. The list must go to recipe 1 nevertheless, as
        // the order of the recipes decides and not that of the customers.
        SetOrder(customerIndex: 1, recipeIndex: 1);
        OpenPanel(bakery);
        _game.Host.Run(1);
        Assert.True(IsVisible(1));
        Assert.False(IsVisible(lastIndex));

        void SetOrder(int customerIndex, int recipeIndex)
        {
            var product = recipes[0, recipeIndex].outputId[0];
            _game.Player.orders.activeOrders[customerIndex].requirements = new() { [product] = 5 };
        }

        bool IsVisible(int recipeIndex) =>
            list.Object.Get<ScrollView>()!.IsInView(list.GetCurrentListItems()[recipeIndex].Object.Get<UiTransform>()!);
    }

    [Fact]
    public void AMessageAboutMissingIngredientsDoesNotScrollTheRecipeList()
    {
        OpenPanel(AddItem("bakery").Item);
        _game.Host.Run(1);
        var list = _game.GetMenu<BuildingMenu>().listScrollView;
        var lastRecipe = list.GetCurrentListItems()[^1].Object.Get<UiTransform>()!;
        // Moves away from the start of the list, so that an unwanted scroll back would change the
        // position.
        list.Object.Get<ScrollView>()!.ScrollIntoView(lastRecipe, lastRecipe.Area);
        _game.Host.Run(1);
        var position = lastRecipe.Object.Position;
        _game.Tap(lastRecipe.Object.Get<ListItemButton>()!.button!);
        _game.WaitForMenuAnimation();
        Assert.Contains("not enough resources", _game.GetVisibleTexts());

        _game.Menus.Pop();
        _game.Host.Run(1);
        Assert.Equal(position, lastRecipe.Object.Position);
    }

    /// <summary>Only the sickle collects products.</summary>
    [Fact]
    public void TappingABuildingOrPenOpensItsPanelAndCollectsNothing()
    {
        var recipe = _game.Config.buildings["bakery"].recipes[0, 0];
        // The bakery is created from data with three finished products, which AddItem has no
        // parameter for.
        var bakeryData = new BuildingGridData { id = "bakery", level = 1, readyRecipe = recipe, readyAmount = 3 };
        var bakery = _game.PlaceOnEmptyTiles(size: 2, cell => BuildingUtils.CreateBuildingEntity(_game.Pool, cell, bakeryData));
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
        // With a video ready, the panel can offer acceleration after feeding, which is what the
        // second tap could hit.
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
        // The pause lets the panel change its buttons after feeding. The positions are compared
        // after it, because a shifted layout would bring another button under the finger.
        _game.Host.Run(1.5);
        Assert.True(pen.animal.data.isActive);
        Assert.Equal(feedPosition, feedButton.Position);
        Assert.Equal(sellPosition, menu.SellButton.Object.Position);

        _game.Host.Tap(feedButton);
        _game.WaitForMenuAnimation();
        Assert.Equal(MenuType.AnimalInfo, _game.ActiveMenu);
    }

    [Fact]
    public void TwoKeyPressesInOneFrameFeedAnimalsOnce()
    {
        var config = AnimalUtils.GetAnimalConfig("cow");
        // Food for two feedings: if both key presses counted, nothing would be left, and with food
        // for one the second could not feed anyway.
        ProductUtils.AddRemoveProduct(config.animalFeed, 2 * config.feedCost[0]);
        OpenPanel(AddItem("cow").Item);
        Focus.MoveTo(_game.GetMenu<AnimalInfoMenu>().FeedButton);
        // Both events are queued before a frame runs, so the game meets them in the same frame.
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _game.Host.RunFrames(5);
        Assert.Equal(config.feedCost[0], ProductUtils.GetNumberOfProduct(config.animalFeed));
    }

    /// <summary>The seed may finish growing during a video that was meant to accelerate it, or while the game is minimised.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnUnidentifiedSeedShowsWhatItHasBecome(bool isMinimized)
    {
        var seed = AddTomato(level: 1);
        seed.isUnidentifiedSeed = true;
        OpenPanel(seed);
        Assert.True(_game.GetMenu<ItemInfoMenu>().SellButton.IsActive);

        _game.Menus.Pop();
        _game.Host.Run(0.5);
        // The name must not be visible before the seed has grown, or the last check would prove
        // nothing.
        Assert.DoesNotContain("Tomato!", _game.GetVisibleTexts());

        if (isMinimized)
        {
            // A tomato seed needs eight seconds.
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
        OpenPanel(AddTomato(level: 2));
        // A tap on the panel itself must leave it open; the point below, 20 units from the left
        // edge, lies outside.
        _game.Host.Tap(SceneObject.Find("sheet")!);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.ItemInfo, _game.ActiveMenu);

        var outsideThePanel = new Vector2(20, Screen.Height / 2f);
        _game.Host.Tap(outsideThePanel);
        _game.Host.Run(0.5);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    /// <summary>Adds a pen, a building, a decoration or a tomato plant. Also returns the price for which it can be sold.</summary>
    private (Entity Item, int Price) AddItem(string id) => id switch
    {
        "cow" => (AddPen(id), _game.Config.animals[id].sellReward[0]),
        "bakery" => (AddBuilding(id), _game.Config.buildings[id].sellPrice[0]),
        "gnome" => (AddDecoration(id), _game.Config.decoration[id].sellPrice),
        _ => (AddTomato(level: 2), _game.Config.crops[id].sellReward[1]),
    };

    private Entity AddPen(string id) => _game.PlaceOnEmptyTiles(size: 2, cell => _game.AddAnimalPen(id, cell.x, cell.y));

    private Entity AddBuilding(string id) => _game.PlaceOnEmptyTiles(size: 2, cell => _game.AddBuilding(id, cell.x, cell.y));

    private Entity AddDecoration(string id) => _game.PlaceOnEmptyTiles(size: 1, cell => _game.AddDecoration(id, cell.x, cell.y));

    /// <summary>
    /// Taps the tile at the item's origin as a player would. The camera is moved sideways to the
    /// item first, so that the tile is on the screen; its other coordinates stay as they are.
    /// </summary>
    private void OpenPanel(Entity item)
    {
        var cell = item.gridElement.origin;
        Camera.Main.Object.Position = Camera.Main.Object.Position with { X = item.view.controller.position.X };
        _game.Tap(cell.x, cell.y);
        _game.WaitForMenuAnimation();
    }

    /// <summary>Opens the panel of an item when a video is available, and waits until the panel offers the video.</summary>
    private void OpenPanelWithVideo(Entity item)
    {
        _game.WaitForRewardedVideo();
        _game.Host.Run(1.5);
        OpenPanel(item);
    }

    /// <summary>
    /// Needs a pen whose construction or production is under way, as the button is hidden for
    /// hungry animals. The five frames let the reward arrive.
    /// </summary>
    private void AcceleratePen(Entity pen)
    {
        OpenPanelWithVideo(pen);
        _game.Tap(_game.GetMenu<AnimalInfoMenu>().AccelerateButton);
        _game.Host.RunFrames(5);
    }

    /// <summary>
    /// The panel must be open with its list filled. The index matches the second index of the
    /// recipes in the config.
    /// </summary>
    private ListItemButton GetRecipeButton(int index) =>
        _game.GetMenu<BuildingMenu>().listScrollView.GetCurrentListItems()[index].Object.Get<ListItemButton>()!;

    private Entity AddTomato(int level) =>
        _game.PlaceOnEmptyTiles(size: 1, cell => _game.AddCrop("tomato", level, cell.x, cell.y));
}
