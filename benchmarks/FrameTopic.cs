using System.Diagnostics;
using System.Numerics;
using Nexo;

namespace Benchmarks;

/// <summary>Measures the engine's overhead when the scene does not change.</summary>
internal sealed class FrameTopic : Topic
{
    public override string Name => "frame";

    public override void Run(ResultTable table)
    {
        var start = Stopwatch.GetTimestamp();
        using var host = new HeadlessHost();
        host.RunFrames();
        table.AddRow("create a headless host and run its first frame", Stopwatch.GetElapsedTime(start).TotalMilliseconds, limit: 200);

        for (var i = 0; i < 2000; i++)
        {
            var sceneObject = SceneObject.Create($"object {i}");
            sceneObject.Add<FrameCounter>();
            if (i < 200)
            {
                Tweens.MoveTo(sceneObject, new Vector3(1, 1, 0), 1e9f);
            }
        }

        host.RunFrames(10);
        table.Measure("an idle frame: 2,000 objects, 200 running tweens", () => host.RunFrames(), limit: 0.3);
    }

    private sealed class FrameCounter : Component
    {
        private int _frames;

        protected override void OnUpdate() => _frames++;
    }
}
