using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class CropTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(1, false, 0, 29, 1, 1, 0, 30)] // exactly the interval is not enough
    [InlineData(1, false, 0, 29, 1.5f, 2, 6, 0)] // a new plant is full, what is over is dropped
    [InlineData(1, true, 0, 29, 1.5f, 3, 9, 0)]
    [InlineData(2, false, 1, 19, 2, 2, 3, 0)]
    [InlineData(2, false, 5, 19, 2, 2, 6, 0)]
    [InlineData(2, false, 1, 3, 2, 2, 1, 5)]
    [InlineData(2, false, 6, 3, 2, 2, 6, 3)] // a full plant stands still
    [InlineData(2, false, 6, 3, 50, 2, 6, 3)]
    public void CropsGrowAndBearFruit(
        int level, bool isBoosted, int fruit, float timer, float time, int newLevel, int newFruit, float newTimer)
    {
        var entity = _farm.AddCrop("tomato", level, fruitAmount: fruit);
        var crop = entity.crop.data;
        crop.timer = timer;
        crop.hasSeedBoost = isBoosted;

        _farm.CreateSystem<CropSystem>().AddTime(entity, time);

        Assert.Equal(newLevel, crop.level);
        Assert.Equal(newFruit, crop.fruitAmount);
        Assert.Equal(newTimer, crop.timer);
    }

    [Fact]
    public void TheTimeBoostAcceleratesCropsButNotTheSeedBoost()
    {
        _farm.Player.permanentTimeBoost = 2;
        _farm.Pool.ReplaceSeedBoost(20);
        var crop = _farm.AddCrop("tomato", level: 1).crop.data;
        var growing = _farm.CreateSystem<CropSystem>();
        var boost = _farm.CreateSystem<SeedBostSystem>();

        _farm.Host.FrameDuration = 0.25;
        while (crop.level == 1)
        {
            _farm.Host.RunFrames();
            growing.Execute();
            boost.Execute();
        }

        // Growing takes 30 seconds, which is 15 seconds of game time with the boost. One more frame is needed, because the interval must be
        // exceeded.
        Assert.Equal(15.25f, Time.GameTime);
        Assert.Equal(4.75f, _farm.Pool.seedBoost.timer);
        Assert.Equal(2, CropUtils.GetDiscoveredLevel("tomato"));

        boost.AddSeedBoostTime(4.75f);
        Assert.False(_farm.Pool.hasSeedBoost);
    }

    [Fact]
    public void ABoughtSeedBoostIsPermanent()
    {
        _farm.Player.hasPermanentSeedBoost = true;
        _farm.Pool.ReplaceSeedBoost(-1);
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
    [InlineData("tomato", 4, "tomato", 4, false)] // the highest level
    public void OnlyEqualPlantsMerge(string id, int level, string otherId, int otherLevel, bool isMergeable)
    {
        var crop = CropUtils.CreateCropData(id, level, hasSeedBoost: false);
        var other = CropUtils.CreateCropData(otherId, otherLevel, hasSeedBoost: false);
        Assert.Equal(isMergeable, CropUtils.IsMergeable(crop, other));
    }

    [Theory]
    [InlineData(1, "wheat", false)]
    [InlineData(1, "wheat", true)] // the permanent boost applies only to seeds that are bought
    [InlineData(2, "tomato", false)] // a pumpkin is larger than the tile
    public void UnidentifiedCropsBecomeASeedAfterTheirHighestLevel(int playerLevel, string id, bool hasDoubleSeeds)
    {
        _farm.Player.xpLevel = playerLevel;
        _farm.Player.hasPermanentSeedBoost = hasDoubleSeeds;
        var entity = CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, new IntVector2(3, 1), CropUtils.CreateUnidentifiedCropData(1), isVisible: true);
        CropUtils.UpgradeCrop(entity, amount: 1);
        Assert.Same(entity, _farm[3, 1]);

        CropUtils.UpgradeCrop(entity, amount: 1);
        var seed = _farm[3, 1]!;
        Assert.True(entity.isDestroy);
        Assert.True(seed.isUnidentifiedSeed);
        Assert.Equal(id, seed.crop.data.id);
        Assert.Equal(1, seed.crop.data.level);
        Assert.False(seed.crop.data.hasSeedBoost);

        CropUtils.UpgradeSeedToPlant(seed);
        Assert.False(seed.isUnidentifiedSeed);
        Assert.Equal(6, seed.crop.data.fruitAmount);
    }

    [Fact]
    public void BuyingASeedCostsItsPriceAndUsesTheSeedBoost()
    {
        _farm.Pool.ReplaceSeedBoost(300);
        CropUtils.BuyCrop("wheat", level: 1, spendCoin: true);
        CropUtils.BuyCrop("tomato", level: 2, spendCoin: true);

        Assert.Equal(70, _farm.Player.softCurrency);
        Assert.True(CropUtils.GetCrop("wheat", level: 1)!.crop.data.hasSeedBoost);
        Assert.False(CropUtils.GetCrop("tomato", level: 2)!.crop.data.hasSeedBoost);
        Assert.Equal(["productpurchasedsmall", "productpurchasedsmall"], _farm.PlayedEffects);
    }

    [Fact]
    public void NothingIsBoughtWithoutGoldOrSpace()
    {
        _farm.Player.softCurrency = 9;
        CropUtils.BuyCrop("tomato", level: 1, spendCoin: true);
        Assert.Equal(0, _farm.Pool.GetGroup(GameMatcher.Crop).Count);

        for (var i = 0; i < 26; i++)
        {
            CropUtils.BuyCrop("tomato", level: 1, spendCoin: false);
        }

        _farm.Player.softCurrency = 100;
        CropUtils.BuyCrop("tomato", level: 1, spendCoin: true);
        Assert.Equal(25, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Equal(100, _farm.Player.softCurrency);
    }

    [Theory]
    [InlineData(true, 120)]
    [InlineData(false, 100)]
    public void SellingAPlantKeepsItsFruit(bool takeReward, int gold)
    {
        _farm.Player.permanentHarvestMultiplier = 2;
        var entity = _farm.AddCrop("tomato", level: 3, 2, 2, fruitAmount: 4);

        CropUtils.SellCrop(entity, takeReward);

        Assert.Equal(8, ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(gold, _farm.Player.softCurrency);
        Assert.Null(_farm[2, 2]);
        Assert.Null(CropUtils.GetCrop("tomato", level: 3));
    }

    [Fact]
    public void AcceleratingAPlantRequiresGoldButCostsNothing()
    {
        var seed = _farm.AddCrop("tomato", level: 1);
        _farm.Player.softCurrency = 0;
        CropUtils.AccelerateCrop(seed);
        Assert.Equal(2, seed.crop.data.level);
        Assert.Equal(6, seed.crop.data.fruitAmount);

        seed.crop.data.fruitAmount = 1;
        _farm.Player.softCurrency = 149;
        CropUtils.AccelerateCrop(seed);
        Assert.Equal(1, seed.crop.data.fruitAmount);

        _farm.Player.softCurrency = 150;
        CropUtils.AccelerateCrop(seed);
        Assert.Equal(6, seed.crop.data.fruitAmount);
        Assert.Equal(150, _farm.Player.softCurrency);
    }

    [Fact]
    public void TheTimeUntilTheFarmIsFullAndItsCapacityAreCalculated()
    {
        Assert.Equal(0, CropUtils.GetLongestRemainingFillTime());

        // Three yields take 10 seconds each. The first is done, and the second has taken 4 seconds so far: 30 - (10 + 4).
        _farm.AddCrop("tomato", level: 3, 0, 0, fruitAmount: 3).crop.data.timer = 4;
        Assert.Equal(16, CropUtils.GetLongestRemainingFillTime());

        _farm.AddCrop("tomato", level: 1, 1, 0).crop.data.timer = 12;
        _farm.AddCrop("wheat", level: 4, 2, 0, fruitAmount: 15);
        Assert.Equal(18, CropUtils.GetLongestRemainingFillTime());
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
