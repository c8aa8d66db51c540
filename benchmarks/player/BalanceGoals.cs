/*
 * Compares a recorded PlayHistory, and in some checks only the balance data, with fixed thresholds
 * and returns a readable GoalResult for each goal. The public methods are iterators, so a check
 * only runs when its result is enumerated. The private checks either compare a number with a
 * threshold or collect the exceptions, which CreateResult turns into a verdict. The history must
 * contain minutes, and for the two months also mornings, buildings, challenges and at least 44
 * days, because averages of empty sequences and missing days throw exceptions.
 */
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Checks the recorded play of a simulated player against the design goals of the game's balance.</summary>
internal static class BalanceGoals
{
    private const int LastLevelWithNovelty = 11;
    /// <summary>
    /// Up to this day, a single day without anything new misses the goal. Later days are judged
    /// less strictly.
    /// </summary>
    private const int DaysWithNovelty = 30;
    private static readonly TimeSpan Hour = TimeSpan.FromHours(1);

    /// <summary>
    /// Checks the goals that apply to every player. Returns each goal, the measured result, and whether the goal is reached.
    /// </summary>
    public static IEnumerable<GoalResult> Check(PlayHistory history)
    {
        yield return CheckTime("the first order is completed within 2 minutes", history.TimeOfFirstOrder, maxMinutes: 2);
        yield return CheckTime("level 2 is reached within 4 minutes", GetTimeOfLevel(history, 2), maxMinutes: 4);
        yield return CheckTime("level 5 is reached within half an hour", GetTimeOfLevel(history, 5), maxMinutes: 30);
        yield return CheckUnlockedItems();
        yield return CheckWaitingTimes(history);
        // The average of 100 and 0 is a percentage: if three of four minutes have such an order,
        // the result is 75.
        var percentWithPlans = history.Minutes.Average(static minute => minute.OrdersToPlanFor > 0 ? 100.0 : 0);
        yield return new GoalResult("an order is worth planning for", $"{percentWithPlans:F0} % of the time", percentWithPlans >= 50);
        var impossibleOrders = history.Minutes.Average(static minute => minute.ImpossibleOrderCount);
        yield return new GoalResult(
            "few customers order what the farm cannot make", $"{impossibleOrders:F1} on average", impossibleOrders < 1);
    }

    /// <summary>Checks whether the first hour regularly offers something new.</summary>
    public static IEnumerable<GoalResult> CheckFirstHour(PlayHistory history)
    {
        // The end of the hour is appended so that the time after the last novelty counts as a
        // pause too. Novelties after 4, 12 and 25 minutes give pauses of 8, 13 and 35 minutes, so
        // the result is 35. The levels have to be enumerated in the order of their times, and at
        // least one must qualify, because Max fails without a pair.
        var timesOfNovelty = history.TimesOfLevels
            .Where(static level => level.Value < Hour && PlayHistory.GetUnlockedItems(level.Key).Any())
            .Select(static level => level.Value)
            .Append(Hour)
            .ToArray();
        var longestPause = timesOfNovelty.Zip(timesOfNovelty.Skip(1), static (from, to) => to - from).Max().TotalMinutes;
        yield return new GoalResult(
            "the shop has something new at least every ten minutes", $"at most {longestPause:F1} min", longestPause <= 10);
        // Relies on the history having one entry per minute of play, so that 60 entries are the
        // first hour.
        var minutesOfFirstHour = history.Minutes.Take((int)Hour.TotalMinutes);
        var percentWithSavingsGoal = minutesOfFirstHour.Average(static minute => minute.HasSavingsGoal ? 100.0 : 0);
        yield return new GoalResult(
            "there is always something to save for", $"{percentWithSavingsGoal:F0} % of the time", percentWithSavingsGoal >= 80);
    }

    /// <summary>Checks whether the game remains interesting for two months.</summary>
    public static IEnumerable<GoalResult> CheckFirstTwoMonths(PlayHistory history)
    {
        yield return CheckMorningVisits(history);
        yield return CheckDailyNovelty(history);
        yield return CheckLastPlant(history);
        yield return CheckPlantEarnings();
        yield return CheckSavedGold(history);
        yield return CheckChallenges(history);
        // Takes the value at nine tenths of the sorted rewards, such as index 54 of 60, so that a
        // few very high rewards don't decide the result. Without any rewards, it is 0.
        var highReward = history.ChallengeRewards.Order().ElementAtOrDefault(history.ChallengeRewards.Count * 9 / 10);
        yield return new GoalResult(
            "the daily challenge does not make everything else pointless",
            $"its reward equals that of {highReward:F1} orders or less, nine times out of ten",
            highReward <= 30);
        var percentWithFewMoves = history.MovesPerBuilding.Average(static moves => moves <= 3 ? 100.0 : 0);
        yield return new GoalResult(
            "there is space for a building after at most three moves",
            $"{percentWithFewMoves:F0} % of {history.MovesPerBuilding.Count}",
            percentWithFewMoves >= 90);
    }

