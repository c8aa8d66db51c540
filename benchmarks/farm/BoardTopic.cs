using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>What the player sees and touches on the fullest farm: every frame with its drawing list, without the time of the graphics card.</summary>
internal sealed class BoardTopic : Topic
{
    private const int RipeCrops = 50;
    private static readonly Vector2 Middle = new(Screen.Width / 2f, Screen.Height / 2f);

    public override string Name => "farm: touching a full board";

    public override void Run(Table table)
    {
        using var host = HeadlessFarm.Start(static config =>
        {
            FullBoard.MakeAllItemsSmall(config);
            SkipLessons();
        });
        var pool = Pools.sharedInstance.game!;
        FullBoard.Fill(pool, penLevel: 5);
        GridUtils.UpdateAllTileVisuals();
        host.Frame(2);
        Ripen(pool.GetGroup(GameMatcher.Crop).Entities);
        host.Run(2);

        Pan(host, table);
        Harvest(host, table, pool.GetGroup(GameMatcher.Crop).Entities);
    }

    private static void SkipLessons()
    {
        var lessons = PlayerUtils.game.player.tutorialData!;
        foreach (var lesson in lessons.Keys)
        {
            lessons[lesson] = true;
        }
    }

    private static void Ripen(Entity[] crops) => Array.ForEach(crops, CropUtils.CompleteAllYieldsForCrop);

    private static void Pan(HeadlessHost host, Table table)
    {
        var frame = 0;
        host.Press(Middle);
        table.Measure("a frame while panning", () =>
        {
            host.Move(Middle + new Vector2(MathF.Sin(frame++ / 20f) * 400, 0));
            Show(host);
        }, 4);
        host.Release(Middle);
        Show(host);
    }

    /// <summary>The harvester passes over ripe crops for a second; the longest frame counts.</summary>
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
        host.Frame();
        _ = Drawing.Frame;
    }
}
