using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class CropTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>A seed becomes a plant after 30 seconds. A plant of level 2 bears two fruits every 20 seconds and holds six.</summary>
    [Theory]
    [InlineData(1, false, 0, 29, 1, 1, 0, 30)] // More time than the interval must pass.
    [InlineData(1, false, 0, 29, 1.5f, 2, 6, 0)] // A new plant is full, and excess time is dropped.
    [InlineData(1, true, 0, 29, 1.5f, 3, 9, 0)] // A boosted seed skips level 2.
    [InlineData(2, false, 1, 19, 2, 2, 3, 0)]
    [InlineData(2, false, 5, 19, 2, 2, 6, 0)] // Fruits beyond the capacity are lost.
    [InlineData(2, false, 1, 3, 2, 2, 1, 5)]
    [InlineData(2, false, 6, 3, 2, 2, 6, 3)] // The timer of a full plant does not advance.
    [InlineData(2, false, 6, 3, 50, 2, 6, 3)]
    public void CropsGrowAndBearFruit(
        int level,
        bool hasSeedBoost,
        int fruitAmount,
        float timer,
        float elapsedSeconds,
        int expectedLevel,
        int expectedFruitAmount,
        float expectedTimer)
    {
        var entity = _farm.AddCrop("tomato", level, fruitAmount: fruitAmount);
        var crop = entity.crop.data;
        crop.timer = timer;
        crop.hasSeedBoost = hasSeedBoost;

        _farm.CreateSystem<CropSystem>().AddTime(entity, elapsedSeconds);

        Assert.Equal(expectedLevel, crop.level);
        Assert.Equal(expectedFruitAmount, crop.fruitAmount);
        Assert.Equal(expectedTimer, crop.timer);
    }

    [Fact]
    public void TheTimeBoostAcceleratesCropsButNotTheSeedBoost()
    {
        _farm.Player.permanentTimeBoost = 2;
        _farm.Pool.ReplaceSeedBoost(20);
        var crop = _farm.AddCrop("tomato", level: 1).crop.data;
        var cropSystem = _farm.CreateSystem<CropSystem>();
        var seedBoostSystem = _farm.CreateSystem<SeedBostSystem>();

        _farm.Host.FrameDuration = 0.25;
        while (crop.level == 1)
        {
            _farm.Host.RunFrames();
            cropSystem.Execute();
            seedBoostSystem.Execute();
        }

        // Growing takes 30 seconds, which is 15 seconds of game time with the boost. One more frame is needed, because the interval must be
        // exceeded.
        Assert.Equal(15.25f, Time.GameTime);
        const float RemainingBoostTime = 20 - 15.25f;
        Assert.Equal(RemainingBoostTime, _farm.Pool.seedBoost.timer);
        Assert.Equal(2, CropUtils.GetDiscoveredLevel("tomato"));

        seedBoostSystem.AddSeedBoostTime(RemainingBoostTime);
        Assert.False(_farm.Pool.hasSeedBoost);
    }

    [Fact]
    public void ABoughtSeedBoostIsPermanent()
    {
        const int Permanent = -1;
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Pool.ReplaceSeedBoost(Permanent);
        _farm.Host.RunFrames();
        _farm.CreateSystem<SeedBostSystem>().Execute();

        CropUtils.BuyCrop("tomato", level: 1, spendCoin: true);
        Assert.True(_farm.Pool.GetGroup(GameMatcher.Crop).SingleEntity!.crop.data.hasSeedBoost);
    }

    [Theory]
    [InlineData("tomato", 1, "tomato", 1, false)]
    [InlineData("tomato", 2, "tomato", 2, true)]
    [InlineData("tomato", 2, "tomato", 3, false)]
    [InlineData("tomato", 2, "wheat", 2, false)]
    [InlineData("tomato", 4, "tomato", 4, false)] // The highest level.
    public void OnlyEqualPlantsMerge(string id, int level, string otherId, int otherLevel, bool isMergeable)
    {
        var crop = CropUtils.CreateCropData(id, level, hasSeedBoost: false);
        var other = CropUtils.CreateCropData(otherId, otherLevel, hasSeedBoost: false);
        Assert.Equal(isMergeable, CropUtils.IsMergeable(crop, other));
    }

    [Theory]
    [InlineData(1, "wheat", false)]
    [InlineData(1, "wheat", true)] // The permanent boost applies only to seeds that are bought.
    [InlineData(2, "tomato", false)] // A pumpkin is larger than the tile.
    public void UnidentifiedCropsBecomeASeedAfterTheirHighestLevel(int playerLevel, string expectedSeedId, bool hasPermanentSeedBoost)
    {
        _farm.Player.xpLevel = playerLevel;
        _farm.Player.hasPermanentSeedBoost = hasPermanentSeedBoost;
        var data = CropUtils.CreateUnidentifiedCropData(1);
        var unidentifiedCrop = CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, new IntVector2(3, 1), data, isVisible: true);

        // The highest level of an unidentified crop is 2.
        CropUtils.UpgradeCrop(unidentifiedCrop, amount: 1);
        Assert.Same(unidentifiedCrop, _farm[3, 1]);

        CropUtils.UpgradeCrop(unidentifiedCrop, amount: 1);
        var seed = _farm[3, 1]!;
        Assert.True(unidentifiedCrop.isDestroy);
        Assert.True(seed.isUnidentifiedSeed);
        Assert.Equal(expectedSeedId, seed.crop.data.id);
        Assert.Equal(1, seed.crop.data.level);
        Assert.False(seed.crop.data.hasSeedBoost);

        // A new plant is full.
        CropUtils.UpgradeSeedToPlant(seed);
        Assert.False(seed.isUnidentifiedSeed);
        Assert.Equal(6, seed.crop.data.fruitAmount);
    }

    [Fact]
    public void BuyingASeedCostsItsPriceAndUsesTheSeedBoost()
    {
        _farm.Player.softCurrency = 100;
        _farm.Pool.ReplaceSeedBoost(300);
        CropUtils.BuyCrop("wheat", level: 1, spendCoin: true);
        CropUtils.BuyCrop("tomato", level: 2, spendCoin: true);

        Assert.Equal(100 - 10 - 20, _farm.Player.softCurrency);

        // The boost applies only to seeds, and the tomato is already a plant.
        Assert.True(CropUtils.GetCrop("wheat", level: 1)!.crop.data.hasSeedBoost);
        Assert.False(CropUtils.GetCrop("tomato", level: 2)!.crop.data.hasSeedBoost);
        Assert.Equal(["productpurchasedsmall", "productpurchasedsmall"], _farm.PlayedEffects);
    }

    [Fact]
    public void NothingIsBoughtWithoutEnoughGold()
    {
        _farm.Player.softCurrency = _farm.Config.crops["tomato"].purchaseCost[0] - 1;
        CropUtils.BuyCrop("tomato", level: 1, spendCoin: true);
        Assert.Equal(0, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
    }

    [Fact]
    public void NothingIsBoughtWithoutSpace()
    {
        const int TileCount = 5 * 5;
        for (var i = 0; i < TileCount + 1; i++)
        {
            CropUtils.BuyCrop("tomato", level: 1, spendCoin: false);
        }

        _farm.Player.softCurrency = 100;
        CropUtils.BuyCrop("tomato", level: 1, spendCoin: true);
        Assert.Equal(TileCount, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Equal(100, _farm.Player.softCurrency);
    }

    /// <summary>The player can also destroy a plant without a reward.</summary>
    [Theory]
    [InlineData(true, 20)]
    [InlineData(false, 0)]
    public void SellingAPlantKeepsItsFruit(bool takeReward, int expectedReward)
    {
        _farm.Player.softCurrency = 0;
        _farm.Player.permanentHarvestMultiplier = 2;
        var entity = _farm.AddCrop("tomato", level: 3, x: 2, y: 2, fruitAmount: 4);

        CropUtils.SellCrop(entity, takeReward);

        Assert.Equal(2 * 4, ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(expectedReward, _farm.Player.softCurrency);
        Assert.Null(_farm[2, 2]);
        Assert.Null(CropUtils.GetCrop("tomato", level: 3));
    }

    [Fact]
    public void ASeedCanBeAcceleratedWithoutGold()
    {
        var seed = _farm.AddCrop("tomato", level: 1);
        _farm.Player.softCurrency = 0;
        CropUtils.AccelerateCrop(seed);
        Assert.Equal(2, seed.crop.data.level);
        Assert.Equal(6, seed.crop.data.fruitAmount);
    }

    [Fact]
    public void AcceleratingAPlantRequiresGoldButCostsNothing()
    {
        const int RequiredGold = 150;
        var plant = _farm.AddCrop("tomato", level: 2, fruitAmount: 1);
        _farm.Player.softCurrency = RequiredGold - 1;
        CropUtils.AccelerateCrop(plant);
        Assert.Equal(1, plant.crop.data.fruitAmount);

        _farm.Player.softCurrency = RequiredGold;
        CropUtils.AccelerateCrop(plant);
        Assert.Equal(6, plant.crop.data.fruitAmount);
        Assert.Equal(RequiredGold, _farm.Player.softCurrency);
    }

    [Fact]
    public void TheTimeUntilAllCropsAreFullIsCalculated()
    {
        Assert.Equal(0, CropUtils.GetLongestRemainingFillTime());

        // Three yields take 10 seconds each. The first is done, and the second has taken 4 seconds so far.
        _farm.AddCrop("tomato", level: 3, x: 0, fruitAmount: 3).crop.data.timer = 4;
        Assert.Equal(30 - (10 + 4), CropUtils.GetLongestRemainingFillTime());

        // The seed needs more time than the other two crops, because the wheat is full.
        _farm.AddCrop("tomato", level: 1, x: 1).crop.data.timer = 12;
        _farm.AddCrop("wheat", level: 4, x: 2, fruitAmount: 15);
        Assert.Equal(30 - 12, CropUtils.GetLongestRemainingFillTime());
    }

    [Fact]
    public void TheFruitCapacityOfAllPlantsOfAKindIsCalculated()
    {
        _farm.AddCrop("tomato", level: 3, x: 0);
        _farm.AddCrop("tomato", level: 1, x: 1);
        _farm.AddCrop("wheat", level: 4, x: 2);

        // The seed will be a plant of level 2.
        Assert.Equal(9 + 6, CropUtils.GetTotalCapacityOnFieldForPlantType("tomato"));
    }

    [Fact]
    public void CropsAreUnlockedByThePlayersLevel()
    {
        _farm.Player.xpLevel = 2;
        Assert.True(CropUtils.IsCropInStock("wheat"));
        Assert.False(CropUtils.IsCropInStock("eggplant"));
        Assert.Equal("eggplant", CropUtils.GetUnlockedCrop(3).id);
        Assert.Null(CropUtils.GetUnlockedCrop(9).id);
    }
}
