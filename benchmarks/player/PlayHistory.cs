using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Records what a simulated player does and experiences.</summary>
internal sealed class PlayHistory
{
    /// <summary>The maximum time in seconds that an order can take to complete without requiring the player to plan ahead.</summary>
    private const double MaxSecondsWithoutPlanning = 30;

    /// <summary>
    /// The number of recent orders from which the average reward is calculated. The rewards of daily challenges are compared with this
    /// average.
    /// </summary>
    private const int RecentOrderCount = 20;

    private readonly List<string> _unreportedEvents = [];
    private readonly HashSet<string> _boughtItems = [];
    private readonly Queue<int> _recentRewards = [];
    private int _previousGold;

    public TimeSpan PlayTime { get; private set; }

    public List<DayRecord> Days { get; } = [new()];

    public int MergeCount { get; set; }

    public int BoughtTileCount { get; private set; }

    /// <summary>The reward of each completed daily challenge, as a multiple of the average reward of an order at that time.</summary>
    public List<double> ChallengeRewards { get; } = [];

    /// <summary>
    /// Contains a value for each daily challenge: whether the farm already had everything that was required when the challenge appeared.
    /// </summary>
    public List<bool> ChallengesReadyAtStart { get; } = [];

    /// <summary>For each building and pen, the number of items that had to be moved to make space for it.</summary>
    public List<int> MovesPerBuilding { get; } = [];

    /// <summary>The play time until the first order was completed, or null if none has been.</summary>
    public TimeSpan? TimeOfFirstOrder { get; private set; }

    /// <summary>The play time until each level was reached.</summary>
    public Dictionary<int, TimeSpan> TimesOfLevels { get; } = new() { [1] = default };

    /// <summary>The state of the orders and the shop in each minute of play.</summary>
    public List<MinuteRecord> Minutes { get; } = [];

    /// <summary>
    /// Contains a value for each morning: the percentage of plants that had reached their maximum amount of fruit, and the number of
    /// merges during the first visit. The number is at least 1 if a merge was possible.
    /// </summary>
    public List<(double PercentFull, int MergeCount)> Mornings { get; } = [];

    /// <summary>
    /// Records a purchase. If the player has never bought this item before, it is also added to <see cref="DayRecord.News"/>.
    /// </summary>
    public void AddPurchase(string item)
    {
        _unreportedEvents.Add(item);
        if (_boughtItems.Add(item))
        {
            Days[^1].News.Add(item);
        }
    }

    public void AddLand()
    {
        BoughtTileCount++;
        Days[^1].News.Add("land");
    }

    /// <summary>Records the reward of a completed order.</summary>
    public void AddOrder(int reward)
    {
        _recentRewards.Enqueue(reward);
        if (_recentRewards.Count > RecentOrderCount)
        {
            _recentRewards.Dequeue();
        }
    }

    /// <summary>Records the reward of a completed daily challenge.</summary>
    public void AddChallenge(int reward) => ChallengeRewards.Add(reward / _recentRewards.Average());

    /// <summary>Ends the current day: records the player's gold and starts the record of the next day.</summary>
    public void EndDay()
    {
        Days[^1].Gold = PlayerUtils.game.player.softCurrency;
        Days.Add(new DayRecord());
    }

    /// <summary>
    /// Returns a description of everything that the player has bought, unlocked or reached since the last call, except for land.
    /// </summary>
    public string TakeNews()
    {
        var descriptions = _unreportedEvents.CountBy(static item => item)
            .Select(static item => item.Value > 1 ? $"{item.Key} x{item.Value}" : item.Key);
        var news = string.Join(", ", descriptions);
        _unreportedEvents.Clear();
        return news;
    }

