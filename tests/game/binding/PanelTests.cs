using System.Numerics;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>What the panels of crops, pens, buildings and decorations are told to show.</summary>
public sealed class PanelTests : IDisposable
{
    private readonly StillFarm _farm = new();

    public PanelTests()
    {
        _farm.Config.unidentifiedCrop.plantNames = ["Strange seed", "Strange sprout"];
        _farm.Config.unidentifiedCrop.plantNameWhileIdentifying = "Mystery";
    }

    private static Context Ui => UiUtils.uiContext;

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, 0, 5, "00:25", " ", "Your plant is growing,\nplease wait...")]
    [InlineData(2, 2, 4, "00:36", "2/6", "Harvestable!")]
    [InlineData(3, 0, 4, "00:26", "0/9", "Wait for harvest!")]
    public void APlantTellsHowLongItStillGrows(int level, int fruit, float timer, string time, string store, string harvest)
    {
        var crop = _farm.Plant("tomato", level, fruit: fruit);
        crop.crop.data.timer = timer;
        UiUtils.Crop.EnableItemInfoPanel(crop);
        Assert.Equal((time, store, harvest), (Text("timer"), Text("fruitInfo"), Text("harvestInfo")));
        Assert.Equal((true, new Vector2(600, 606)), (Ui.GetValue<bool>("itemInfoPanel.timerContainer"), Ui.GetValue<Vector2>("itemInfoPanel.backgroundSize")));

        static string? Text(string name) => Ui.GetValue<string>($"itemInfoPanel.{name}");
    }

    [Fact]
    public void AFullPlantWaitsForNothing()
    {
        UiUtils.Crop.EnableItemInfoPanel(_farm.Plant("tomato", 2, fruit: 6));
        Assert.False(Ui.GetValue<bool>("itemInfoPanel.timerContainer"));
        Assert.Equal("2 tomato per 20 sec", Ui.GetValue("itemInfoPanel.yieldInfo"));
    }

    [Fact]
    public void AStrangeSeedLeavesNothingOfItsPanelToThePlantAfterIt()
    {
        var seed = _farm.Pool.CreateEntity().AddUnidentifiedCrop(CropUtils.CreateUnidentifiedCropData(1), true);
        UiUtils.Crop.EnableItemInfoPanel(seed);
        Assert.Equal((false, "destroy", "??:??"), Shown());
        UiUtils.Crop.EnableItemInfoPanel(_farm.Plant("tomato", 2));
        Assert.Equal((true, "sell", "01:00"), Shown());
        Assert.True(Ui.GetValue<bool>("itemInfoPanel.harvestInfoContainer"));

        static (bool, string?, string?) Shown() => (
            Ui.GetValue<bool>("itemInfoPanel.rewardInfo"), Ui.GetValue<string>("itemInfoPanel.sellText"), Ui.GetValue<string>("itemInfoPanel.timer"));
    }

    [Fact]
    public void ASproutOfAStrangeSeedHidesWhatItWillBe()
    {
        var crop = _farm.Plant("tomato", 1);
        crop.isUnidentifiedSeed = true;
        UiUtils.Crop.EnableItemInfoPanel(crop);
        Assert.Equal("Mystery", Ui.GetValue("itemInfoPanel.title"));
        Assert.Equal(CropVisualFactory.Instance.GetCropImage("unidentified", 3, false), Ui.GetValue("itemInfoPanel.plantImage"));
    }

    [Theory]
    [InlineData(1, "0,1,2,3", 190)]
    [InlineData(2, "0,1,2,3", 0)]
    [InlineData(3, "1,2,3", 0)]
    [InlineData(4, "1,2,3,4", -190)]
    public void TheRowOfLevelsHasThePresentOneInTheMiddle(int level, string items, float place)
    {
        CropUtils.SetDiscoveredLevel("tomato", 3);
        UiUtils.Crop.EnableItemInfoPanel(_farm.Plant("tomato", level));
        Assert.Equal(items.Replace(",", ",itemInfoPanel.cropLevels.item.").Insert(0, "itemInfoPanel.cropLevels.item."), Ui.GetValue("itemInfoPanel.cropLevels.content"));
        Assert.Equal(new Vector2(place, 0), Ui.GetValue("itemInfoPanel.cropLevels.contentPosition"));
        Assert.Equal(level == 4 ? "active" : "locked", Ui.GetValue("itemInfoPanel.cropLevels.item.3.state"));
        Assert.Equal(level == 3 ? "active" : "unlocked", Ui.GetValue("itemInfoPanel.cropLevels.item.2.state"));
    }

    [Theory]
    [InlineData(1, 1, "1 milk every 1 seconds")]
    [InlineData(45, 1, "1 milk every 45 seconds")]
    [InlineData(120, 1, "1 milk every 2 minutes ")]
    [InlineData(150, 1, "1 milk every 2 minutes 30 seconds")]
    [InlineData(45, 60, "Out of food")]
    public void APenTellsWhatItGives(int interval, float fedFor, string text)
    {
        _farm.Config.animals["cow"].productInterval[0] = interval;
        var pen = _farm.Fence();
        pen.animal.data.generalTimer = fedFor;
        UiUtils.Animal.EnableInfoPanel(pen);
        Assert.Equal(text, Ui.GetValue("animalInfoPanel.yieldInfo"));
    }

    [Fact]
    public void APenAsksForFoodOnlyWhenItIsBuiltHungryAndNotFull()
    {
        var pen = _farm.Fence();
        var animal = pen.animal.data;
        UiUtils.Animal.EnableInfoPanel(pen);
        Assert.True(Asks());
        animal.isUnderConstruction = true;
        UiUtils.Animal.UpdateInfoPanel();
        Assert.False(Asks());
        Assert.Equal(("Under Construction", "01:40"), (Ui.GetValue("animalInfoPanel.harvestableText.text"), Ui.GetValue("animalInfoPanel.produceTimeLeftText")));

        // For who has bought a faster farm, the clocks show his own time.
        _farm.Player.permanentTimeBoost = 4;
        UiUtils.Animal.UpdateInfoPanel();
        Assert.Equal("00:25", Ui.GetValue("animalInfoPanel.produceTimeLeftText"));
        (animal.isUnderConstruction, animal.productAmount) = (false, 4);
        UiUtils.Animal.UpdateInfoPanel();
        Assert.False(Asks());
        Assert.Equal(25, Ui.GetValue<int>("animalInfoPanel.reward"));

        static bool Asks() => Ui.GetValue<bool>("animalInfoPanel.feedButtonContainer");
    }

    [Fact]
    public void ABuildingListsWhatItCanMakeAndCountsDown()
    {
        _farm.Player.xpLevel = 2;
        _farm.Stock("wheat", 8);
        var oven = _farm.Build();
        UiUtils.Building.EnableBuildingPanel(oven);
        Assert.Equal(("ready", "building.popup.list.item.0", 770), (Ui.GetValue("building.popup.state"), Ui.GetValue("building.popup.list"), Ui.GetValue("building.popup.panelSize")));
        Assert.Equal(("selectable", "true", "Create x3"), Recipe("craftableState", "createText"));
        Assert.Equal("8 of 4", Value("stock"));

        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        UiUtils.Building.UpdateBuildingMenu(oven);
        BuildingUtils.AddTimeForBuildings(oven, 10.5f);
        BuildingUtils.AddTimeForBuildings(oven, 2);
        Assert.Equal(("crafting", "00:18", "0.2"), Recipe("timer", "timerProgress"));

        // The bar that the player sees belongs to the clock: both are about all three.
        Assert.Equal(0.4f, Ui.GetValue<float>("building.popup.list.item.0.progress"), 0.001f);

        static (string?, string?, string?) Recipe(string second, string third) => (Value("state"), Value(second), Value(third));

        static string? Value(string name) => Ui.GetValue<string>($"building.popup.list.item.0.{name}");
    }

    [Fact]
    public void ABuildingGivesTwiceWhatItPromisesToAPlayerWithDoubleHarvests()
    {
        (_farm.Player.xpLevel, _farm.Player.permanentHarvestMultiplier) = (2, 2);
        _farm.Stock("wheat", 4);
        var oven = _farm.Build();
        UiUtils.Building.EnableBuildingPanel(oven);
        Assert.Equal("Create x3", Ui.GetValue("building.popup.list.item.0.createText"));

        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        Assert.Equal(6, BuildingUtils.GetExpectedAmount("bread"));
        BuildingUtils.AddTimeForBuildings(oven, 1000);
        BuildingUtils.CollectProducts(oven);
        Assert.Equal(6, ProductUtils.GetNumberOfProduct("bread"));
    }

    /// <summary>Three loaves take thirty seconds. The boost counts when it lasts until they are ready.</summary>
    [Theory]
    [InlineData(40, 6)]
    [InlineData(20, 3)]
    public void WhatABuildingIsExpectedToGiveCountsABoost(float secondsLeft, int expected)
    {
        _farm.Player.xpLevel = 2;
        _farm.Stock("wheat", 4);
        var oven = _farm.Build();
        _farm.Pool.ReplaceHarvestAccelerate(secondsLeft);
        UiUtils.Building.EnableBuildingPanel(oven);
        BuildingUtils.StartCrafting(oven, (RecipeData)Ui.GetValue("building.popup.list.item.0.recipe")!);
        Assert.Equal(expected, BuildingUtils.GetExpectedAmount("bread"));
    }

    [Fact]
    public void ABuildingWithoutRecipesListsNothing()
    {
        UiUtils.Building.EnableBuildingPanel(_farm.Build());
        Assert.Equal("", Ui.GetValue("building.popup.list"));
    }

    [Fact]
    public void OnlyTheOpenBuildingIsShown()
    {
        var (open, other) = (_farm.Build(), _farm.Build(x: 2, level: 2));
        UiUtils.Building.EnableBuildingPanel(open);
        other.building.data.isUnderConstruction = true;
        UiUtils.Building.UpdateBuildingMenu(other);
        UiUtils.Building.UpdateBuildingMenuTimer(other, null);
        Assert.Equal(("Oven", "ready", null), (Ui.GetValue("building.popup.title"), Ui.GetValue("building.popup.state"), Ui.GetValue("building.popup.timer")));
    }

    /// <summary>The farm refreshes the open panel in each frame.</summary>
    [Fact]
    public void PanelsThatStayAsTheyAreTakeNoMemory()
    {
        var (crop, pen, oven) = (_farm.Plant("tomato", 2), _farm.Fence(x: 1), _farm.Build(x: 3));
        (pen.animal.data.isActive, pen.animal.data.generalTimer) = (true, 1);
        _farm.Player.xpLevel = 2;
        oven.building.data.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        UiUtils.Crop.EnableItemInfoPanel(crop);
        UiUtils.Animal.EnableInfoPanel(pen);
        UiUtils.Building.EnableBuildingPanel(oven);
        Refresh(oven, 100);
        Assert.Equal(0, Nexo.Tests.AllocatedMemory.Measure(() => Refresh(oven, 100)));
    }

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