    /// <summary>
    /// Returns null if the player never reached the level, which CheckTime reports as "never".
    /// </summary>
    private static TimeSpan? GetTimeOfLevel(PlayHistory history, int level) =>
        history.TimesOfLevels.TryGetValue(level, out var time) ? time : null;

    private static GoalResult CheckUnlockedItems()
    {
        // The second argument is a count, not an end: ten numbers from 2 are the levels 2 to 11.
        var levelsWithoutNovelty = Enumerable.Range(2, LastLevelWithNovelty - 1)
            .Where(static level => !PlayHistory.GetUnlockedItems(level).Any())
            .ToArray();
        return CreateResult("each of the first levels unlocks something new", levelsWithoutNovelty);
    }

    private static GoalResult CheckWaitingTimes(PlayHistory history)
    {
        var waitingTimes = history.Minutes.Select(static minute => minute.SecondsToNext).Order().ToArray();
        var usualTime = waitingTimes[waitingTimes.Length * 9 / 10];
        // Skips one of the longest times per 1000 minutes. Of 1000 sorted values, this takes the
        // second longest, and of fewer than 1000 the longest. The usual time above is at index 900
        // of 1000.
        var longestTime = waitingTimes[^(1 + (waitingTimes.Length / 1000))];
        return new GoalResult(
            "an order can be completed soon",
            $"within {usualTime:F0} s in 90 % of the time, and within {longestTime:F0} s in 99.9 %",
            usualTime <= 120 && longestTime <= 600);
    }

    private static GoalResult CheckMorningVisits(PlayHistory history)
    {
        var percentFull = history.Mornings.Average(static morning => morning.PercentFull);
        // The minimum makes a single morning without a merge miss the goal, while the fill level
        // only has to be high on average.
        var minMergeCount = history.Mornings.Min(static morning => morning.MergeCount);
        return new GoalResult(
            "after a night, the plants are full and something can be merged",
            $"{percentFull:F0} % full, at least {minMergeCount} merges",
            percentFull > 95 && minMergeCount > 0);
    }

    /// <summary>
    /// Checks that each day of the first month brings something new, and that later there are never more than two days in a row without
    /// anything new.
    /// </summary>
    private static GoalResult CheckDailyNovelty(PlayHistory history)
    {
        const int MaxDaysWithoutNovelty = 2;
        var boringDays = new List<int>();
        var daysWithoutNovelty = 0;
        // Days are numbered from 1, so the entry of a day is at index day - 1.
        for (var day = 1; day < history.Days.Count; day++)
        {
            var hasNovelty = history.Days[day - 1].News.Count > 0;
            daysWithoutNovelty = hasNovelty ? 0 : daysWithoutNovelty + 1;
            // The count continues across the end of the first month. If days 30, 31 and 32 bring
            // nothing new, the counts are 1, 2 and 3: day 30 is listed because none is allowed
            // yet, day 31 is not, and day 32 is because it exceeds two.
            var allowedDaysWithoutNovelty = day <= DaysWithNovelty ? 0 : MaxDaysWithoutNovelty;
            if (daysWithoutNovelty > allowedDaysWithoutNovelty)
            {
                boringDays.Add(day);
            }
        }

        return CreateResult("the days bring something new", boringDays);
    }

    private static GoalResult CheckLastPlant(PlayHistory history)
    {
        var lastPlant = ConfigUtils.config.crops.Keys.Last();
        // FindIndex returns -1 if the plant was never unlocked. This becomes day 0, which misses
        // the goal like any day before the third week.
        var day = history.Days.FindIndex(day => day.News.Contains(lastPlant)) + 1;
        return new GoalResult("the last plant is unlocked in the third week or later", $"day {day}", day > 14);
    }

