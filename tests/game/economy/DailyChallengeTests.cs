using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class DailyChallengeTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AChallengeStartsAtLevelTwoAndLastsUntilLocalMidnight()
    {
        _farm.Host.Now = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Local);
        var system = _farm.CreateSystem<DailyChallengeSystem>();
        system.Initialize();
        Assert.Null(_farm.Challenges.GetActiveChallenge());

        _farm.Player.xpLevel = 2;
        system.Initialize();
        Assert.Equal(TimeSpan.FromHours(15), _farm.Challenges.GetActiveChallenge()!.GetRemainingTime());
    }

    [Fact]
    public void AChallengeIsRewardedOnceAndReplacedTheNextDay()
    {
        _farm.Host.Now = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Local);
        var events = new List<string>();
        _farm.Challenges.OnDailyChallengeStarted += () => events.Add("started");
        _farm.Challenges.OnDailyChallengeExpired += () => events.Add("expired");
        _farm.Challenges.OnDailyChallengeCompleted += () => events.Add("completed");
        _farm.Player.xpLevel = 2;
        _farm.Player.softCurrency = 0;
        var system = _farm.CreateSystem<DailyChallengeSystem>();

        // Neither a second initialisation nor an update starts another challenge.
        system.Initialize();
        system.Initialize();
        system.Execute();

        // The challenge cannot be completed without the wheat.
        var challenge = _farm.Challenges.GetActiveChallenge()!;
        challenge.orders = [new() { type = "tomato", level = 3 }, new() { type = "wheat", level = 2 }];
        _farm.AddCrop("tomato", level: 3, x: 0);
        _farm.AddCrop("tomato", level: 3, x: 1);
        _farm.Challenges.CompleteChallenge();
        Assert.True(_farm.Challenges.IsChallengeActive());

        _farm.AddCrop("wheat", level: 2, x: 2);
        _farm.Challenges.CompleteChallenge();
        _farm.Challenges.CompleteChallenge();

        // A plant is worth four seeds on level 3, and two seeds on level 2. A seed costs 10 gold. The values are multiplied by 1.5 and
        // 0.33, and rounded down.
        Assert.Equal(60 + 6, _farm.Player.softCurrency);

        // A challenge with two orders is worth 25 experience points.
        Assert.Equal(25ul, _farm.Player.xpAfterCurrentLevel);

        // One of the two tomato plants is left.
        Assert.NotNull(CropUtils.GetCrop("tomato", level: 3));
        Assert.Null(CropUtils.GetCrop("wheat", level: 2));

        _farm.Host.Now = new DateTime(2026, 3, 3, 0, 0, 0, DateTimeKind.Local);
        system.Execute();
        system.Execute();
        Assert.True(_farm.Challenges.IsChallengeActive());
        Assert.Equal(["started", "completed", "expired", "started"], events);
    }

    [Fact]
    public void CorrectingTheClockStartsTheChallengeOfToday()
    {
        _farm.Player.xpLevel = 2;
        var system = _farm.CreateSystem<DailyChallengeSystem>();
        var today = Nexo.Clock.Now.Date;
        _farm.Host.Now += TimeSpan.FromDays(365);
        system.Initialize();
        _farm.Challenges.GetActiveChallenge()!.isCompleted = true;

        _farm.Host.Now -= TimeSpan.FromDays(365);
        system.Execute();
        Assert.Equal(today, _farm.Challenges.GetActiveChallenge()!.startDate);
        Assert.True(_farm.Challenges.IsChallengeActive());
    }

    [Fact]
    public void AnOldChallengeExpiresOnceEvenIfNoNewOneStarts()
    {
        var expiredCount = 0;
        _farm.Challenges.OnDailyChallengeExpired += () => expiredCount++;

        // The default end date is long past.
        _farm.Player.dailyChallenge = new DailyChallenge { orders = [] };
        var system = _farm.CreateSystem<DailyChallengeSystem>();
        system.Execute();
        system.Execute();
        Assert.Equal(1, expiredCount);
    }

    [Fact]
    public void MergingTheRequestedPlantsMakesTheChallengeIncompleteAgain()
    {
        _farm.Player.dailyChallenge = new DailyChallenge { orders = [new() { type = "tomato", level = 2 }] };
        var target = _farm.AddCrop("tomato", level: 2);
        var dropped = _farm.AddCrop("tomato", level: 2, x: 1);
        UiUtils.UpdateDailyChallengeButton();
        Assert.True(IsShownAsComplete());

        var system = _farm.CreateSystem<MergeSystem>();
        system.Initialize();
        dropped.AddMerge(target);
        system.Execute();
        Assert.False(IsShownAsComplete());

        static bool IsShownAsComplete() => UiUtils.uiContext.GetValue<bool>("dailychallenge.button.sellTextEnabled");
    }

    /// <summary>At level 2, a challenge has one or two orders. From level 3 on, it has three orders.</summary>
    /// <param name="cropLevel">The level of all plants in the orders, according to the balance data of the tests.</param>
    [Theory]
    [InlineData(1, 1, new[] { "tomato" }, 2)]
    [InlineData(2, 2, new[] { "tomato", "wheat" }, 3)]
    [InlineData(3, 3, new[] { "tomato", "wheat", "eggplant" }, 1)]
    [InlineData(9, 3, new[] { "tomato", "wheat", "eggplant" }, 1)]
    public void ChallengesBecomeHarderWithThePlayersLevel(int playerLevel, int maxOrderCount, string[] expectedCrops, int cropLevel)
    {
        _farm.Player.xpLevel = playerLevel;
        var challenges = Enumerable.Range(0, 200).Select(static _ => DailyChallengeUtils.CreateDailyChallenge().orders).ToList();

        Assert.Equal(maxOrderCount, challenges.Max(static orders => orders.Count));
        Assert.All(challenges, static orders => Assert.Distinct(orders.Select(static order => order.type)));

        var allOrders = challenges.SelectMany(static orders => orders).ToList();
        Assert.Equal(expectedCrops.Order(), allOrders.Select(static order => order.type).Distinct().Order());
        Assert.All(allOrders, order => Assert.Equal(cropLevel, order.level));
    }

    [Fact]
    public void TheWeightsDetermineTheCropsOfAChallenge()
    {
        // The weights determine how often each crop is chosen, starting with the newest one. The second newest crop is wheat.
        _farm.Player.xpLevel = 3;
        _farm.Config.dailyChallenges.cropWeights = [0, 1, 0];
        Assert.Equal("wheat", Assert.Single(DailyChallengeUtils.CreateDailyChallenge().orders).type);

        // Without any weight, the challenge requires tomatoes.
        _farm.Config.dailyChallenges.cropWeights = [0, 0, 0];
        Assert.Equal("tomato", Assert.Single(DailyChallengeUtils.CreateDailyChallenge().orders).type);
    }
}
