using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>
/// Tests the progress of the farm during the player's absence. A tomato grows for 30 s, then bears 2 fruits every 20 s, up to 6.
/// </summary>
public sealed class OfflineProgressTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, false, 20, 0, 10, 1, 30, 0)]
    [InlineData(1, false, 20, 0, 11, 2, 0, 6)]
    [InlineData(1, true, 20, 0, 11, 3, 0, 9)]
    [InlineData(2, false, 5, 1, 10, 2, 15, 1)]
    [InlineData(2, false, 5, 1, 36, 2, 1, 5)]
    [InlineData(2, false, 5, 1, 56, 2, 0, 6)]
    [InlineData(2, false, 5, 1, 2_147_483_648, 2, 0, 6)]
    public void CropsGrowAndBearFruit(int level, bool boosted, float timer, int fruit, float seconds, int newLevel, float newTimer, int newFruit)
    {
        var crop = new CropGridData { id = "tomato", level = level, hasSeedBoost = boosted, timer = timer, fruitAmount = fruit };
        OfflineProgress.Advance(crop, seconds);
        Assert.Equal(newLevel, crop.level);
        Assert.Equal(newTimer, crop.timer);
        Assert.Equal(newFruit, crop.fruitAmount);
    }

    /// <summary>The queue contains three loaves of bread, which take 10 s each.</summary>
    [Theory]
    [InlineData(0, 10, 10, 0)]
    [InlineData(5, 16, 1, 2)]
    [InlineData(5, 26, 0, 3)]
    [InlineData(5, 2_147_483_648, 0, 3)]
    public void BuildingsMakeOneUnitAfterAnother(float timer, float seconds, float newTimer, int ready)
    {
        var recipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        var bakery = new BuildingGridData { id = "bakery", level = 1, activeRecipe = recipe, activeAmount = 3, timer = timer };
        OfflineProgress.Advance(bakery, seconds);
        Assert.Equal(newTimer, bakery.timer);
        Assert.Equal(ready, bakery.readyAmount);
        Assert.Equal(3 - ready, bakery.activeAmount);
        Assert.Equal(ready < 3, bakery.activeRecipe != null);
    }

    /// <summary>The cow gives milk every 10 s, stores 4 units, and is hungry after 60 s.</summary>
    [Theory]
    [InlineData(6, 0, 3, 9, true)]
    [InlineData(6, 0, 5, 1, true)]
    [InlineData(6, 0, 25, 1, true)]
    [InlineData(0, 50, 11, 0, false)]
    [InlineData(0, 0, 2_147_483_648, 0, false)]
    public void PensProduceUntilTheyAreHungry(float productTimer, float fed, float seconds, float newTimer, bool active)
    {
        var pen = new AnimalGridData { id = "cow", level = 1, isActive = true, productTimer = productTimer, generalTimer = fed };
        OfflineProgress.Advance(pen, seconds);
        Assert.Equal(newTimer, pen.productTimer);
        Assert.Equal(active, pen.isActive);
        Assert.Equal((int)Math.Min(4, (productTimer + seconds) / 10), pen.productAmount);
    }

    [Theory]
    [InlineData(60, true, 60)]
    [InlineData(100, true, 100)]
    [InlineData(101, false, 0)]
    public void ConstructionContinues(float seconds, bool stillBuilding, float newTimer)
    {
        var bakery = new BuildingGridData { id = "bakery", level = 1, isUnderConstruction = true };
        var pen = new AnimalGridData { id = "cow", level = 1, isUnderConstruction = true };
        OfflineProgress.Advance(bakery, seconds);
        OfflineProgress.Advance(pen, seconds);
        Assert.Equal(stillBuilding, bakery.isUnderConstruction);
        Assert.Equal(newTimer, bakery.timer);
        Assert.Equal(stillBuilding, pen.isUnderConstruction);
        Assert.Equal(newTimer, pen.generalTimer);
    }
}
