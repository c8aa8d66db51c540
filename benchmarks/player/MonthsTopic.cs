using System.Diagnostics;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Simulates players who play four times a day for two months, to help with tuning the balance data.</summary>
internal sealed class MonthsTopic : Topic
{
    private const int DayCount = 60;
    private const int MaxProcesses = 4;
    private const string Heading = "  player";

    /// <summary>
    /// The day on which the simulated players buy boosts, if they buy any. They only spend money after they have played for two days.
    /// </summary>
    private const int DayOfPurchase = 3;
    private static readonly TimeSpan FirstVisit = TimeSpan.FromMinutes(30);

    // The hour of the day and the approximate duration of each visit.
    private static readonly (double Hour, double Minutes)[] Visits = [(8, 6), (12.5, 8), (17.5, 8), (21, 15)];

    public override string Name => "player: two months";

    /// <summary>
    /// Simulates the players whose numbers are given as arguments, or players 1 to 4. Several players are simulated in separate processes.
    /// </summary>
    public override void Run(ResultTable table)
    {
        int[] players = Options.Count > 0 ? [.. Options.Select(int.Parse)] : [1, 2, 3, 4];
        if (players.Length == 1)
        {
            QuietConsole.Run(output => Play(players[0], output));
            return;
        }

        var outputs = players.AsParallel().AsOrdered().WithDegreeOfParallelism(MaxProcesses).Select(PlayInSeparateProcess).ToArray();

        // Print the daily table of the first player only, without the first line, which is the name of the topic. For the others, the goals
        // are enough.
        var firstOutput = outputs[0].Skip(1);
        var otherGoals = outputs.Skip(1)
            .SelectMany(static lines => lines.SkipWhile(static line => !line.StartsWith(Heading, StringComparison.Ordinal)));
        foreach (var line in firstOutput.Concat(otherGoals))
        {
            Console.WriteLine(line);
        }
    }

    private string[] PlayInSeparateProcess(int player)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Name, $"{player}"]) { RedirectStandardOutput = true };
        using var game = Process.Start(start)!;
        return game.StandardOutput.ReadToEnd().TrimEnd().Split('\n');
    }

    /// <summary>
    /// Simulates a single player. The number is the random seed, and also determines whether the player is fast or slow, and whether they
    /// buy boosts and watch videos.
    /// </summary>
    private static void Play(int playerNumber, TextWriter output)
    {
        const double SlowPlayerFactor = 1.8;

        // Four consecutive players cover all combinations of speed and boosts.
        var isSlow = playerNumber % 2 == 0;
        var usesBoosts = playerNumber % 4 is 3 or 0;
        var durationFactor = isSlow ? SlowPlayerFactor : 1;
        using var player = new SimulatedPlayer(seed: playerNumber, durationFactor);
        output.WriteLine("  day hours level       gold     earned  orders  merges  found  land  new");
        PlayDays(player, usesBoosts, new Random(playerNumber), output);
        var boosts = usesBoosts ? " with boosts and videos" : "";
        output.WriteLine(
            $"{Heading} {playerNumber} with duration factor {durationFactor}{boosts}: "
            + $"level {PlayerUtils.game.player.xpLevel} after {DayCount} days");
        foreach (var result in BalanceGoals.Check(player.History).Concat(BalanceGoals.CheckFirstTwoMonths(player.History)))
        {
            output.WriteLine($"    {result}");
        }
    }

    private static void PlayDays(SimulatedPlayer player, bool usesBoosts, Random random, TextWriter output)
    {
        var midnight = player.Now - player.Now.TimeOfDay;
        player.Play(FirstVisit);
        for (var day = 1; day <= DayCount; day++)
        {
            if (usesBoosts && day == DayOfPurchase)
            {
                SimulatedPlayer.BuyPacks();
            }

            foreach (var (hour, minutes) in Visits)
            {
                player.PauseUntil(midnight.AddHours(hour + random.NextDouble()));
                if (usesBoosts)
                {
                    player.WatchVideos();
                }

                // The duration of each visit varies by up to 30 %.
                var duration = TimeSpan.FromMinutes(minutes * (0.7 + (0.6 * random.NextDouble())));
                var isFirstVisitAfterNight = day > 1 && hour == Visits[0].Hour;
                if (isFirstVisitAfterNight)
                {
                    player.PlayAfterNight(duration);
                }
                else
                {
                    player.Play(duration);
                }
            }

            player.History.EndDay();
            WriteDay(player.History, day, output);
            midnight = midnight.AddDays(1);
        }
    }

    /// <summary>Writes one day's row of the table that shows the player's progress.</summary>
    private static void WriteDay(PlayHistory history, int day, TextWriter output)
    {
        var player = PlayerUtils.game.player;
        output.WriteLine(
            $"  {day,3} {history.PlayTime.TotalHours,5:F1} {player.xpLevel,5} {player.softCurrency,10} "
            + $"{history.Days[day - 1].EarnedGold,10}"
            + $" {player.orders.completedOrders,7} {history.MergeCount,7} {CountDiscoveredLevels(player),6}"
            + $" {history.BoughtTileCount,5}  {history.TakeNews()}");
    }

    /// <summary>
    /// Returns the total number of levels that the player has discovered by merging, across all kinds of plants, buildings and pens.
    /// </summary>
    private static int CountDiscoveredLevels(PlayerData player) =>
        player.crops.Values.Sum(static crop => crop.discoveredLevel - 1)
        + player.buildings.Values.Sum(static building => building.discoveredLevel - 1)
        + player.animals.Values.Sum(static animal => animal.discoveredLevel - 1);
}
