using Nexo;
using Orchado;
using SDL;

namespace Benchmarks;

/// <summary>Measures how long it takes to draw a frame in a real window, in portrait and landscape orientation.</summary>
internal sealed class WindowTopic : Topic
{
    private const double MaxFrameMilliseconds = 16.7;

    public override string Name => "window";

    public override void Run(ResultTable table)
    {
        try
        {
            MeasureWindow(table, new WindowSize(540, 960), farmWidth: 10);
            MeasureWindow(table, new WindowSize(1920, 1080), farmWidth: 34);
        }
        catch (UserFacingException e)
        {
            Console.WriteLine($"  not measured: {e.Message}");
        }
    }

    /// <param name="farmWidth">The width of the visible part of the farm, in world units.</param>
    private static void MeasureWindow(ResultTable table, WindowSize size, float farmWidth)
    {
        using var host = new HeadlessHost(() => FullFarm.Build(farmWidth));

        // After two seconds, the number of particles no longer increases.
        host.Run(seconds: 2);
        Measure(table, size, "opengl", MaxFrameMilliseconds);
        Measure(table, size, "software");
    }

    private static void Measure(ResultTable table, WindowSize size, string driver, double? limit = null)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_RENDER_DRIVER, driver);
        using var video = new VideoSystem();
        using var window = new GameWindow(size);
        var label = $"{Rendering.DrawList.Quads.Length} quads in {size.Width} x {size.Height} pixels with {window.RendererName}";
        table.Measure(label, () => window.Paint(Rendering.DrawList), limit);
    }
}
