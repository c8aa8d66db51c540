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
        for (var seed = 1; seed <= Players; seed++)
        {
            var pace = seed % 2 == 1 ? 1 : 1.8;
            using var player = new SimulatedPlayer(seed, pace);
            var purses = new List<string>();
            for (var part = 0; part < 60 / Minutes; part++)
            {
                player.Play(TimeSpan.FromMinutes(Minutes));
                purses.Add($"{PlayerUtils.game.player.softCurrency} of {player.Diary.Days[0].Earned}");
            }

            var diary = player.Diary;
            var levels = string.Join("  ", diary.Levels.Values.Skip(1).Select(static time => $"{time.TotalMinutes:F0}"));
            output.WriteLine($"  {seed,6} {pace,4} {diary.FirstOrder?.TotalMinutes,8:F1} min  {levels}");
            output.WriteLine($"              gold every {Minutes} minutes: {string.Join(", ", purses)}");
            foreach (var (goal, result, isReached) in Goals.CheckFirstHour(diary).Concat(Goals.Check(diary).Where(static goal => !goal.IsReached)))
            {
                output.WriteLine($"              {(isReached ? "reached" : "MISSED ")}  {goal}: {result}");
            }
        }
    });
}
