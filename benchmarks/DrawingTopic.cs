using Nexo;

namespace Benchmarks;

/// <summary>Measures how long it takes to create the draw list of a full farm, and to render the list to a bitmap without a GPU.</summary>
internal sealed class DrawingTopic : Topic
{
    public override string Name => "drawing";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost(FullFarm.Build) { FrameDuration = 1 / 60.0 };

        // After two seconds, the number of particles no longer increases.
        host.Run(seconds: 2);
        var quadCount = Rendering.DrawList.Quads.Length;
        var content = $"{FullFarm.SpriteCount} sprites, {FullFarm.LabelCount} labels, {FullFarm.ParticleSystemCount} particle systems";
        table.Measure($"draw list of {content} ({quadCount} quads)", BuildList, limit: 3);

        var movedSprite = SceneObject.Create("moved").Add<SpriteRenderer>();
        table.Measure("the same after the sorting order of a sprite has changed", () =>
        {
            movedSprite.SortingOrder++;
            BuildList();
        });
        table.Measure("render 540 x 960 pixels to a bitmap", () => host.RenderImage(540, 960));
    }

    private static void BuildList()
    {
        Rendering.SetWindow(Screen.Width, Screen.Height);
        _ = Rendering.DrawList;
    }
}
