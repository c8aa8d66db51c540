using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Two months of players who look in four times a day, as a curve to tune the balance by.</summary>
internal sealed class MonthsTopic : Topic
{
    private const int Days = 60;

    /// <summary>Whoever likes the game after two days may spend money on it.</summary>
    private const int DayOfPurchase = 3;
    private static readonly TimeSpan FirstVisit = TimeSpan.FromMinutes(30);

    // The hour of the day, and about how many minutes.
    private static readonly (double Hour, double Minutes)[] Visits = [(8, 6), (12.5, 8), (17.5, 8), (21, 15)];

    public override string Name => "player: two months";

    public override void Run(Table table) => Quietly.Run(static output =>
    {
        output.WriteLine("  day hours level       gold     earned  orders  merges  found  land  new");
        Play(seed: 1, pace: 1, isHelped: false, output, output);
        Play(seed: 2, pace: 1.8, isHelped: false, TextWriter.Null, output);
        Play(seed: 3, pace: 1, isHelped: true, TextWriter.Null, output);
        Play(seed: 4, pace: 1.8, isHelped: true, TextWriter.Null, output);
    });

    private static void Play(int seed, double pace, bool isHelped, TextWriter curve, TextWriter output)
    {
        using var player = new SimulatedPlayer(seed, pace);
        PlayDays(player, isHelped, new Random(seed), curve);
        var help = isHelped ? " with boosts and videos" : "";
        output.WriteLine($"  player {seed} at pace {pace}{help}: level {PlayerUtils.game.player.xpLevel} after {Days} days");
        foreach (var (goal, result, isReached) in Goals.Check(player.Diary).Concat(Goals.CheckMonths(player.Diary)))
        {
            output.WriteLine($"    {(isReached ? "reached" : "MISSED ")}  {goal}: {result}");
        }
    }

    private static void PlayDays(SimulatedPlayer player, bool isHelped, Random random, TextWriter curve)
    {
        var midnight = player.Now - player.Now.TimeOfDay;
        player.Play(FirstVisit);
        for (var day = 1; day <= Days; day++, midnight = midnight.AddDays(1))
        {
            if (isHelped && day == DayOfPurchase)
            {
                SimulatedPlayer.BuyPacks();
            }

            foreach (var (hour, minutes) in Visits)
            {
                player.LeaveUntil(midnight.AddHours(hour + random.NextDouble()));
                if (isHelped)
                {
                    player.WatchVideos();
                }

                var time = TimeSpan.FromMinutes(minutes * (0.7 + (0.6 * random.NextDouble())));
                if (day > 1 && hour == Visits[0].Hour)
                {
                    player.PlayInTheMorning(time);
                }
                else
                {
                    player.Play(time);
                }
            }

            player.Diary.EndDay();
            Write(player.Diary, day, curve);
        }
    }

    private static void Write(Diary diary, int day, TextWriter curve)
    {
        var state = PlayerUtils.game.player;
        curve.WriteLine(
            $"  {day,3} {diary.Played.TotalHours,5:F1} {state.xpLevel,5} {state.softCurrency,10} {diary.Days[day - 1].Earned,10}"
            + $" {state.orders.completedOrders,7} {diary.Merges,7} {Found(state),6} {diary.Land,5}  {diary.TakeNews()}");
    }

    /// <summary>Plants, buildings and pens that the player has merged for the first time.</summary>
    private static int Found(PlayerData player) =>
        player.crops.Values.Sum(static crop => crop.discoveredLevel - 1)
        + player.buildings.Values.Sum(static building => building.discoveredLevel - 1)
        + player.animals.Values.Sum(static animal => animal.discoveredLevel - 1);
}
