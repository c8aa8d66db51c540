/*
 * Plays the first hour for several simulated players, one after another, and writes each one's
 * pace, first order, level times and gold to the table's output. Run prints the header and calls
 * Play once per player number, which serves as the seed and also decides the pace. Play advances
 * the simulation in steps, sampling gold between them, and then reads the finished history for the
 * summary and goals.
 */
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Simulates the first hour of several fast and slow players.</summary>
internal sealed class BeginnersTopic : Topic
{
    private const int PlayerCount = 8;

    /// <summary>How often the player's gold is recorded, in minutes.</summary>
    private const int IntervalMinutes = 10;

    public override string Name => "player: the first hour";

    public override void Run(ResultTable table) => QuietConsole.Run(static output =>
    {
        output.WriteLine("  player pace  first order  minutes until each level, from 2 on");
        for (var playerNumber = 1; playerNumber <= PlayerCount; playerNumber++)
        {
            Play(playerNumber, output);
        }
    });

    private static void Play(int playerNumber, TextWriter output)
    {
        const double SlowPlayerFactor = 1.8;
        // Even numbers are slow, so players 2, 4, 6 and 8 get factor 1.8 and the others 1.
        var isSlow = playerNumber % 2 == 0;
        var durationFactor = isSlow ? SlowPlayerFactor : 1;
        using var player = new SimulatedPlayer(seed: playerNumber, durationFactor);
        var history = player.History;
        var goldHistory = new List<string>();
        // Six steps of 10 minutes make the hour. An interval that doesn't divide 60 would overrun
        // it: 25 would play 75 minutes.
        for (var minutes = 0; minutes < 60; minutes += IntervalMinutes)
        {
            player.Play(TimeSpan.FromMinutes(IntervalMinutes));
            goldHistory.Add($"{PlayerUtils.game.player.softCurrency} of {history.Days[0].EarnedGold}");
        }

        var levels = string.Join("  ", history.TimesOfLevels.Values.Skip(1).Select(static time => $"{time.TotalMinutes:F0}"));
        output.WriteLine($"  {playerNumber,6} {durationFactor,4} {history.TimeOfFirstOrder?.TotalMinutes,8:F1} min  {levels}");
        output.WriteLine($"              gold every {IntervalMinutes} minutes: {string.Join(", ", goldHistory)}");
        // General goals appear only when missed, whereas the first-hour goals are listed either
        // way.
        var missedGeneralGoals = BalanceGoals.Check(history).Where(static result => !result.IsReached);
        foreach (var result in BalanceGoals.CheckFirstHour(history).Concat(missedGeneralGoals))
        {
            output.WriteLine($"              {result}");
        }
    }
}
