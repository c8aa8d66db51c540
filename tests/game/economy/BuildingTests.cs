using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class BuildingTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    // The queue contains three loaves of bread, which take 10 seconds each.
    [Theory]
    [InlineData(new[] { 10f }, 0, 3, 10)] // exactly the time is not enough
    [InlineData(new[] { 10.5f }, 1, 2, 0)] // what is over is dropped
    [InlineData(new[] { 35f }, 3, 0, 0)]
    [InlineData(new[] { 10.5f, 6, 6 }, 2, 1, 0)]
    [InlineData(new[] { 1e9f }, 3, 0, 0)]
    [InlineData(new[] { 4, -1e9f }, 0, 3, 4)] // a clock that was set back
    public void UnitsInTheQueueAreMadeOneAfterAnother(float[] times, int ready, int queued, float timer)
    {
        var entity = CreateWorkingBakery();
        foreach (var time in times)
        {
            BuildingUtils.AddTimeForBuildings(entity, time);
        }

        var building = entity.building.data;
        Assert.Equal(ready, building.readyAmount);
        Assert.Equal(queued, building.activeAmount);
        Assert.Equal(timer, building.timer);
        Assert.Equal(queued > 0, building.activeRecipe != null);
        Assert.Equal(ready > 0, building.readyRecipe != null);
    }

    [Fact]
    public void CraftingUsesIngredientsAndCollectsFinishedProducts()
    {
        var entity = CreateWorkingBakery(wheatAmount: 8);
        BuildingUtils.AddTimeForBuildings(entity, seconds: 25);
        BuildingUtils.CollectProducts(entity);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("bread"));

        BuildingUtils.AddTimeForBuildings(entity, seconds: 11);
        var recipe = BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0];
        BuildingUtils.StartCrafting(entity, recipe);
        Assert.Equal(3, ProductUtils.GetNumberOfProduct("bread"));
        Assert.False(_farm.Player.products.ContainsKey("wheat"));

        BuildingUtils.AccelerateBuilding(entity);
        BuildingUtils.StartCrafting(entity, recipe);
        Assert.Equal(3, entity.building.data.readyAmount);
        Assert.Null(entity.building.data.activeRecipe); // no wheat is left
    }

    [Fact]
    public void AVideoFinishesConstructionAndDoesNotAffectAnIdleBuilding()
    {
        Assert.True(BuildingUtils.BuyBuilding("bakery"));
        var entity = _farm.Pool.GetGroup(GameMatcher.Building).SingleEntity!;
        Assert.True(entity.building.data.isUnderConstruction);

        for (var i = 0; i < 2; i++)
        {
            BuildingUtils.AccelerateBuilding(entity);
            Assert.False(entity.building.data.isUnderConstruction);
            Assert.Equal(0f, entity.building.data.timer);
        }

        Assert.Equal(40, _farm.Player.softCurrency);
        Assert.False(BuildingUtils.BuyBuilding("bakery"));
    }

    [Fact]
    public void MergingKeepsFinishedProductsAndClearsTheQueue()
    {
        var entity = CreateWorkingBakery();
        BuildingUtils.AddTimeForBuildings(entity, seconds: 15);
        Assert.True(BuildingUtils.IsMergeable(entity.building.data, _farm.AddBuilding(x: 2).building.data));

        BuildingUtils.UpgradeBuilding(entity);
        BuildingUtils.CollectProducts(entity);
        BuildingUtils.AddTimeForBuildings(entity, seconds: 1000);

        Assert.Equal(1, ProductUtils.GetNumberOfProduct("bread"));
        Assert.Equal(2, entity.building.data.level);
        Assert.Equal(0, entity.building.data.readyAmount);
        Assert.False(BuildingUtils.IsMergeable(entity.building.data, entity.building.data));

        UiUtils.Building.SetCurrentBuilding(entity);
        BuildingUtils.SellBuilding(entity);
        Assert.Equal(170, _farm.Player.softCurrency);
        Assert.Null(_farm[1, 1]);
    }

    [Fact]
    public void ABuildingCanReachALevelWithoutRecipes()
    {
        var bakery = _farm.Config.buildings["bakery"];
        _farm.Config.buildings["bakery"] = bakery with { recipes = new[,] { { bakery.recipes[0, 0] } } };
        var entity = _farm.AddBuilding();
        BuildingUtils.UpgradeBuilding(entity);
        Assert.Equal(2, entity.building.data.level);
        Assert.Equal(2, BuildingUtils.GetDiscoveredLevel("bakery"));
    }

    private Nexo.Entities.Entity CreateWorkingBakery(int wheatAmount = 4)
    {
        _farm.SetProductAmount("wheat", wheatAmount);
        var entity = _farm.AddBuilding();
        BuildingUtils.StartCrafting(entity, BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0]);
        return entity;
    }
}
