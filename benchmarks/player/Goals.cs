/*
 * Turns a Diary into rows of goal, measured result and verdict, using thresholds written into each
 * check. Check, CheckFirstHour and CheckMonths are iterators, so a row is computed, and can throw,
 * only while the caller enumerates. Unlocks, crops and prices come from the game's current
 * configuration rather than the diary. Averages and minimums throw on empty lists, so the diary
 * must hold recorded minutes, and for CheckMonths also mornings, moves, challenge gifts and at
 * least 44 days.
 */
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Checks the recorded play of a simulated player against the design goals of the game's balance.</summary>
internal static class Goals
{
    private const int LastLevelWithNews = 11;
    private const int Thousand = 1000;
    private const int DaysWithNews = 30;
    /// <summary>
    /// Exclusive bound: the purse is checked up to day 44.
    /// </summary>
    private const int DayOfRiches = 45;
    private const double ClearlyMore = 1.2;
    private const double HalfAnHour = 1800;
    private static readonly TimeSpan Hour = TimeSpan.FromHours(1);

    /// <summary>
    /// Checks the goals that apply to every player. Returns each goal, the measured result, and whether the goal is reached.
    /// </summary>
    public static IEnumerable<(string Goal, string Result, bool IsReached)> Check(Diary diary)
    {
        yield return Within("the first order is filled within 2 minutes", diary.FirstOrder, 2);
        // A level that was never reached becomes null, which Within reports as "never" and counts
        // as missed.
        yield return Within("level 2 comes within 4 minutes", diary.Levels.TryGetValue(2, out var second) ? second : null, 4);
        yield return Within("level 5 comes within half an hour", diary.Levels.TryGetValue(5, out var fifth) ? fifth : null, 30);
        // The second argument of Range is a count, so 2 and 10 cover levels 2 to 11.
        var poor = Enumerable.Range(2, LastLevelWithNews - 1).Where(static level => !Diary.UnlockedAt(level).Any()).ToArray();
        var isRich = poor.Length == 0;
        yield return ("each of the first levels brings something new", isRich ? "yes" : $"not {string.Join(", ", poor)}", isRich);
        var waits = diary.Minutes.Select(static minute => minute.SecondsToNext).Order().ToArray();
        // Waits are sorted ascending. With 2000 minutes, usual is index 1800 and longest is the
        // third from the end, leaving out the two worst. Below 1000 minutes, longest is simply the
        // maximum. Minutes in which no open order can ever be filled are infinite and sort last.
        var (usual, longest) = (waits[waits.Length * 9 / 10], waits[^(1 + (waits.Length / Thousand))]);
        var isSoon = usual <= 120 && longest <= 600;
        yield return ("an order can be filled soon", $"nearly always within {usual:F0} s, but for a minute in a thousand within {longest:F0} s", isSoon);
        // Averaging 100 and 0 gives the percentage of minutes with at least one such order.
        var planned = diary.Minutes.Average(static minute => minute.ToPlanFor > 0 ? 100.0 : 0);
        yield return ("an order is worth planning for", $"{planned:F0} % of the time", planned >= 50);
        var vain = diary.Minutes.Average(static minute => minute.InVain);
        yield return ("few customers ask for what the farm cannot make", $"{vain:F1} on average", vain < 1);
    }

    /// <summary>Checks whether the first hour regularly offers something new.</summary>
    public static IEnumerable<(string Goal, string Result, bool IsReached)> CheckFirstHour(Diary diary)
    {
        // The end of the hour is appended so that the final stretch counts too. News at 0, 4 and
        // 12 minutes gives gaps of 4, 8 and 48, and the goal fails. Levels must enumerate in
        // ascending order, and without a level that unlocks something within the hour there is no
        // gap and Max throws.
        var news = diary.Levels.Where(static level => level.Value < Hour && Diary.UnlockedAt(level.Key).Any()).Select(static level => level.Value).Append(Hour);
        var longest = news.Zip(news.Skip(1), static (from, to) => to - from).Max().TotalMinutes;
        yield return ("ten minutes never pass without something new in the shop", $"at most {longest:F1} min", longest <= 10);
        var wished = diary.Minutes.Take((int)Hour.TotalMinutes).Average(static minute => minute.HasWish ? 100.0 : 0);
        yield return ("there is always something to save for", $"{wished:F0} % of the time", wished >= 80);
    }

    /// <summary>Checks whether the game remains interesting for two months.</summary>
    public static IEnumerable<(string Goal, string Result, bool IsReached)> CheckMonths(Diary diary)
    {
        yield return CheckMornings(diary);
        yield return CheckNews(diary);
        yield return CheckLastPlant(diary);
        yield return CheckPlants();
        yield return CheckPurse(diary);
        yield return CheckChallenges(diary);
        // Of 20 sorted payments this takes index 18, the second highest. Without any met challenge
        // it is 0.
        var most = diary.Challenges.Order().ElementAtOrDefault(diary.Challenges.Count * 9 / 10);
        yield return ("all else is worth it beside the challenge of the day", $"it pays {most:F1} orders or less, nine times out of ten", most <= 30);
        var quick = diary.Moves.Average(static moves => moves <= 3 ? 100.0 : 0);
        yield return ("a building finds room within three moves", $"{quick:F0} % of {diary.Moves.Count}", quick >= 90);
    }

