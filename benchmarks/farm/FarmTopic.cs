/*
 * Measures frames, saving and offline progress one after the other on the same filled farm, so
 * each step starts from the state that the previous ones left.
 */
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Measures the speed of the farm's game logic on a full board, without graphics.</summary>
internal sealed class FarmTopic : Topic
{
    private const int SecondsPerDay = 24 * 60 * 60;

    public override string Name => "farm: a full board";

    public override void Run(ResultTable table)
    {
        using var host = HeadlessFarm.Start(FullBoard.MakeAllItemsSmall);
        FullBoard.FillFarm(Pools.sharedInstance.game!);
        host.RunFrames(2);

        // With an interval of about 68 years, no crop ripens during the measured frames.
        FullBoard.SetYieldIntervals(int.MaxValue);
        table.Measure("a frame in which nothing ripens", () => host.RunFrames(), limit: 0.5);
        FullBoard.SetYieldIntervals(60);
        table.Measure("save the player and the farm", PlayerUtils.Save, limit: 3);
        table.Measure("calculate the progress during a year of absence", () => SimulateAbsence(365f * SecondsPerDay), limit: 1);
        // The shift needs a long, because 1 << 31 is negative as an int. A float holds 2^31
        // exactly.
        table.Measure("calculate the progress during 2^31 seconds", () => SimulateAbsence(1L << 31), limit: 1);
    }

    private static void SimulateAbsence(float seconds)
    {
        var world = PlayerUtils.game.world!;
        world.crops.ForEach(crop => OfflineProgress.Advance(crop, seconds));
        world.animals.ForEach(animal => OfflineProgress.Advance(animal, seconds));
        world.buildings.ForEach(building => OfflineProgress.Advance(building, seconds));
    }
}
