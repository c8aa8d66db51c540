using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class DailyChallengeTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void AChallengeLastsUntilLocalMidnightAndIsRewardedOnce()
    {
        _farm.Host.Now = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Local);
        var events = new List<string>();
        _farm.Challenges.OnDailyChallengeStarted += () => events.Add("started");
        _farm.Challenges.OnDailyChallengeExpired += () => events.Add("expired");
        _farm.Challenges.OnDailyChallengeCompleted += () => events.Add("completed");
        var system = _farm.CreateSystem<DailyChallengeSystem>();
        system.Initialize();
        Assert.Null(_farm.Challenges.GetActiveChallenge());

        _farm.Player.xpLevel = 2;
        system.Initialize();
        system.Initialize();
        system.Execute();
        var first = _farm.Challenges.GetActiveChallenge()!;
        Assert.Equal(TimeSpan.FromHours(15), first.GetRemainingTime());

        first.orders = [new() { type = "tomato", level = 3 }, new() { type = "wheat", level = 2 }];
        _farm.AddCrop("tomato", level: 3, 0, 0);
        _farm.AddCrop("tomato", level: 3, 1, 0);
        _farm.Challenges.CompleteChallenge();
        Assert.True(_farm.Challenges.IsChallengeActive());

        _farm.AddCrop("wheat", level: 2, 2, 0);
        _farm.Challenges.CompleteChallenge();
        _farm.Challenges.CompleteChallenge();

        // The rewards are 1.5 * 4 * 10 and 0.33 * 2 * 10, rounded down.
        Assert.Equal(166, _farm.Player.softCurrency);
        Assert.Equal(25ul, _farm.Player.xpAfterCurrentLevel);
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
        var expired = 0;
        _farm.Challenges.OnDailyChallengeExpired += () => expired++;
        _farm.Player.dailyChallenge = new DailyChallenge { orders = [] };
        var system = _farm.CreateSystem<DailyChallengeSystem>();
        system.Execute();
        system.Execute();
        Assert.Equal(1, expired);
    }

    // Crop weights are 1, 5 and 10, starting from the newest crop. The number of crops is one, one or two, or three. Crop levels are 2, 3
    // and none.
    [Theory]
    [InlineData(1, 1, new[] { "tomato" }, 2)]
    [InlineData(2, 2, new[] { "tomato", "wheat" }, 3)]
    [InlineData(3, 3, new[] { "tomato", "wheat", "eggplant" }, 1)]
    [InlineData(9, 3, new[] { "tomato", "wheat", "eggplant" }, 1)]
    public void ChallengesBecomeHarderWithThePlayersLevel(int playerLevel, int maxOrders, string[] crops, int cropLevel)
    {
        _farm.Player.xpLevel = playerLevel;
        var challenges = Enumerable.Range(0, 200).Select(_ => DailyChallengeUtils.CreateDailyChallenge().orders).ToList();

        Assert.Equal(maxOrders, challenges.Max(orders => orders.Count));
        Assert.All(challenges, orders => Assert.Equal(orders.Count, orders.DistinctBy(order => order.type).Count()));
        Assert.Equal(crops.Order(), challenges.SelectMany(orders => orders).Select(order => order.type).Distinct().Order());
        Assert.All(challenges.SelectMany(orders => orders), order => Assert.Equal(cropLevel, order.level));
    }

    [Fact]
    public void AChallengeContainsOnlyAvailableCrops()
    {
        _farm.Player.xpLevel = 3;
        _farm.Config.dailyChallenges.cropWeights = [0, 1, 0];
        Assert.Equal("wheat", Assert.Single(DailyChallengeUtils.CreateDailyChallenge().orders).type);

        _farm.Config.dailyChallenges.cropWeights = [0, 0, 0];
        Assert.Equal("tomato", Assert.Single(DailyChallengeUtils.CreateDailyChallenge().orders).type);
    }
}
