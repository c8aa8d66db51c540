namespace Benchmarks;

/// <summary>How the game is meant to feel, in numbers.</summary>
internal static class Goals
{
    private const int LastLevelWithNews = 14;

    /// <summary>Each goal, what became of it, and whether that is good.</summary>
    public static IEnumerable<(string Goal, string Result, bool IsReached)> Check(Diary diary)
    {
        yield return Within("the first order is filled within 2 minutes", diary.FirstOrder, 2);
        yield return Within("level 2 comes within 4 minutes", diary.Levels.TryGetValue(2, out var second) ? second : null, 4);
        yield return Within("level 5 comes within half an hour", diary.Levels.TryGetValue(5, out var fifth) ? fifth : null, 30);
        var poor = Enumerable.Range(2, LastLevelWithNews - 1).Where(static level => !Diary.UnlockedAt(level).Any()).ToArray();
        var isRich = poor.Length == 0;
        yield return ("each of the first levels brings something new", isRich ? "yes" : $"not {string.Join(", ", poor)}", isRich);
        var waits = diary.Minutes.Select(static minute => minute.SecondsToNext).Order().ToArray();
        var (usual, longest) = (waits[waits.Length * 9 / 10], waits[^1]);
        var isSoon = usual <= 120 && longest <= 600;
        yield return ("an order can be filled soon", $"nearly always within {usual:F0} s, at worst {longest:F0} s", isSoon);
        var planned = diary.Minutes.Average(static minute => minute.ToPlanFor > 0 ? 100.0 : 0);
        yield return ("an order is worth planning for", $"{planned:F0} % of the time", planned >= 50);
        var vain = diary.Minutes.Average(static minute => minute.InVain);
        yield return ("few customers ask for what the farm cannot make", $"{vain:F1} on average", vain < 1);
    }

    /// <summary>Whether it was worth coming back each morning.</summary>
    public static (string Goal, string Result, bool IsReached) CheckMornings(Diary diary)
    {
        var full = diary.Mornings.Average(static morning => morning.Full);
        var merges = diary.Mornings.Min(static morning => morning.Merges);
        var result = $"{full:F0} % full, at least {merges} merges";
        return ("after a night the fields are full, and there is something to merge", result, full > 95 && merges > 0);
    }

    private static (string Goal, string Result, bool IsReached) Within(string goal, TimeSpan? time, double minutes) =>
        (goal, time == null ? "never" : $"{time.Value.TotalMinutes:F1} min", time?.TotalMinutes <= minutes);
}
