/*
 * Checks what the info panels write into the shared UI context for given states of a farm. A test
 * sets up entities, player data and config on a ManualFarm, opens a panel through UiUtils, and
 * reads the texts, flags and list contents back by path. Opening comes first, because it selects
 * the crop or pen that the later refresh calls without an argument work on. The expected numbers
 * follow from the config of that farm, for instance its growing times, capacities and recipes, so
 * a change there changes them too.
 */
using System.Numerics;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>Tests the values that the panels of crops, pens, buildings and decorations show.</summary>
public sealed class PanelTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    /// <summary>
    /// These names are set before a test creates a seed. "Mystery" is the title that a growing
    /// unidentified seed is expected to show.
    /// </summary>
    public PanelTests()
    {
        _farm.Config.unidentifiedCrop.plantNames = ["Strange seed", "Strange sprout"];
        _farm.Config.unidentifiedCrop.plantNameWhileIdentifying = "Mystery";
    }

    /// <summary>
    /// The static field is read on each access, so a test gets the context that is in place at that
    /// moment, after its farm has been created.
    /// </summary>
    private static Context Ui => UiUtils.uiContext;

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// The timer shows when a seed becomes a plant, or when a plant is full. A seed grows for 30 seconds. On level 2, a plant bears 2
    /// fruits every 20 seconds, and on level 3, it bears 3 fruits every 10 seconds.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 5, "00:25", " ", "Your plant is growing,\nplease wait...")]
    [InlineData(2, 2, 4, "00:36", "2/6", "Harvestable!")]
    [InlineData(3, 0, 4, "00:26", "0/9", "Wait for harvest!")]
    public void ThePanelOfAPlantShowsTheRemainingTimeAndTheHarvest(
        int level, int fruitAmount, float timer, string expectedTime, string expectedFruitText, string expectedHarvestText)
    {
        // The timer counts up, and the panel shows what is left. Level 1: 30 - 5 = 25 seconds.
        // Level 2: 4 of 6 fruits are missing, which takes two rounds of 20 seconds, less the 4
        // that have passed, so 36. Level 3: 9 missing fruits take three rounds of 10 seconds, less
        // 4, so 26.
        var crop = _farm.AddCrop("tomato", level, fruitAmount: fruitAmount);
        crop.crop.data.timer = timer;
        UiUtils.Crop.EnableItemInfoPanel(crop);
        Assert.Equal(expectedTime, GetPanelText("timer"));
        // A seed bears no fruit, so its text is a single space and not "0/0".
        Assert.Equal(expectedFruitText, GetPanelText("fruitInfo"));
        Assert.Equal(expectedHarvestText, GetPanelText("harvestInfo"));
        Assert.True(Ui.GetValue<bool>("itemInfoPanel.timerContainer"));

        var sizeWithoutVideoButton = new Vector2(600, 606);
        Assert.Equal(sizeWithoutVideoButton, Ui.GetValue<Vector2>("itemInfoPanel.backgroundSize"));

        static string? GetPanelText(string name) => Ui.GetValue<string>($"itemInfoPanel.{name}");
    }

    [Fact]
    public void AFullPlantHasNoTimer()
    {
        // Six fruits are the capacity on level 2, so there is nothing left to wait for. The yield
        // is still shown.
        UiUtils.Crop.EnableItemInfoPanel(_farm.AddCrop("tomato", level: 2, fruitAmount: 6));
        Assert.False(Ui.GetValue<bool>("itemInfoPanel.timerContainer"));
        Assert.Equal("2 tomato per 20 sec", Ui.GetValue("itemInfoPanel.yieldInfo"));
    }

    [Fact]
    public void ThePanelOfAPlantShowsNothingOfAnEarlierUnidentifiedSeed()
    {
        // The seed has to be opened first. Its "destroy" and "??:??" stay in the context until
        // something overwrites them, so the second panel passes only if it writes these values
        // itself.
        var seed = _farm.Pool.CreateEntity().AddUnidentifiedCrop(CropUtils.CreateUnidentifiedCropData(1), newIsVisible: true);
        UiUtils.Crop.EnableItemInfoPanel(seed);
        ExpectPanel(hasReward: false, sellText: "destroy", time: "??:??");

        UiUtils.Crop.EnableItemInfoPanel(_farm.AddCrop("tomato", level: 2));
        // An empty plant on level 2 needs 6 / 2 = 3 rounds of 20 seconds, which is one minute.
        ExpectPanel(hasReward: true, sellText: "sell", time: "01:00");
        Assert.True(Ui.GetValue<bool>("itemInfoPanel.harvestInfoContainer"));

        static void ExpectPanel(bool hasReward, string sellText, string time)
        {
            Assert.Equal(hasReward, Ui.GetValue<bool>("itemInfoPanel.rewardInfo"));
            Assert.Equal(sellText, Ui.GetValue<string>("itemInfoPanel.sellText"));
            Assert.Equal(time, Ui.GetValue<string>("itemInfoPanel.timer"));
        }
    }

    [Fact]
    public void AGrowingUnidentifiedSeedHidesItsKind()
    {
        var crop = _farm.AddCrop("tomato", level: 1);
        // The flag is set before the panel opens. The crop stays a tomato in its data, and only
        // the title and the image hide that.
        crop.isUnidentifiedSeed = true;
        UiUtils.Crop.EnableItemInfoPanel(crop);
        Assert.Equal("Mystery", Ui.GetValue("itemInfoPanel.title"));

        // The expected image is the one for "unidentified" on level 3, although the seed itself is
        // on level 1.
        var unidentifiedImage = CropVisualFactory.Instance.GetCropImage("unidentified", level: 3, hasSeedBoost: false);
        Assert.Equal(unidentifiedImage, Ui.GetValue("itemInfoPanel.plantImage"));
    }

    /// <summary>
    /// Item 1 shows level 2, and so on. Items 0 and 4 are empty, so that the first and the last level can be centred too. Each item has a
    /// width of 190, and three of them are visible.
    /// </summary>
    [Theory]
    [InlineData(1, "0,1,2,3", 190)]
    [InlineData(2, "0,1,2,3", 0)]
    [InlineData(3, "1,2,3", 0)]
    [InlineData(4, "1,2,3,4", -190)]
    public void TheListOfLevelsIsCenteredOnTheCurrentLevel(int level, string itemNumbers, float expectedContentX)
    {
        // An offset of 0 shows the first three listed items, so the second of them is in the
        // middle: item 1 for level 2, and item 2 for level 3, whose list starts at item 1. On
        // level 4, -190 moves the row left by one item and centres item 3. On level 1, 190 moves
        // it right and centres item 0.
        UiUtils.Crop.EnableItemInfoPanel(_farm.AddCrop("tomato", level));
        var expectedItems = itemNumbers.Split(',').Select(static number => $"itemInfoPanel.cropLevels.item.{number}");
        Assert.Equal(string.Join(',', expectedItems), Ui.GetValue("itemInfoPanel.cropLevels.content"));
        Assert.Equal(new Vector2(expectedContentX, 0), Ui.GetValue("itemInfoPanel.cropLevels.contentPosition"));
    }

    [Theory]
    [InlineData(1, "unlocked", "locked")]
    [InlineData(3, "active", "locked")]
    [InlineData(4, "unlocked", "active")]
    public void TheListOfLevelsShowsWhichLevelsAreDiscovered(int currentLevel, string stateOfLevel3, string stateOfLevel4)
    {
        // Level 3 is stored as discovered before the panel opens. The crop's own level is "active"
        // even if it is above that, as the last row shows for level 4. In the paths, the item
        // number is the level minus one.
        CropUtils.SetDiscoveredLevel("tomato", level: 3);
        UiUtils.Crop.EnableItemInfoPanel(_farm.AddCrop("tomato", currentLevel));
        Assert.Equal(stateOfLevel3, Ui.GetValue("itemInfoPanel.cropLevels.item.2.state"));
        Assert.Equal(stateOfLevel4, Ui.GetValue("itemInfoPanel.cropLevels.item.3.state"));
    }

    /// <summary>The food of the pen lasts for 60 seconds.</summary>
    [Theory]
    [InlineData(1, 1, "1 milk every 1 seconds")]
    [InlineData(45, 1, "1 milk every 45 seconds")]
    [InlineData(120, 1, "1 milk every 2 minutes ")]
    [InlineData(150, 1, "1 milk every 2 minutes 30 seconds")]
    [InlineData(45, 60, "Out of food")]
    public void ThePanelOfAPenShowsItsYield(int secondsPerProduct, float secondsSinceFeeding, string expectedText)
    {
        // Index 0 holds the interval of the pen's first level. The parts of the text are compared
        // exactly: 150 seconds give minutes and seconds, while 120 seconds leave out the seconds
        // but keep the space after "minutes".
        _farm.Config.animals["cow"].productInterval[0] = secondsPerProduct;
        var pen = _farm.AddAnimalPen();
        // This timer runs from the last feeding. At 60 seconds the food is used up, and "Out of
        // food" replaces the yield, whatever the interval is.
        pen.animal.data.generalTimer = secondsSinceFeeding;
        UiUtils.Animal.EnableInfoPanel(pen);
        Assert.Equal(expectedText, Ui.GetValue("animalInfoPanel.yieldInfo"));
    }

    [Fact]
    public void APenCanBeFedOnlyIfItIsBuiltHungryAndNotFull()
    {
        var pen = _farm.AddAnimalPen();
        var animal = pen.animal.data;
        // A newly added pen meets all the conditions. Each later step breaks a single one, so the
        // hidden button can be traced to it.
        UiUtils.Animal.EnableInfoPanel(pen);
        Assert.True(CanBeFed());

        animal.isUnderConstruction = true;
        // UpdateInfoPanel takes no pen, so it refreshes the one that was opened above.
        UiUtils.Animal.UpdateInfoPanel();
        Assert.False(CanBeFed());

        // The construction is ended before the pen is filled up. Otherwise it would still hide the
        // button, and the check would say nothing about the full pen.
        animal.isUnderConstruction = false;
        animal.productAmount = _farm.Config.animals["cow"].capacity[0];
        UiUtils.Animal.UpdateInfoPanel();
        Assert.False(CanBeFed());

        static bool CanBeFed() => Ui.GetValue<bool>("animalInfoPanel.feedButtonContainer");
    }

    /// <summary>The construction takes 100 seconds, and the pen can be sold for 25 gold.</summary>
    [Fact]
    public void ThePanelOfAPenShowsItsConstructionTimeAndSellPrice()
    {
        var pen = _farm.AddAnimalPen();
        pen.animal.data.isUnderConstruction = true;
        UiUtils.Animal.EnableInfoPanel(pen);
        Assert.Equal("Under Construction", Ui.GetValue("animalInfoPanel.harvestableText.text"));
        // 100 seconds are shown as one minute and 40 seconds.
        Assert.Equal("01:40", Ui.GetValue("animalInfoPanel.produceTimeLeftText"));
        Assert.Equal(25, Ui.GetValue<int>("animalInfoPanel.reward"));

        // If the player has bought a faster farm, the timers show the shorter time.
        _farm.Player.permanentTimeBoost = 4;
        // The boost divides the remaining time: 100 / 4 = 25 seconds.
        UiUtils.Animal.UpdateInfoPanel();
        Assert.Equal("00:25", Ui.GetValue("animalInfoPanel.produceTimeLeftText"));
    }

    /// <summary>On the first level, a bakery can only make three loaves of bread from four units of wheat.</summary>
    [Fact]
    public void ABuildingListsTheRecipesOfItsLevel()
    {
        const int PanelHeightForOneRecipe = 770;
        // The level has to be raised before the panel opens, because at the starting level the
        // building lists no recipe.
        _farm.Player.xpLevel = 2;
        _farm.SetProductAmount("wheat", 8);
        UiUtils.Building.EnableBuildingPanel(_farm.AddBuilding());
        Assert.Equal("ready", Ui.GetValue("building.popup.state"));
        Assert.Equal("building.popup.list.item.0", Ui.GetValue("building.popup.list"));
        Assert.Equal(PanelHeightForOneRecipe, Ui.GetValue("building.popup.panelSize"));
        Assert.Equal("selectable", GetRecipeValue("state"));
        // The stored value must be the text "true". A stored bool would be read as "True" here.
        Assert.Equal("true", GetRecipeValue("craftableState"));
        Assert.Equal("Create x3", GetRecipeValue("createText"));
        // The first number is the amount in the storage and the second is what one round needs.
        // Wheat for two rounds does not change "Create x3".
        Assert.Equal("8 of 4", GetRecipeValue("stock"));
    }

    /// <summary>A recipe makes three loaves of bread, which take ten seconds each.</summary>
    [Fact]
    public void ABuildingShowsTheRemainingTimeOfItsRecipe()
    {
        _farm.Player.xpLevel = 2;
        _farm.SetProductAmount("wheat", 4);
        var oven = _farm.AddBuilding();
        UiUtils.Building.EnableBuildingPanel(oven);
        // The panel stores the recipe object itself in the context, so it can be fetched only
        // after the panel has been opened and its list filled.
        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        UiUtils.Building.UpdateBuildingMenu(oven);

        // The half second after the first loaf is dropped, so the second loaf has taken two seconds.
        BuildingUtils.AddTimeForBuildings(oven, seconds: 10.5f);
        // The first step completes one loaf, and the second brings the next one to 2 of 10
        // seconds, which is the timerProgress of 0.2. For the whole recipe, 10 + 2 = 12 of 30
        // seconds count, so 18 remain. No refresh follows, so AddTimeForBuildings has to update
        // the open panel itself.
        BuildingUtils.AddTimeForBuildings(oven, seconds: 2);
        Assert.Equal("crafting", GetRecipeValue("state"));
        Assert.Equal("0.2", GetRecipeValue("timerProgress"));

        // The progress bar and the timer both refer to all three loaves.
        Assert.Equal("00:18", GetRecipeValue("timer"));
        Assert.Equal(12 / 30f, Ui.GetValue<float>("building.popup.list.item.0.progress"), 0.001f);
    }

    [Fact]
    public void DoubleHarvestsDoubleTheProductsOfABuilding()
    {
        _farm.Player.xpLevel = 2;
        _farm.Player.permanentHarvestMultiplier = 2;
        _farm.SetProductAmount("wheat", 4);
        var oven = _farm.AddBuilding();
        UiUtils.Building.EnableBuildingPanel(oven);
        // The panel keeps showing the amount of the recipe. The multiplier appears only in the
        // expected and the collected amounts.
        Assert.Equal("Create x3", GetRecipeValue("createText"));

        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        Assert.Equal(2 * 3, BuildingUtils.GetExpectedAmount("bread"));

        // One large step has to finish all three loaves, not just the first. The bread reaches the
        // storage when it is collected.
        BuildingUtils.AddTimeForBuildings(oven, seconds: 1000);
        BuildingUtils.CollectProducts(oven);
        Assert.Equal(2 * 3, ProductUtils.GetNumberOfProduct("bread"));
    }

    /// <summary>Three loaves take 30 seconds. The boost counts if it lasts until they are ready.</summary>
    [Theory]
    [InlineData(40, 6)]
    [InlineData(20, 3)]
    public void TheExpectedAmountOfABuildingIncludesABoostThatLastsLongEnough(float remainingBoostSeconds, int expectedBreadAmount)
    {
        _farm.Player.xpLevel = 2;
        _farm.SetProductAmount("wheat", 4);
        var oven = _farm.AddBuilding();
        // The boost is set before the crafting starts. With 40 seconds it outlasts the 30 seconds
        // of the recipe and doubles 3 to 6, while with 20 seconds it ends too early and the amount
        // stays 3.
        _farm.Pool.ReplaceHarvestAccelerate(remainingBoostSeconds);
        UiUtils.Building.EnableBuildingPanel(oven);
        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        Assert.Equal(expectedBreadAmount, BuildingUtils.GetExpectedAmount("bread"));
    }

    [Fact]
    public void ABuildingWithoutRecipesListsNothing()
    {
        // The player's level is not raised here, so no recipe is available yet, and the list is an
        // empty string.
        UiUtils.Building.EnableBuildingPanel(_farm.AddBuilding());
        Assert.Equal("", Ui.GetValue("building.popup.list"));
    }

    /// <summary>Returns a value of the first recipe in the panel of a building.</summary>
    private static string? GetRecipeValue(string name) => Ui.GetValue<string>($"building.popup.list.item.0.{name}");

    [Fact]
    public void UpdatesOfOtherBuildingsDoNotChangeTheOpenPanel()
    {
        var openedBuilding = _farm.AddBuilding();
        // The second building differs in its level and its construction state, so a value written
        // for it by mistake would change the title, the state or the timer checked below.
        var otherBuilding = _farm.AddBuilding(x: 2, level: 2);
        UiUtils.Building.EnableBuildingPanel(openedBuilding);
        otherBuilding.building.data.isUnderConstruction = true;
        UiUtils.Building.UpdateBuildingMenu(otherBuilding);
        UiUtils.Building.UpdateBuildingMenuTimer(otherBuilding, recipe: null);
        Assert.Equal("Oven", Ui.GetValue("building.popup.title"));
        Assert.Equal("ready", Ui.GetValue("building.popup.state"));
        Assert.Null(Ui.GetValue("building.popup.timer"));
    }

    /// <summary>The farm refreshes the open panel in every frame, so refreshing must not create garbage.</summary>
    [Fact]
    public void RefreshingUnchangedPanelsAllocatesNoMemory()
    {
        var crop = _farm.AddCrop("tomato", level: 2);
        var pen = _farm.AddAnimalPen(x: 1);
        var oven = _farm.AddBuilding(x: 3);
        // An active pen with a running timer and an oven with a recipe make the refresh write
        // timers and progress too, not only fixed texts.
        pen.animal.data.isActive = true;
        pen.animal.data.generalTimer = 1;
        _farm.Player.xpLevel = 2;
        oven.building.data.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        UiUtils.Crop.EnableItemInfoPanel(crop);
        UiUtils.Animal.EnableInfoPanel(pen);
        UiUtils.Building.EnableBuildingPanel(oven);

        // The first calls may allocate memory.
        Refresh(oven, times: 100);
        // No time passes between the refreshes, so each one writes the values that are already
        // stored.
        var allocatedBytes = Nexo.Tests.AllocatedMemory.Measure(() => Refresh(oven, times: 100));
        Assert.Equal(0, allocatedBytes);
    }

    /// <summary>
    /// Refreshes the three open panels and both boosts. Only the building needs its entity, since
    /// its menu ignores updates for a building that is not open.
    /// </summary>
    private static void Refresh(Entity oven, int times)
    {
        for (var i = 0; i < times; i++)
        {
            UiUtils.Crop.UpdateItemInfoPanel();
            UiUtils.Crop.UpdateItemInfoPanelTimer();
            UiUtils.Animal.UpdateInfoPanel();
            UiUtils.Building.UpdateBuildingMenu(oven);
            UiUtils.UpdateHarvestAccelerate();
            UiUtils.UpdateSeedBoost();
        }
    }
}
