using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Measures frames on a full board while the player pans and harvests, including the draw list but not the GPU.</summary>
internal sealed class BoardTopic : Topic
{
    private const int RipeCrops = 50;

    public override string Name => "farm: touching a full board";

    public override void Run(Table table)
    {
        var folder = Directory.CreateTempSubdirectory("orchado-board-").FullName;
        using (Start(folder))
        {
            FullBoard.Fill(Pools.sharedInstance.game!, penLevel: 5);
        }

        // Restart the game, as a returning player does.
        using (var host = Start(folder))
        {
            var pool = Pools.sharedInstance.game!;
            var crops = pool.GetGroup(GameMatcher.Crop).Entities;
            Ripen(crops);
            host.Run(2);

            var ground = FindGround(pool);
            Pan(host, table, ground);
            MeasureCollections(host, table, ground);
            Harvest(host, table, crops);
        }

        Directory.Delete(folder, true);
    }

    private static HeadlessHost Start(string folder) => HeadlessFarm.Start(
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

    /// <summary>Returns a screen position without an item, where a drag pans the camera.</summary>
    private static Vector2 FindGround(Pool pool)
    {
        var free = pool.grid.tiles.Cast<Entity>().First(tile => pool.grid.items[tile.tile.position.x, tile.tile.position.y] == null);
        var place = free.position.value;
        return Camera.Main.WorldToScreen(new Vector2(place.X, place.Y));
    }

    private static void Ripen(Entity[] crops) => Array.ForEach(crops, CropUtils.CompleteAllYieldsForCrop);

    private static void Pan(HeadlessHost host, Table table, Vector2 ground)
    {
        var frame = 0;
        host.Press(ground);
        table.Measure("a frame while panning", () =>
        {
            host.Move(ground + new Vector2(MathF.Sin(frame++ / 20f) * 400, 0));
            Show(host);
        }, 4);
        host.Release(ground);
        Show(host);
    }

    /// <summary>Pans for three minutes and reports the longest pause of the garbage collector.</summary>
    private static void MeasureCollections(HeadlessHost host, Table table, Vector2 ground)
    {
        var longest = TimeSpan.Zero;
        var last = GC.GetGCMemoryInfo(GCKind.Any).Index;
        host.Press(ground);
        for (var frame = 0; frame < 3 * 3600; frame++)
        {
            host.Move(ground + new Vector2(MathF.Sin(frame / 20f) * 400, 0));
            Show(host);
            var collection = GC.GetGCMemoryInfo(GCKind.Any);
            if (collection.Index != last)
            {
                last = collection.Index;
                longest = collection.PauseDurations.ToArray().Append(longest).Max();
            }
        }

        host.Release(ground);
        Show(host);
        table.Row("the longest pause to collect garbage in three minutes", longest.TotalMilliseconds, 0, 2);
    }

    /// <summary>Harvests ripe crops for a second and reports the longest frame.</summary>
    private static void Harvest(HeadlessHost host, Table table, Entity[] crops)
    {
        var longest = 0.0;
        for (var round = 0; round < 3; round++)
        {
            Ripen(crops);
            host.Run(5);
            longest = 0;
            for (var frame = 0; frame < 120; frame++)
            {
                if (frame < RipeCrops)
                {
                    crops[frame].isHarvest = true;
                }

                var start = System.Diagnostics.Stopwatch.GetTimestamp();
                Show(host);
                longest = Math.Max(longest, System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
        }

        table.Row($"the longest frame while {RipeCrops} crops are harvested in a second", longest, 0, 16);
    }

    private static void Show(HeadlessHost host)
    {
        host.RunFrames();
        _ = Drawing.Frame;
    }
}
