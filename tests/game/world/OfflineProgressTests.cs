using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests the progress of crops, buildings and animals during the player's absence.</summary>
public sealed class OfflineProgressTests : IDisposable
{
    /// <summary>An absence of 68 years, in seconds. The number is too large for an integer.</summary>
    private const float SecondsBeyondIntRange = 2_147_483_648;

    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// A tomato seed grows for 30 s. The plant then bears 2 fruits every 20 s, up to 6. With a seed boost, it begins on level 3.
    /// </summary>
    [Theory]
    [InlineData(1, false, 20, 0, 10, 1, 30, 0)] // More time than the interval must pass.
    [InlineData(1, false, 20, 0, 11, 2, 0, 6)] // The seed becomes a plant, which is full at first.
    [InlineData(1, true, 20, 0, 11, 3, 0, 9)] // A plant of level 3 holds nine fruits.
    [InlineData(2, false, 5, 1, 10, 2, 15, 1)] // The next fruits need another 5 s.
    [InlineData(2, false, 5, 1, 36, 2, 1, 5)] // 5 s + 36 s are two intervals and 1 s.
    [InlineData(2, false, 5, 1, 56, 2, 0, 6)] // The plant is full after three intervals.
    [InlineData(2, false, 5, 1, SecondsBeyondIntRange, 2, 0, 6)]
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
    [InlineData(0, 10, 10, 0)] // More time than the interval must pass.
    [InlineData(5, 16, 1, 2)] // 5 s + 16 s are two loaves and 1 s.
    [InlineData(5, 26, 0, 3)]
    [InlineData(5, SecondsBeyondIntRange, 0, 3)]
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
    [InlineData(6, 0, 5, 1, true)] // 6 s + 5 s are one unit and 1 s.
    [InlineData(6, 0, 25, 1, true)] // 6 s + 25 s are three units and 1 s.
    [InlineData(0, 50, 11, 0, false)] // 50 s + 11 s are more than the 60 s for which the cow is fed.
    [InlineData(0, 0, SecondsBeyondIntRange, 0, false)]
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

        const int MilkInterval = 10;
        const int Capacity = 4;
        Assert.Equal((int)Math.Min(Capacity, (secondsSinceMilk + elapsedSeconds) / MilkInterval), pen.productAmount);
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
