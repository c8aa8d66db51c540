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

    [Fact]
    public void ExperienceCanRaiseSeveralLevelsAtOnce()
    {
        _farm.Player.xpLevel = 1;
        _farm.Player.xpAfterCurrentLevel = 9;
        _farm.Audio.PlayedEffects.Clear();
        PlayerUtils.AddXp(25);
        Assert.Equal(3, _farm.Player.xpLevel);
        Assert.Equal(4ul, _farm.Player.xpAfterCurrentLevel);
        Assert.Equal(["levelup", "levelup"], _farm.Audio.PlayedEffects);
        Assert.NotNull(_farm.Player.dailyChallenge);
    }

    [Theory]
    [InlineData(3, 35)]
    [InlineData(4, 12)]
    [InlineData(5, 14)]
    [InlineData(60, 14)]
    public void RequiredExperienceIsRoundedHalfToEven(int level, ulong needed)
    {
        _farm.Player.xpLevel = level;
        Assert.Equal(needed, PlayerUtils.xpForNextLevel());
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(5, 7)]
    [InlineData(12, 47)]
    [InlineData(15, 75)]
    [InlineData(20, 139)]
    [InlineData(50, 924)]
    public void TheLevelBonusIsAMultipleOfTheTomatoSeedPrice(int level, int factor)
    {
        _farm.Player.xpLevel = level;
        Assert.Equal(10 * factor, PlayerUtils.CalculateLevelUpBonusForLevel());
    }

    [Theory]
    [InlineData(0, "tomato", 0)]
    [InlineData(2, "wheat", 2)]
    [InlineData(9, "pumpkin", 4)]
    public void TheLastUnlockedCropIsTheMostAdvancedOne(int level, string last, int unlocked)
    {
        _farm.Player.xpLevel = level;
        Assert.Equal(last, PlayerUtils.getLastUnlockedItemType());
        Assert.Equal(unlocked, PlayerUtils.getUnlockedItemTypes().Length);
    }

    [Theory]
    [InlineData(true, 1, 2)]
    [InlineData(true, 4, 4)]
    [InlineData(false, 1, 1)]
    public void OwnersOfTheOldHarvestBoostGetItsMultiplier(bool owned, int multiplier, int expected)
    {
        _farm.Player.hasPermanentHarvestBoost = owned;
        _farm.Player.permanentHarvestMultiplier = multiplier;
        PlayerUtils.MigratePermanentHarvestBoost();
        Assert.Equal(expected, _farm.Player.permanentHarvestMultiplier);
    }
}