    /// <summary>Records the play time, the earned gold and new levels after an action.</summary>
    /// <param name="duration">The duration of the action.</param>
    public void RecordProgress(TimeSpan duration)
    {
        var isNewMinute = (int)PlayTime.TotalMinutes != (int)(PlayTime + duration).TotalMinutes;
        if (isNewMinute)
        {
            Minutes.Add(CreateMinute());
        }

        PlayTime += duration;
        var player = PlayerUtils.game.player;
        Days[^1].EarnedGold += Math.Max(0, player.softCurrency - _previousGold);
        _previousGold = player.softCurrency;
        if (player.orders.completedOrders > 0)
        {
            TimeOfFirstOrder ??= PlayTime;
        }

        for (var level = TimesOfLevels.Count + 1; level <= player.xpLevel; level++)
        {
            var unlockedItems = GetUnlockedItems(level).ToArray();
            TimesOfLevels.Add(level, PlayTime);
            _unreportedEvents.Add($"LEVEL {level}{string.Concat(unlockedItems.Select(static id => $" +{id}"))}");
            Days[^1].News.AddRange(unlockedItems);
        }
    }

    /// <summary>Returns the IDs of all items that a level unlocks in the shop.</summary>
    public static IEnumerable<string> GetUnlockedItems(int level)
    {
        var config = ConfigUtils.config;
        var crops = config.crops.Values.Where(crop => crop.stockLevel[0] == level).Select(static crop => crop.id);
        var buildings = config.buildings.Values.Where(building => building.unlockLevel == level).Select(static building => building.id);
        var animals = config.animals.Values.Where(animal => animal.unlockLevel == level).Select(static animal => animal.id);
        var decorations = config.decoration.Values.Where(decoration => decoration.unlockLevel == level)
            .Select(static decoration => decoration.id);
        return [.. crops, .. buildings, .. animals, .. decorations];
    }

    /// <summary>Returns the total price of all items that are unlocked but were never bought, except for seeds and land.</summary>
    private int GetPriceOfNewItems()
    {
        var config = ConfigUtils.config;
        var buildings = config.buildings.Values.Where(building => BuildingUtils.IsBuildingUnlocked(building.id))
            .Select(static building => (Id: building.id, Price: building.purchaseCost));
        var animals = config.animals.Values.Where(animal => AnimalUtils.IsAnimalUnlocked(animal.id))
            .Select(static animal => (Id: animal.id, Price: animal.purchaseCost));
        var decorations = config.decoration.Values.Where(decoration => DecorationUtils.IsDecorationUnlocked(decoration.id))
            .Select(static decoration => (Id: decoration.id, Price: decoration.purchaseCost));
        return buildings.Concat(animals).Concat(decorations).Where(item => !_boughtItems.Contains(item.Id)).Sum(static item => item.Price);
    }

    private MinuteRecord CreateMinute()
    {
        var gold = PlayerUtils.game.player.softCurrency;
        var earningsPerMinute = Days[^1].EarnedGold / Math.Max(1, PlayTime.TotalMinutes);
        var waitingTimes = PlayerUtils.game.player.orders.activeOrders.Select(OrderDemand.GetCompletionSeconds).ToArray();
        return new MinuteRecord(
            SecondsToNext: waitingTimes.DefaultIfEmpty(0).Min(),
            OrdersToPlanFor: waitingTimes.Count(static seconds => seconds is > MaxSecondsWithoutPlanning and < OrderDemand.Never),
            ImpossibleOrderCount: waitingTimes.Count(static seconds => seconds == OrderDemand.Never),
            HasSavingsGoal: GetPriceOfNewItems() > earningsPerMinute || gold < earningsPerMinute * 3);
    }

    /// <param name="SecondsToNext">The time until the first open order can be completed.</param>
    /// <param name="OrdersToPlanFor">The number of orders that can be completed, but not soon.</param>
    /// <param name="ImpossibleOrderCount">The number of orders for products that the player cannot make yet.</param>
    /// <param name="HasSavingsGoal">
    /// Whether the player is short of gold, or the shop has new items that cost more than a minute's earnings.
    /// </param>
    public readonly record struct MinuteRecord(double SecondsToNext, int OrdersToPlanFor, int ImpossibleOrderCount, bool HasSavingsGoal);
}
