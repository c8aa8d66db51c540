using System.Diagnostics;
using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Measures the time per frame on a full board while the player pans and harvests. This includes creating the draw list, but not the work
/// of the GPU.
/// </summary>
internal sealed class BoardTopic : Topic
{
    private const int RipeCropCount = 50;

    public override string Name => "farm: panning and harvesting on a full board";

    public override void Run(ResultTable table)
    {
        var folder = Directory.CreateTempSubdirectory("orchado-board-").FullName;
        using (StartFarm(folder))
        {
            FullBoard.FillFarm(Pools.sharedInstance.game!, penLevel: 5);
        }

        // Restart the game, as a returning player does.
        using (var host = StartFarm(folder))
        {
            var pool = Pools.sharedInstance.game!;
            var crops = pool.GetGroup(GameMatcher.Crop).Entities;
            Ripen(crops);
            host.Run(seconds: 2);

            var ground = FindFreePosition(pool);
            MeasurePanning(host, table, ground);
            MeasureGarbageCollections(host, table, ground);
            MeasureHarvest(host, table, crops);
        }

        Directory.Delete(folder, recursive: true);
    }

    private static HeadlessHost StartFarm(string folder) => HeadlessFarm.Start(
        static config =>
        {
            FullBoard.MakeAllItemsSmall(config);
            SkipLessons();
        },
        folder);

    private static void SkipLessons()
    {
        var lessons = PlayerUtils.game.player.tutorialData!;
        foreach (var lesson in lessons.Keys)
        {
            lessons[lesson] = true;
        }
    }

    /// <summary>Returns the screen position of an empty tile. A drag that starts there moves the camera instead of an item.</summary>
    private static Vector2 FindFreePosition(Pool pool)
    {
        var freeTile = pool.grid.tiles.Cast<Entity>().First(tile => pool.grid.items[tile.tile.position.x, tile.tile.position.y] == null);
        var position = freeTile.position.value;
        return Camera.Main.WorldToScreen(new Vector2(position.X, position.Y));
    }

    private static void Ripen(Entity[] crops) => Array.ForEach(crops, CropUtils.CompleteAllYieldsForCrop);

    /// <summary>Returns the position of a finger that swings from side to side.</summary>
    private static Vector2 GetSwingingPosition(Vector2 center, int frame) => center + new Vector2(MathF.Sin(frame / 20f) * 400, 0);

    private static void MeasurePanning(HeadlessHost host, ResultTable table, Vector2 ground)
    {
        var frame = 0;
        host.Press(ground);
        table.Measure("a frame while panning", () =>
        {
            host.Move(GetSwingingPosition(ground, frame++));
            RunAndDrawFrame(host);
        }, limit: 4);
        host.Release(ground);
        RunAndDrawFrame(host);
    }

    /// <summary>Moves the camera across the farm for three minutes, and reports the longest pause of the garbage collector.</summary>
    private static void MeasureGarbageCollections(HeadlessHost host, ResultTable table, Vector2 ground)
    {
        const int FramesPerMinute = 3600;
        var longestPause = TimeSpan.Zero;
        var lastCollection = GC.GetGCMemoryInfo(GCKind.Any).Index;
        host.Press(ground);
        for (var frame = 0; frame < 3 * FramesPerMinute; frame++)
        {
            host.Move(GetSwingingPosition(ground, frame));
            RunAndDrawFrame(host);
            var collection = GC.GetGCMemoryInfo(GCKind.Any);
            if (collection.Index != lastCollection)
            {
                lastCollection = collection.Index;
                longestPause = collection.PauseDurations.ToArray().Append(longestPause).Max();
            }
        }

        host.Release(ground);
        RunAndDrawFrame(host);
        table.AddRow("the longest garbage collection in three minutes", longestPause.TotalMilliseconds, limit: 2);
    }

    /// <summary>Harvests ripe crops for a second and reports the longest frame.</summary>
    private static void MeasureHarvest(HeadlessHost host, ResultTable table, Entity[] crops)
    {
        var longestFrameMilliseconds = 0.0;

        // Only the last round counts, because the first ones include the time of the JIT compiler.
        for (var round = 0; round < 3; round++)
        {
            Ripen(crops);

            // Give the animations of the new fruit time to end.
            host.Run(seconds: 5);
            longestFrameMilliseconds = MeasureLongestHarvestFrame(host, crops);
        }

        table.AddRow($"the longest frame while {RipeCropCount} crops are harvested in a second", longestFrameMilliseconds, limit: 16);
    }

    /// <summary>
    /// Harvests one crop in each frame, and continues until the animations have ended. Returns the duration of the longest frame in
    /// milliseconds.
    /// </summary>
    private static double MeasureLongestHarvestFrame(HeadlessHost host, Entity[] crops)
    {
        const int FrameCount = 120;
        var longestFrameMilliseconds = 0.0;
        for (var frame = 0; frame < FrameCount; frame++)
        {
            if (frame < RipeCropCount)
            {
                crops[frame].isHarvest = true;
            }

            var start = Stopwatch.GetTimestamp();
            RunAndDrawFrame(host);
            longestFrameMilliseconds = Math.Max(longestFrameMilliseconds, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        return longestFrameMilliseconds;
    }

    /// <summary>Runs a frame and creates its draw list.</summary>
    private static void RunAndDrawFrame(HeadlessHost host)
    {
        host.RunFrames();
        _ = Rendering.DrawList;
    }
}