    private static (string Goal, string Result, bool IsReached) CheckMornings(Diary diary)
    {
        var full = diary.Mornings.Average(static morning => morning.Full);
        // The minimum makes a single morning without merges fail the goal, while fullness is only
        // averaged.
        var merges = diary.Mornings.Min(static morning => morning.Merges);
        var result = $"{full:F0} % full, at least {merges} merges";
        return ("after a night the fields are full, and there is something to merge", result, full > 95 && merges > 0);
    }

    /// <summary>Checks that every day of the first month brings something new, and later at least every third day.</summary>
    private static (string Goal, string Result, bool IsReached) CheckNews(Diary diary)
    {
        var (poor, without) = (new List<int>(), 0);
        // Days are numbered from 1, and the last entry is left out because EndDay always opens a
        // new, unfinished day.
        for (var day = 1; day < diary.Days.Count; day++)
        {
            without = diary.Days[day - 1].News.Count > 0 ? 0 : without + 1;
            // Up to day 30 each empty day is listed. Later, only the third empty day in a row and
            // those following it are, and the run carries over from the first month.
            if (without >= (day <= DaysWithNews ? 1 : 3))
            {
                poor.Add(day);
            }
        }

        return ("the days bring something new", poor.Count == 0 ? "yes" : $"not {string.Join(", ", poor)}", poor.Count == 0);
    }

    private static (string Goal, string Result, bool IsReached) CheckLastPlant(Diary diary)
    {
        var last = ConfigUtils.config.crops.Keys.Last();
        // FindIndex returns -1 if the plant never appears, which becomes day 0 and fails.
        // Unlocking counts as news, even before a purchase.
        var day = diary.Days.FindIndex(day => day.News.Contains(last)) + 1;
        return ("the last plant comes in the third week or later, but it comes", $"day {day}", day > 14);
    }

    /// <summary>Checks that each new plant earns clearly more in half an hour than the previous one, after deducting its price.</summary>
    private static (string Goal, string Result, bool IsReached) CheckPlants()
    {
        var earnings = ConfigUtils.config.crops.Values.Select(static crop =>
        {
            var perSecond = ConfigUtils.config.products[crop.id].rewardGold * crop.yield[1] / crop.yieldInterval[1];
            // Uses the yield at level 2 and subtracts one purchase at the first price. At 0.5 gold
            // per second and a price of 100 this is 800, so the next plant needs at least 960.
            return (Id: crop.id, Gold: (perSecond * HalfAnHour) - crop.purchaseCost[0]);
        }).ToArray();
        // Skip(1) shifts the index, so earnings[i] is the plant before the one tested.
        var poor = earnings.Skip(1).Where((plant, i) => plant.Gold < earnings[i].Gold * ClearlyMore).Select(static plant => plant.Id).ToArray();
        return ("each new plant earns clearly more", poor.Length == 0 ? "yes" : $"not {string.Join(", ", poor)}", poor.Length == 0);
    }

    private static (string Goal, string Result, bool IsReached) CheckPurse(Diary diary)
    {
        var (fullest, on) = (0.0, 0);
        for (var day = 2; day < DayOfRiches; day++)
        {
            // Averaging two days evens out a poor one, and is why the loop starts at day 2.
            // Earnings of 100 and 300 with 500 left give 2.5, which fails.
            var perDay = (diary.Days[day - 1].Earned + diary.Days[day - 2].Earned) / 2.0;
            var inPurse = diary.Days[day - 1].Purse / perDay;
            (fullest, on) = inPurse > fullest ? (inPurse, day) : (fullest, on);
        }

        return ("the purse never holds more than two days' earnings", $"at most {fullest:F1}, on day {on}", fullest <= 2);
    }

    private static (string Goal, string Result, bool IsReached) CheckChallenges(Diary diary)
    {
        var (paid, gifts) = (diary.Challenges.Order().ToArray(), diary.Gifts.Average(static isGift => isGift ? 100.0 : 0));
        // Gifts has an entry for each challenge, Challenges only for those met, so their ratio is
        // the share met. With 20 payments, least is the third lowest; with none it is 0 and the
        // goal fails.
        var (least, met) = (paid.ElementAtOrDefault(paid.Length / 10), 100.0 * paid.Length / diary.Gifts.Count);
        var result = $"{met:F0} % met, {gifts:F0} % without doing anything; they pay {least:F1} orders or more, nine times out of ten";
        return ("the challenge of the day is worth it", result, least >= 3 && gifts <= 20 && met >= 60);
    }

    /// <summary>
    /// Comparing a null time with the limit yields false, so something that never happened fails.
    /// </summary>
    private static (string Goal, string Result, bool IsReached) Within(string goal, TimeSpan? time, double minutes) =>
        (goal, time == null ? "never" : $"{time.Value.TotalMinutes:F1} min", time?.TotalMinutes <= minutes);
}