    /// <summary>
    /// Checks that each new plant earns significantly more in half an hour than the previous one, after deducting its price.
    /// </summary>
    private static GoalResult CheckPlantEarnings()
    {
        const double MinIncrease = 1.2;
        const double HalfAnHour = 1800;

        // The values at index 1 are those of level 2, the first level with a yield.
        var earnings = ConfigUtils.config.crops.Values.Select(static crop =>
        {
            // If a product is worth 30 gold and a crop yields 4 of them every 60 seconds, it earns
            // 2 gold per second. That is 3600 in half an hour, or 3000 after a price of 600.
            var goldPerSecond = ConfigUtils.config.products[crop.id].rewardGold * crop.yield[1] / crop.yieldInterval[1];
            return (Id: crop.id, Gold: (goldPerSecond * HalfAnHour) - crop.purchaseCost[0]);
        }).ToArray();
        // After Skip(1), the index passed to Where is one behind the position in the array, so it
        // points to the previous plant. If that one earns 3000, this one has to earn at least
        // 3600.
        var poorPlants = earnings.Skip(1)
            .Where((plant, previousIndex) => plant.Gold < earnings[previousIndex].Gold * MinIncrease)
            .Select(static plant => plant.Id)
            .ToArray();
        return CreateResult("each new plant earns clearly more", poorPlants);
    }

    private static GoalResult CheckSavedGold(PlayHistory history)
    {
        const int LastDay = 44;
        var maxDaysOfEarnings = 0.0;
        var dayOfMaximum = 0;
        // Starts on day 2, because the earnings are averaged over a day and the one before.
        for (var day = 2; day <= LastDay; day++)
        {
            var today = history.Days[day - 1];
            var yesterday = history.Days[day - 2];
            var earningsPerDay = (today.EarnedGold + yesterday.EarnedGold) / 2.0;
            // With 300 and 500 gold earned on the two days and 600 gold owned, this is 600 / 400 =
            // 1.5 days. If nothing was earned, any gold gives infinity and misses the goal, while
            // 0 / 0 is not a number and fails the comparison below.
            var daysOfEarnings = today.Gold / earningsPerDay;
            if (daysOfEarnings > maxDaysOfEarnings)
            {
                maxDaysOfEarnings = daysOfEarnings;
                dayOfMaximum = day;
            }
        }

        return new GoalResult(
            $"until day {LastDay}, the player never has more gold than they earn in two days",
            $"at most {maxDaysOfEarnings:F1} days, on day {dayOfMaximum}",
            maxDaysOfEarnings <= 2);
    }

    private static GoalResult CheckChallenges(PlayHistory history)
    {
        var rewards = history.ChallengeRewards.Order().ToArray();
        // Nine of ten rewards are at least this high: of 40 sorted rewards, it is the one at index
        // 4. Without any rewards it is 0, which misses the goal.
        var lowReward = rewards.ElementAtOrDefault(rewards.Length / 10);
        // There is a reward for each completed challenge, but an entry in ChallengesReadyAtStart
        // for each challenge, so 45 rewards for 60 entries are 75 %.
        var percentCompleted = 100.0 * rewards.Length / history.ChallengesReadyAtStart.Count;
        var percentWithoutEffort = history.ChallengesReadyAtStart.Average(static wasReadyAtStart => wasReadyAtStart ? 100.0 : 0);
        return new GoalResult(
            "the daily challenge is worth the effort",
            $"{percentCompleted:F0} % completed, {percentWithoutEffort:F0} % without effort; "
                + $"the reward equals that of {lowReward:F1} orders or more, nine times out of ten",
            lowReward >= 3 && percentWithoutEffort <= 20 && percentCompleted >= 60);
    }

    /// <summary>
    /// If the time is null, the comparison with the maximum is false, so an event that never
    /// happened misses its goal.
    /// </summary>
    private static GoalResult CheckTime(string goal, TimeSpan? time, double maxMinutes) =>
        new(goal, time == null ? "never" : $"{time.Value.TotalMinutes:F1} min", time?.TotalMinutes <= maxMinutes);

    /// <summary>Creates the result of a goal, which is reached if no day, level or plant misses it.</summary>
    /// <param name="exceptions">The days, levels or plants that miss the goal.</param>
    private static GoalResult CreateResult<T>(string goal, IReadOnlyCollection<T> exceptions) =>
        new(goal, exceptions.Count == 0 ? "yes" : $"not {string.Join(", ", exceptions)}", exceptions.Count == 0);
}

/// <summary>The result of a check against a design goal.</summary>
/// <param name="Result">The measured values as readable text.</param>
internal readonly record struct GoalResult(string Goal, string Result, bool IsReached)
{
    /// <summary>
    /// The space after "MISSED" makes both words equally long, so that the goals line up.
    /// </summary>
    public override string ToString() => $"{(IsReached ? "reached" : "MISSED ")}  {Goal}: {Result}";
}
