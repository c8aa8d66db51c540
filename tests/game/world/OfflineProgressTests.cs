using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests the progress of crops, buildings and animals during the player's absence.</summary>
public sealed class OfflineProgressTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// A tomato seed grows for 30 s. The plant then bears 2 fruits every 20 s, up to 6. With a seed boost, it begins on level 3.
    /// </summary>
    [Theory]
    [InlineData(1, false, 20, 0, 10, 1, 30, 0)]
    [InlineData(1, false, 20, 0, 11, 2, 0, 6)]
    [InlineData(1, true, 20, 0, 11, 3, 0, 9)]
    [InlineData(2, false, 5, 1, 10, 2, 15, 1)]
    [InlineData(2, false, 5, 1, 36, 2, 1, 5)]
    [InlineData(2, false, 5, 1, 56, 2, 0, 6)]
    [InlineData(2, false, 5, 1, 2_147_483_648, 2, 0, 6)]
    public void CropsGrowAndBearFruit(
        int level,
        bool hasSeedBoost,
        float timer,
        int fruitAmount,
        float elapsedSeconds,
        int expectedLevel,
        float expectedTimer,
        int expectedFruitAmount)
    {
        var crop = new CropGridData { id = "tomato", level = level, hasSeedBoost = hasSeedBoost, timer = timer, fruitAmount = fruitAmount };
        OfflineProgress.Advance(crop, elapsedSeconds);
        Assert.Equal(expectedLevel, crop.level);
        Assert.Equal(expectedTimer, crop.timer);
        Assert.Equal(expectedFruitAmount, crop.fruitAmount);
    }

    /// <summary>The bakery makes three loaves of bread, which take 10 s each. The timer counts the time of the current loaf.</summary>
    [Theory]
    [InlineData(0, 10, 10, 0)]
    [InlineData(5, 16, 1, 2)]
    [InlineData(5, 26, 0, 3)]
    [InlineData(5, 2_147_483_648, 0, 3)]
    public void BuildingsMakeOneUnitAfterAnother(float timer, float elapsedSeconds, float expectedTimer, int expectedReadyAmount)
    {
        const int LoafCount = 3;
        var recipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        var bakery = new BuildingGridData { id = "bakery", level = 1, activeRecipe = recipe, activeAmount = LoafCount, timer = timer };
        OfflineProgress.Advance(bakery, elapsedSeconds);
        Assert.Equal(expectedTimer, bakery.timer);
        Assert.Equal(expectedReadyAmount, bakery.readyAmount);
        Assert.Equal(LoafCount - expectedReadyAmount, bakery.activeAmount);
        Assert.Equal(expectedReadyAmount < LoafCount, bakery.activeRecipe != null);
    }

    /// <summary>The cow gives milk every 10 s, stores 4 units, and is hungry after 60 s.</summary>
    [Theory]
    [InlineData(6, 0, 3, 9, true)]
    [InlineData(6, 0, 5, 1, true)]
    [InlineData(6, 0, 25, 1, true)]
    [InlineData(0, 50, 11, 0, false)]
    [InlineData(0, 0, 2_147_483_648, 0, false)]
    public void PensProduceUntilTheyAreHungry(
        float secondsSinceMilk, float secondsSinceFeeding, float elapsedSeconds, float expectedSecondsSinceMilk, bool isStillFed)
    {
        var pen = new AnimalGridData
        {
            id = "cow",
            level = 1,
            isActive = true,
            productTimer = secondsSinceMilk,
            generalTimer = secondsSinceFeeding,
        };
        OfflineProgress.Advance(pen, elapsedSeconds);
        Assert.Equal(expectedSecondsSinceMilk, pen.productTimer);
        Assert.Equal(isStillFed, pen.isActive);
        Assert.Equal((int)Math.Min(4, (secondsSinceMilk + elapsedSeconds) / 10), pen.productAmount);
    }

    /// <summary>The construction of bakeries and pens takes 100 s.</summary>
    [Theory]
    [InlineData(60, true, 60)]
    [InlineData(100, true, 100)]
    [InlineData(101, false, 0)]
    public void ConstructionContinues(float elapsedSeconds, bool isStillUnderConstruction, float expectedTimer)
    {
        var bakery = new BuildingGridData { id = "bakery", level = 1, isUnderConstruction = true };
        OfflineProgress.Advance(bakery, elapsedSeconds);
        Assert.Equal(isStillUnderConstruction, bakery.isUnderConstruction);
        Assert.Equal(expectedTimer, bakery.timer);

        var pen = new AnimalGridData { id = "cow", level = 1, isUnderConstruction = true };
        OfflineProgress.Advance(pen, elapsedSeconds);
        Assert.Equal(isStillUnderConstruction, pen.isUnderConstruction);
        Assert.Equal(expectedTimer, pen.generalTimer);
    }
}
