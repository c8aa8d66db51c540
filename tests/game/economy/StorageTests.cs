/*
 * Checks how products and gold enter and leave the player's storage, through direct calls to
 * ProductUtils and PlayerUtils as well as through the systems for harvesting, composting and
 * boosts. Each test prepares a fresh ManualFarm, runs a system by calling Execute itself, and
 * reads the result from the player or the entity pool.
 */
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class StorageTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>The player adds five tomatoes. The temporary boost doubles them.</summary>
    [Theory]
    [InlineData(1, false, 5)]
    [InlineData(1, true, 10)]
    [InlineData(2, true, 20)]
    [InlineData(4, true, 40)]
    public void BoostsMultiplyAddedProductsButNotRemovedOnes(int permanentMultiplier, bool hasTemporaryBoost, int expectedAmount)
    {
        // The two boosts multiply each other: with a permanent multiplier of 4, five tomatoes
        // become 5 * 4 * 2 = 40.
        _farm.Player.permanentHarvestMultiplier = permanentMultiplier;
        if (hasTemporaryBoost)
        {
            _farm.Pool.ReplaceHarvestAccelerate(300);
        }

        ProductUtils.AddRemoveProduct("tomato", 5);
        Assert.Equal(expectedAmount, ProductUtils.GetNumberOfProduct("tomato"));

        // A delivery leaves an entry with the amount 0, whereas an ingredient that is used up is removed.
        ProductUtils.AddRemoveProduct("tomato", -expectedAmount);
        // The boosts are still active here. If they also applied to removals, taking 40 away would
        // count as more than the stored amount.
        Assert.Equal(0, _farm.Player.products["tomato"].amount);

        // Removing nothing is enough to drop an entry whose amount is already 0.
        ProductUtils.RemoveProduct("tomato", 0);
        Assert.Empty(_farm.Player.products);
    }

    [Fact]
    public void LargeAmountsNeverOverflow()
    {
        // Adding 10 to a value 5 below the maximum would wrap around to a negative number, so the
        // sum has to stop at int.MaxValue.
        _farm.Player.softCurrency = int.MaxValue - 5;
        PlayerUtils.EarnSoftCurrency(10);
        ProductUtils.AddRemoveProduct("tomato", int.MaxValue - 5);
        ProductUtils.AddRemoveProduct("tomato", 10);
        Assert.Equal(int.MaxValue, _farm.Player.softCurrency);
        Assert.Equal(int.MaxValue, ProductUtils.GetNumberOfProduct("tomato"));
    }

    [Fact]
    public void TheTimeBoostDoesNotShortenTheProductionBoost()
    {
        // If this factor also applied to the production boost, one frame of 0.25 seconds would use
        // up the whole 0.5 seconds.
        _farm.Player.permanentTimeBoost = 2;
        _farm.Pool.ReplaceHarvestAccelerate(0.5f);
        var boostSystem = _farm.CreateSystem<HarvestAccelerateSystem>();
        _farm.Host.FrameDuration = 0.25;
        _farm.Host.RunFrames();
        boostSystem.Execute();
        Assert.Equal(0.25f, _farm.Pool.harvestAccelerate.timer);

        // No further frame runs, so the frame time is still 0.25 seconds. The timer reaches zero,
        // and the component is removed rather than left at 0.
        boostSystem.Execute();
        Assert.False(_farm.Pool.hasHarvestAccelerate);
    }

    [Fact]
    public void TheHarvesterCollectsFromAllTouchedItems()
    {
        var crop = _farm.AddCrop("tomato", level: 2, x: 4, y: 4, fruitAmount: 3);
        var pen = _farm.AddAnimalPen();
        var bakery = _farm.AddBuilding(x: 2);
        pen.animal.data.productAmount = 2;
        bakery.building.data.readyRecipe = BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0];
        bakery.building.data.readyAmount = 1;
        // This plant has no fruit. Touching it still raises the harvest event but adds no product,
        // hence four events and only three products below.
        var seed = _farm.AddCrop("wheat", level: 1, x: 4, y: 3);
        var harvestCount = 0;
        HarvestSystem.OnHarvest += () => harvestCount++;
        foreach (var touchedItem in new[] { crop, pen, bakery, seed })
        {
            touchedItem.isHarvest = true;
        }

        // The second run finds nothing to harvest.
        var system = _farm.CreateSystem<HarvestSystem>();
        system.Execute();
        system.Execute();

        Assert.Equal(4, harvestCount);
        Assert.Equal(
            [("tomato", 3), ("milk", 2), ("bread", 1)],
            _farm.Player.products.Values.Select(static product => (product.id, product.amount)));
    }

    [Fact]
    public void CompostedPlantsAreSoldAndUnidentifiedOnesDestroyed()
    {
        _farm.Player.softCurrency = 0;
        var crop = _farm.AddCrop("tomato", level: 3, x: 1, y: 1, fruitAmount: 2);
        var unidentifiedData = CropUtils.CreateUnidentifiedCropData(1);
        var unidentifiedCrop = CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, new IntVector2(2, 1), unidentifiedData, isVisible: true);
        crop.isCompost = true;
        unidentifiedCrop.isCompost = true;

        _farm.CreateSystem<ComposterSystem>().Execute();

        Assert.True(crop.isDestroy);
        Assert.True(unidentifiedCrop.isDestroy);
        // The cells are already free although the entities are only marked for destruction.
        Assert.Null(_farm[1, 1]);
        Assert.Null(_farm[2, 1]);
        // Rewards are indexed from zero, so entry 2 belongs to level 3. The unidentified plant
        // adds no gold.
        Assert.Equal(_farm.Config.crops["tomato"].sellReward[2], _farm.Player.softCurrency);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("tomato"));
    }

    [Fact]
    public void TheProducerOfAProductIsFound()
    {
        Assert.Equal(1, ProductUtils.GetProductRecipe("bread")!.id);
        Assert.Equal("bakery", ProductUtils.GetProductBuildingConfig("bread")!.Value.id);
        Assert.Equal("cow", AnimalUtils.GetProductAnimalConfig("milk")!.Value.id);
        // Tomatoes grow on plants and milk comes from an animal, so the lookups for recipes and
        // buildings return null for them.
        Assert.Null(ProductUtils.GetProductRecipe("tomato"));
        Assert.Null(ProductUtils.GetProductBuildingConfig("milk"));
    }
}
