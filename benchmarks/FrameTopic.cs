/*
 * Times the creation of a host together with its first frame, then adds 2,000 objects with an
 * update callback to the scene and times further frames. The first 200 objects also get a tween
 * that stays active throughout.
 */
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
        const int ObjectCount = 2000;
        const int TweenCount = 200;

        // The tweens must not end during the measurement.
        const float TweenSeconds = 1e9f;
        var start = Stopwatch.GetTimestamp();
        using var host = new HeadlessHost();
        host.RunFrames();
        table.AddRow("create a headless host and run its first frame", Stopwatch.GetElapsedTime(start).TotalMilliseconds, limit: 200);

        for (var i = 0; i < ObjectCount; i++)
        {
            var sceneObject = SceneObject.Create($"object {i}");
            sceneObject.Add<FrameCounter>();
            if (i < TweenCount)
            {
                Tweens.MoveTo(sceneObject, new Vector3(1, 1, 0), TweenSeconds);
            }
        }

        // These frames let the new objects and tweens get past their first updates, so that the
        // measurement sees the steady state.
        host.RunFrames(10);
        table.Measure($"an idle frame: {ObjectCount:N0} objects, {TweenCount} running tweens", () => host.RunFrames(), limit: 0.3);
    }

    private sealed class FrameCounter : Component
    {
        private int _frames;

        protected override void OnUpdate() => _frames++;
    }
}
