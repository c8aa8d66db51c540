using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class OrderBalanceTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public OrderBalanceTests()
    {
        // The required amount grows exponentially at first, then logarithmically, and finally linearly.
        var curve = _farm.Config.orders;
        curve.expoA = 2;
        curve.expoB = 1.1f;
        curve.expoM = 1;
        curve.logA = 4;
        curve.logB = 1;
        curve.linM = 0.5f;
        curve.linB = 3;
        var tomato = _farm.Config.products["tomato"];
        tomato.capacityModifier = 1.5f;
        tomato.periodCoefficient = 10;
        tomato.amplitudeCoefficient = 3;
    }

    public void Dispose() => _farm.Dispose();

    /// <remarks>The value of the curve is rounded, multiplied by 1.5, and rounded again.</remarks>
    [Theory]
    [InlineData(1, false, 3)] // 2 + 1.1 - 1 = 2.1
    [InlineData(15, false, 8)] // 2 + 4.18 - 1 = 5.18, and 5 * 1.5 = 7.5 is rounded to the even number
    [InlineData(20, false, 12)] // 2 + 6.73 - 1 = 7.73
    [InlineData(21, false, 14)] // 4 ln 1 + 1 + 8 = 9, and 9 * 1.5 = 13.5 is rounded to the even number
    [InlineData(30, false, 27)] // 4 ln 10 + 9 = 18.21
    [InlineData(63, false, 36)] // 4 ln 43 + 9 = 24.04
    [InlineData(64, false, 38)] // 0.5 + 24 + 3 + 10 sin 192° = 25.42
    [InlineData(5000, false, 3730)] // 2468.5 + 24 + 3 + 10 sin 240° = 2486.84
    [InlineData(-10, false, 2)] // before the start of the curve: 2 + 0.39 - 1 = 1.39
    [InlineData(10, true, 6)] // 2 + 2.59 - 1 = 3.59
    [InlineData(15, true, 16)] // 4 ln 5 + 1 + 4 = 11.44, and 11 * 1.5 = 16.5 is rounded to the even number
    public void RequiredAmountsFollowTheCurve(int orderNumber, bool isVariant, int amount)
    {
        SetTestVariant(isVariant);
        _farm.Config.products["tomato"].unlockForOrdersAtOrderNumber = 7;
        _farm.Player.orders.lastGivenOrderId = 6 + orderNumber;
        Assert.Equal(amount, OrderBalance.GetRequirementItemAmount("tomato"));
    }

    [Theory]
    [InlineData(5, 1)] // Two units of wheat are too few for the recipe, but an order contains at least one bread.
    [InlineData(24, 2)] // Eight units of wheat are enough for the recipe twice.
    public void TheAmountOfAProcessedProductDependsOnItsIngredients(int orderId, int expectedBreadAmount)
    {
        _farm.Player.orders.lastGivenOrderId = orderId;
        Assert.Equal(expectedBreadAmount, OrderBalance.GetRequirementItemAmount("bread"));
        Assert.Equal(1, OrderBalance.GetRequirementItemAmount("egg"));
        Assert.True(TutorialController.context.HasTrigger("received_first_order_for_bread"));
    }

    /// <summary>Three tomatoes are worth 7.5 gold. The tested variant multiplies the gold of the first 24 orders by 2.5.</summary>
    [Theory]
    [InlineData(false, 3, 8)]
    [InlineData(true, 24, 19)]
    [InlineData(true, 25, 8)]
    public void GoldIsRoundedUp(bool isVariant, int orderId, int expectedGold)
    {
        SetTestVariant(isVariant);
        _farm.Player.orders.lastGivenOrderId = orderId;
        Assert.Equal(expectedGold, OrderBalance.GetRewardGold("tomato", itemCount: 3));
    }

    /// <summary>The table contains 2.5, 3.5 and 10 points, for the levels 1 to 3. Halves are rounded to the even number.</summary>
    [Theory]
    [InlineData(0, 2)]
    [InlineData(1, 2)]
    [InlineData(2, 4)]
    [InlineData(50, 10)]
    public void ExperienceGrowsWithTheLevelUpToTheLastTableEntry(int level, ulong expectedExperience)
    {
        _farm.Player.xpLevel = level;
        Assert.Equal(expectedExperience, OrderBalance.GetRewardXp());
    }

    /// <summary>Later, the cooldown depends on the number of open orders. Developers never have to wait for long.</summary>
    [Theory]
    [InlineData(8, 2, false, 10)] // Order 8 is the first that can contain eggplants.
    [InlineData(9, 2, false, 60)]
    [InlineData(9, 10, false, 120)]
    [InlineData(9, 10, true, 10)]
    public void TheFirstOrdersHaveAShortCooldown(int orderId, int openOrderCount, bool isDebugging, int expectedSeconds)
    {
        Main.DEBUG_MODE = isDebugging;
        _farm.Player.orders.lastGivenOrderId = orderId;
        Assert.Equal(TimeSpan.FromSeconds(expectedSeconds), OrderBalance.GetCooldownForActiveOrdersCount(openOrderCount));
    }

    private static void SetTestVariant(bool isVariant) =>
        GameServices.GetDB().SetString("abtestvariantkey", isVariant ? "early_game_progression" : "other", flush: false);
}
