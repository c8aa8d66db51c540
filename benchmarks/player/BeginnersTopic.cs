using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>The first half hour of several players, brisk and leisurely ones.</summary>
internal sealed class BeginnersTopic : Topic
{
    private const int Players = 8;

    public override string Name => "player: the first half hour";

    public override void Run(Table table) => Quietly.Run(static output =>
    {
        output.WriteLine("  player pace   first order   level 2   level 3   level 5   at the end   missed");
        for (var seed = 1; seed <= Players; seed++)
        {
            var pace = seed % 2 == 1 ? 1 : 1.8;
            using var player = new SimulatedPlayer(seed, pace);
            player.Play(TimeSpan.FromMinutes(30));
            var diary = player.Diary;
            var missed = Goals.Check(diary).Where(static goal => !goal.IsReached).Select(static goal => $"{goal.Goal} ({goal.Result})");
            output.WriteLine(
                $"  {seed,6} {pace,4} {Minutes(diary.FirstOrder),9} min {At(diary, 2),9} {At(diary, 3),9} {At(diary, 5),9}"
                + $"   level {PlayerUtils.game.player.xpLevel,2}     {string.Join("; ", missed)}");
        }
    });

    private static string At(Diary diary, int level) => Minutes(diary.Levels.TryGetValue(level, out var time) ? time : null);

    private static string Minutes(TimeSpan? time) => time is { } value ? $"{value.TotalMinutes:F1}" : "never";
}
