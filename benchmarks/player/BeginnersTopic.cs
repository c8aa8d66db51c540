using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Simulates the first hour of several fast and slow players.</summary>
internal sealed class BeginnersTopic : Topic
{
    private const int Players = 8;

    /// <summary>The interval at which the player's gold is recorded.</summary>
    private const int Minutes = 10;

    public override string Name => "player: the first hour";

    public override void Run(Table table) => Quietly.Run(static output =>
    {
        output.WriteLine("  player pace  first order  minutes until each level, from 2 on");
        for (var number = 1; number <= Players; number++)
        {
            Play(number, output);
        }
    });

    private static void Play(int number, TextWriter output)
    {
        var pace = number % 2 == 1 ? 1 : 1.8;
        using var player = new SimulatedPlayer(seed: number, pace);
        var diary = player.Diary;
        var goldHistory = new List<string>();
        for (var minutes = 0; minutes < 60; minutes += Minutes)
        {
            player.Play(TimeSpan.FromMinutes(Minutes));
            goldHistory.Add($"{PlayerUtils.game.player.softCurrency} of {diary.Days[0].Earned}");
        }

        var levels = string.Join("  ", diary.Levels.Values.Skip(1).Select(static time => $"{time.TotalMinutes:F0}"));
        output.WriteLine($"  {number,6} {pace,4} {diary.FirstOrder?.TotalMinutes,8:F1} min  {levels}");
        output.WriteLine($"              gold every {Minutes} minutes: {string.Join(", ", goldHistory)}");
        var missedGeneralGoals = Goals.Check(diary).Where(static result => !result.IsReached);
        foreach (var result in Goals.CheckFirstHour(diary).Concat(missedGeneralGoals))
        {
            output.WriteLine($"              {result}");
        }
    }
}
