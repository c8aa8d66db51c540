using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how the player's experience, levels and bonuses are calculated.</summary>
public sealed class PlayerTests : IDisposable
{
    private readonly RunningFarm _farm = new(static config =>
    {
        config.orders.xpForNextLevel = [10, 10, 20, 35, 12.5f, 13.5f];
        config.dailyChallenges.dailyChallengesStartLevel = 3;
    });

    public void Dispose() => _farm.Dispose();

    /// <summary>The player needs 10 points to complete the first level, and 20 points to complete the second one.</summary>
    [Fact]
    public void ExperienceCanRaiseSeveralLevelsAtOnce()
    {
        _farm.Player.xpLevel = 1;
        _farm.Player.xpAfterCurrentLevel = 9;
        _farm.Audio.PlayedEffects.Clear();
        PlayerUtils.AddXp(25);
        Assert.Equal(3, _farm.Player.xpLevel);
        Assert.Equal(9ul + 25 - 10 - 20, _farm.Player.xpAfterCurrentLevel);
        Assert.Equal(["levelup", "levelup"], _farm.Audio.PlayedEffects);
    }

    [Fact]
    public void TheFirstDailyChallengeAppearsOnLevelThree()
    {
        _farm.Player.xpLevel = 2;
        Assert.Null(_farm.Player.dailyChallenge);

        PlayerUtils.LevelUp();
        Assert.NotNull(_farm.Player.dailyChallenge);
    }

    /// <summary>
    /// Level 4 requires 12.5 points, and level 5 requires 13.5 points. All later levels require as much as the last configured one.
    /// </summary>
    [Theory]
    [InlineData(3, 35)]
    [InlineData(4, 12)]
    [InlineData(5, 14)]
    [InlineData(60, 14)]
    public void RequiredExperienceIsRoundedHalfToEven(int level, ulong expectedExperience)
    {
        _farm.Player.xpLevel = level;
        Assert.Equal(expectedExperience, PlayerUtils.xpForNextLevel());
    }

    /// <summary>The factor grows with the square of the level.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(5, 7)]
    [InlineData(12, 47)]
    [InlineData(15, 75)]
    [InlineData(20, 139)]
    [InlineData(50, 924)]
    public void TheLevelBonusIsAMultipleOfTheTomatoSeedPrice(int level, int expectedFactor)
    {
        _farm.Player.xpLevel = level;
        var seedPrice = _farm.Config.crops["tomato"].purchaseCost[0];
        Assert.Equal(seedPrice * expectedFactor, PlayerUtils.CalculateLevelUpBonusForLevel());
    }

    [Theory]
    [InlineData(0, "tomato", 0)] // If no crop is unlocked, the tomato is used.
    [InlineData(2, "wheat", 2)]
    [InlineData(9, "pumpkin", 4)]
    public void TheLastUnlockedCropIsTheMostAdvancedOne(int playerLevel, string expectedLastCrop, int expectedCropCount)
    {
        _farm.Player.xpLevel = playerLevel;
        Assert.Equal(expectedLastCrop, PlayerUtils.getLastUnlockedItemType());
        Assert.Equal(expectedCropCount, PlayerUtils.getUnlockedItemTypes().Length);
    }

    /// <summary>The old boost doubled the harvest, but its multiplier was not stored.</summary>
    [Theory]
    [InlineData(true, 1, 2)]
    [InlineData(true, 4, 4)]
    [InlineData(false, 1, 1)]
    public void OwnersOfTheOldHarvestBoostGetItsMultiplier(bool hasBoost, int storedMultiplier, int expectedMultiplier)
    {
        _farm.Player.hasPermanentHarvestBoost = hasBoost;
        _farm.Player.permanentHarvestMultiplier = storedMultiplier;
        PlayerUtils.MigratePermanentHarvestBoost();
        Assert.Equal(expectedMultiplier, _farm.Player.permanentHarvestMultiplier);
    }
}
