using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class StorageTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, false, 5)]
    [InlineData(1, true, 10)]
    [InlineData(2, true, 20)]
    [InlineData(4, true, 40)]
    public void BoostsMultiplyAddedProductsButNotRemovedOnes(int permanentMultiplier, bool isBoosted, int expected)
    {
        _farm.Player.permanentHarvestMultiplier = permanentMultiplier;
        if (isBoosted)
        {
            _farm.Pool.ReplaceHarvestAccelerate(300);
        }

        ProductUtils.AddRemoveProduct("tomato", 5);
        Assert.Equal(expected, ProductUtils.GetNumberOfProduct("tomato"));

        // A delivery leaves an entry with the amount 0, whereas an ingredient that is used up is removed.
        ProductUtils.AddRemoveProduct("tomato", -expected);
        Assert.Equal(0, _farm.Player.products["tomato"].amount);

        ProductUtils.RemoveProduct("tomato", 0);
        Assert.Empty(_farm.Player.products);
    }

    [Fact]
    public void LargeAmountsNeverOverflow()
    {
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
        _farm.Player.permanentTimeBoost = 2;
        _farm.Pool.ReplaceHarvestAccelerate(0.5f);
        var boost = _farm.CreateSystem<HarvestAccelerateSystem>();
        _farm.Host.FrameDuration = 0.25;
        _farm.Host.RunFrames();
        boost.Execute();
        Assert.Equal(0.25f, _farm.Pool.harvestAccelerate.timer);

        boost.Execute();
        Assert.False(_farm.Pool.hasHarvestAccelerate);
    }

    [Fact]
    public void TheHarvesterCollectsFromAllTouchedItems()
    {
        var crop = _farm.AddCrop("tomato", level: 2, 4, 4, fruitAmount: 3);
        var pen = _farm.AddAnimalPen();
        var bakery = _farm.AddBuilding(x: 2);
        pen.animal.data.productAmount = 2;
        bakery.building.data.readyRecipe = BuildingUtils.GetBuildingConfig("bakery").recipes[0, 0];
        bakery.building.data.readyAmount = 1;
        var seed = _farm.AddCrop("wheat", level: 1, 4, 3);
        var harvests = 0;
        HarvestSystem.OnHarvest += () => harvests++;
        foreach (var touched in new[] { crop, pen, bakery, seed })
        {
            touched.isHarvest = true;
        }

        var system = _farm.CreateSystem<HarvestSystem>();
        system.Execute();
        system.Execute();

        Assert.Equal(4, harvests);
        Assert.Equal([("tomato", 3), ("milk", 2), ("bread", 1)], _farm.Player.products.Values.Select(product => (product.id, product.amount)));
    }

    [Fact]
    public void CompostedPlantsAreSoldAndUnidentifiedOnesDestroyed()
    {
        var crop = _farm.AddCrop("tomato", level: 3, 1, 1, fruitAmount: 2);
        var data = CropUtils.CreateUnidentifiedCropData(1);
        var unknown = CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, new IntVector2(2, 1), data, isVisible: true);
        crop.isCompost = unknown.isCompost = true;

        _farm.CreateSystem<ComposterSystem>().Execute();

        Assert.True(crop.isDestroy);
        Assert.True(unknown.isDestroy);
        Assert.Null(_farm[1, 1] ?? _farm[2, 1]);
        Assert.Equal(120, _farm.Player.softCurrency);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("tomato"));
    }

    [Fact]
    public void TheProducerOfAProductIsFound()
    {
        Assert.Equal(1, ProductUtils.GetProductRecipe("bread")!.id);
        Assert.Equal("bakery", ProductUtils.GetProductBuildingConfig("bread")!.Value.id);
        Assert.Equal("cow", AnimalUtils.GetProductAnimalConfig("milk")!.Value.id);
        Assert.Null(ProductUtils.GetProductRecipe("tomato"));
        Assert.Null(ProductUtils.GetProductBuildingConfig("milk"));
    }
}
