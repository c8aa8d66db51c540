/*
 * Simulates 24 hours of farm time in two ways, as short visits with pauses and as one long
 * session, and reports the real time and the allocated memory of each. Measure starts a new farm
 * for each way and plants the crops before it starts the clock, so only the delegate is measured.
 */
using System.Diagnostics;
using Nexo;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Simulates a day on a farm with 40 crops that are harvested every minute.</summary>
internal sealed class DayTopic : Topic
{
    private const int VisitCount = 10;
    private const int VisitMinutes = 15;

    public override string Name => "farm: a day of play";

    public override void Run(ResultTable table)
    {
        const string VisitsLabel = "ten visits of 15 minutes at 20 frames per second";
        Measure(table, VisitsLabel, frameDuration: 1 / 20.0, limit: 2000, static host =>
        {
            for (var visit = 0; visit < VisitCount; visit++)
            {
                Play(host, VisitMinutes);
                // A visit and its pause fill 24 * 60 / 10 = 144 minutes, so the pause lasts 129
                // minutes and ten rounds make a full day.
                host.PauseFor(TimeSpan.FromMinutes((24 * 60 / VisitCount) - VisitMinutes));
            }
        });

        const string FullDayLabel = "24 hours without a break at 3 frames per second";
        Measure(table, FullDayLabel, frameDuration: Time.MaxDeltaTime, limit: null, static host => Play(host, 24 * 60));
    }

    private static void Measure(ResultTable table, string label, double frameDuration, double? limit, Action<HeadlessHost> play)
    {
        using var host = HeadlessFarm.Start();
        host.FrameDuration = frameDuration;
        PlantCrops();
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        play(host);
        var milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        table.AddRow(label, milliseconds, GC.GetAllocatedBytesForCurrentThread() - bytesBefore, limit);
    }

    private static void PlantCrops()
    {
        const int CropCount = 40;
        const int CropCountOfNewFarm = 2;
        var pool = Pools.sharedInstance.game!;
        Array.ForEach(pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = true);

        // The two crops of a new farm count towards the 40, so the loop adds 38. Their levels
        // cycle through 1 to 5.
        for (var i = CropCountOfNewFarm; i < CropCount; i++)
        {
            CropUtils.CreateCropEntityAtRandomPosition(pool, CropUtils.CreateCropData("tomato", 1 + (i % 5), hasSeedBoost: false));
        }
    }

    private static void Play(HeadlessHost host, int minutes)
    {
        for (var minute = 0; minute < minutes; minute++)
        {
            // Only marks the crops. The frames of the following minute carry out the harvest.
            Array.ForEach(Pools.sharedInstance.game!.GetGroup(GameMatcher.Crop).Entities, static crop => crop.isHarvest = true);
            host.Run(seconds: 60);
        }
    }
}
