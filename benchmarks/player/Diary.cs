using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>What a simulated player has done and met with, and when.</summary>
internal sealed class Diary
{
    /// <summary>An order further away is one to plan for.</summary>
    private const double Soon = 30;

    /// <summary>As many of the last orders say what an order is worth at the time.</summary>
    private const int LastOrders = 20;

    private readonly List<string> _news = [];
    private readonly HashSet<string> _known = [];
    private readonly Queue<int> _rewards = [];
    private int _gold;

    public TimeSpan Played { get; private set; }

    public List<Day> Days { get; } = [new()];

    public int Merges { get; set; }

    public int Land { get; private set; }

    /// <summary>What each challenge of the day that was met has paid, in orders of that time.</summary>
    public List<double> Challenges { get; } = [];

    /// <summary>Whether all that a challenge of the day asks for stood on the farm already, for each challenge.</summary>
    public List<bool> Gifts { get; } = [];

    /// <summary>How many moves it took to make room for each building and pen.</summary>
    public List<int> Moves { get; } = [];

    /// <summary>Time of play until the first order was filled.</summary>
    public TimeSpan? FirstOrder { get; private set; }

    /// <summary>Time of play until each level.</summary>
    public Dictionary<int, TimeSpan> Levels { get; } = new() { [1] = default };

    /// <summary>How the orders and the shop looked in each minute.</summary>
    public List<Minute> Minutes { get; } = [];

    /// <summary>What the player found after each night: how full the fields were in percent, and how much there was to merge.</summary>
    public List<(double Full, int Merges)> Mornings { get; } = [];

    /// <summary>Notes what was bought. Only the first of a kind makes a day worth remembering.</summary>
    public void Add(string bought)
    {
        _news.Add(bought);
        if (_known.Add(bought))
        {
            Days[^1].News.Add(bought);
        }
    }

    public void AddLand()
    {
        Land++;
        Days[^1].News.Add("land");
    }

    public void AddOrder(int reward)
    {
        _rewards.Enqueue(reward);
        if (_rewards.Count > LastOrders)
        {
            _rewards.Dequeue();
        }
    }

    public void AddChallenge(int reward) => Challenges.Add(reward / _rewards.Average());

    /// <summary>Closes the day, with what is left in the purse.</summary>
    public void EndDay()
    {
        Days[^1].Purse = PlayerUtils.game.player.softCurrency;
        Days.Add(new Day());
    }

    /// <summary>What is new since the last time.</summary>
    public string TakeNews()
    {
        var counted = _news.CountBy(static news => news).Select(static news => news.Key + (news.Value > 1 ? $" x{news.Value}" : ""));
        var news = string.Join(", ", counted);
        _news.Clear();
        return news;
    }

    public void Note(TimeSpan time)
    {
        if ((int)Played.TotalMinutes != (int)(Played + time).TotalMinutes)
        {
            Minutes.Add(LookAround());
        }

        Played += time;
        var player = PlayerUtils.game.player;
        Days[^1].Earned += Math.Max(0, player.softCurrency - _gold);
        _gold = player.softCurrency;
        if (player.orders.completedOrders > 0)
        {
            FirstOrder ??= Played;
        }

        for (var level = Levels.Count + 1; level <= player.xpLevel; level++)
        {
            Levels.Add(level, Played);
            _news.Add($"LEVEL {level}{string.Concat(UnlockedAt(level).Select(static id => $" +{id}"))}");
            Days[^1].News.AddRange(UnlockedAt(level));
        }
    }

    /// <summary>Everything that a level brings into the shop.</summary>
    public static IEnumerable<string> UnlockedAt(int level)
    {
        var config = ConfigUtils.config;
        return config.crops.Values.Where(crop => crop.stockLevel[0] == level).Select(static crop => crop.id)
            .Concat(config.buildings.Values.Where(building => building.unlockLevel == level).Select(static building => building.id))
            .Concat(config.animals.Values.Where(animal => animal.unlockLevel == level).Select(static animal => animal.id))
            .Concat(config.decoration.Values.Where(thing => thing.unlockLevel == level).Select(static thing => thing.id));
    }

    /// <summary>What all that the shop sells and the player has never had costs, apart from seeds and land.</summary>
    private int PriceOfWishes()
    {
        var config = ConfigUtils.config;
        return config.buildings.Values.Where(building => BuildingUtils.IsBuildingUnlocked(building.id)).Select(static building => (building.id, building.purchaseCost))
            .Concat(config.animals.Values.Where(animal => AnimalUtils.IsAnimalUnlocked(animal.id)).Select(static animal => (animal.id, animal.purchaseCost)))
            .Concat(config.decoration.Values.Where(thing => DecorationUtils.IsDecorationUnlocked(thing.id)).Select(static thing => (thing.id, thing.purchaseCost)))
            .Where(thing => !_known.Contains(thing.id)).Sum(static thing => thing.purchaseCost);
    }

    private Minute LookAround()
    {
        var perMinute = Days[^1].Earned / Math.Max(1, Played.TotalMinutes);
        var waits = PlayerUtils.game.player.orders.activeOrders.Select(Demand.SecondsToFill).ToArray();
        return new Minute(
            waits.DefaultIfEmpty(0).Min(),
            waits.Count(static wait => wait is > Soon and < Demand.Never),
            waits.Count(static wait => wait == Demand.Never),
            waits.Length,
            PriceOfWishes() > perMinute || PlayerUtils.game.player.softCurrency < perMinute * 3);
    }

    /// <param name="SecondsToNext">Until the first of the open orders can be filled.</param>
    /// <param name="ToPlanFor">Orders that take a while.</param>
    /// <param name="InVain">Orders for what the player cannot make at all.</param>
    /// <param name="HasWish">Whether the gold is spent, or there is something new in the shop that takes more than a minute's earnings.</param>
    public readonly record struct Minute(double SecondsToNext, int ToPlanFor, int InVain, int Open, bool HasWish);
}
