/*
 * Checks how a production building crafts, collects, is bought, accelerated, merged and sold. The
 * tests act through static utilities that are not handed the farm, yet they read and change the
 * gold, products and tiles of the ManualFarm that the test holds. Most crafting cases begin with
 * CreateWorkingBakery, which stocks wheat, places a bakery and starts its first recipe. Time
 * passes only when a test calls AddTimeForBuildings or AccelerateBuilding, so the expected counts
 * and timers are exact.
 */
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class BuildingTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for every test case, so gold, products and
    /// buildings do not carry over between cases.
    /// </summary>
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>The queue contains three loaves of bread, which take 10 seconds each.</summary>
    [Theory]
    [InlineData(new[] { 10f }, 0, 3, 10)] // More time than the production time must pass.
    [InlineData(new[] { 10.5f }, 1, 2, 0)] // Excess time is dropped.
    [InlineData(new[] { 35f }, 3, 0, 0)]
    [InlineData(new[] { 10.5f, 6, 6 }, 2, 1, 0)]
    [InlineData(new[] { 1e9f }, 3, 0, 0)]
    [InlineData(new[] { 4, -1e9f }, 0, 3, 4)] // A negative time has no effect.
    public void UnitsInTheQueueAreMadeOneAfterAnother(
        float[] elapsedSeconds, int expectedReadyAmount, int expectedQueuedAmount, float expectedTimer)
    {
        var entity = CreateWorkingBakery();
        // With 10.5, 6 and 6, the first step finishes a loaf and resets the timer to 0. The next
        // brings it to 6, and the last to 12, which exceeds 10 and finishes the second loaf.
        foreach (var seconds in elapsedSeconds)
        {
            BuildingUtils.AddTimeForBuildings(entity, seconds);
        }

        var building = entity.building.data;
        Assert.Equal(expectedReadyAmount, building.readyAmount);
        Assert.Equal(expectedQueuedAmount, building.activeAmount);
        Assert.Equal(expectedTimer, building.timer);
        // A recipe is set exactly as long as its amount is above zero.
        Assert.Equal(expectedQueuedAmount > 0, building.activeRecipe != null);
        Assert.Equal(expectedReadyAmount > 0, building.readyRecipe != null);
    }

    /// <summary>Four units of wheat make three loaves of bread, which take 10 seconds each.</summary>
    [Fact]
    public void CraftingUsesIngredientsAndCollectsFinishedProducts()
    {
        var entity = CreateWorkingBakery(wheatAmount: 8);
        BuildingUtils.AddTimeForBuildings(entity, seconds: 25);
        BuildingUtils.CollectProducts(entity);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("bread"));

        // Starting again collects the third loaf.
        BuildingUtils.AddTimeForBuildings(entity, seconds: 11);
        var recipe = BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0];
        BuildingUtils.StartCrafting(entity, recipe);
        Assert.Equal(3, ProductUtils.GetNumberOfProduct("bread"));
        // The two batches used 2 * 4 wheat, and a product that runs out loses its entry instead of
        // staying at zero.
        Assert.False(_farm.Player.products.ContainsKey("wheat"));

        // Without wheat, nothing can be started.
        BuildingUtils.AccelerateBuilding(entity);
        BuildingUtils.StartCrafting(entity, recipe);
        // The refused start also leaves the three finished loaves uncollected.
        Assert.Equal(3, entity.building.data.readyAmount);
        Assert.Null(entity.building.data.activeRecipe);
    }

    [Fact]
    public void ABuildingCanBeBoughtIfThePlayerHasEnoughGold()
    {
        _farm.Player.softCurrency = 100;
        Assert.True(BuildingUtils.BuyBuilding("bakery"));
        Assert.Equal(100 - 60, _farm.Player.softCurrency);
        Assert.False(BuildingUtils.BuyBuilding("bakery"));
    }

    [Fact]
    public void AVideoFinishesConstructionAndDoesNotAffectAnIdleBuilding()
    {
        // The result is not checked here, so the farm's initial gold must cover the price.
        BuildingUtils.BuyBuilding("bakery");
        var entity = _farm.Pool.GetGroup(GameMatcher.Building).SingleEntity!;
        Assert.True(entity.building.data.isUnderConstruction);

        // The building is idle when the second video ends.
        for (var videoCount = 1; videoCount <= 2; videoCount++)
        {
            BuildingUtils.AccelerateBuilding(entity);
            Assert.False(entity.building.data.isUnderConstruction);
            Assert.Equal(0f, entity.building.data.timer);
        }
    }

    [Fact]
    public void MergingKeepsFinishedProductsAndClearsTheQueue()
    {
        var entity = CreateWorkingBakery();
        // One loaf is finished and two are still queued. A busy building can be merged with an
        // idle one.
        BuildingUtils.AddTimeForBuildings(entity, seconds: 15);
        Assert.True(BuildingUtils.IsMergeable(entity.building.data, _farm.AddBuilding(x: 2).building.data));

        BuildingUtils.UpgradeBuilding(entity);
        BuildingUtils.CollectProducts(entity);
        // This would be enough time for the two queued loaves if the merge had kept them.
        BuildingUtils.AddTimeForBuildings(entity, seconds: 1000);

        Assert.Equal(1, ProductUtils.GetNumberOfProduct("bread"));
        Assert.Equal(2, entity.building.data.level);
        Assert.Equal(0, entity.building.data.readyAmount);

        // This is the highest level.
        Assert.False(BuildingUtils.IsMergeable(entity.building.data, entity.building.data));
    }

    [Fact]
    public void ABuildingIsSoldForThePriceOfItsLevel()
    {
        _farm.Player.softCurrency = 0;
        UiUtils.Building.SetCurrentBuilding(_farm.AddBuilding(x: 1, y: 1, level: 2));
        BuildingUtils.SellBuilding(_farm[1, 1]!);
        // Prices are indexed from zero, so level 2 uses entry 1.
        Assert.Equal(_farm.Config.buildings["bakery"].sellPrice[1], _farm.Player.softCurrency);
        Assert.Null(_farm[1, 1]);
    }

    [Fact]
    public void ABuildingCanReachALevelWithoutRecipes()
    {
        var bakery = _farm.Config.buildings["bakery"];

        // The balance data has recipes for the first level only.
        _farm.Config.buildings["bakery"] = bakery with { recipes = new[,] { { bakery.recipes[0, 0] } } };
        var entity = _farm.AddBuilding();
        BuildingUtils.UpgradeBuilding(entity);
        Assert.Equal(2, entity.building.data.level);
        Assert.Equal(2, BuildingUtils.GetDiscoveredLevel("bakery"));
    }

    /// <summary>
    /// The default of 4 wheat pays for exactly one batch. It must be stocked before crafting
    /// starts, or the queue stays empty.
    /// </summary>
    private Nexo.Entities.Entity CreateWorkingBakery(int wheatAmount = 4)
    {
        _farm.SetProductAmount("wheat", wheatAmount);
        var entity = _farm.AddBuilding();
        BuildingUtils.StartCrafting(entity, BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0]);
        return entity;
    }
}
