using Nexo;
using Orchado;
using SDL;

namespace Benchmarks;

/// <summary>Measures drawing a frame in a real window, in portrait and landscape format.</summary>
internal sealed class WindowTopic : Topic
{
    private const double FrameOf60 = 16.7;

    public override string Name => "window";

    public override void Run(Table table)
    {
        try
        {
            foreach (var (shape, units) in new[] { (new WindowShape(540, 960), 10f), (new WindowShape(1920, 1080), 34) })
            {
                using var host = new HeadlessHost(() => FullFarm.Build(units));
                host.Run(2);
                Measure(table, shape, "opengl", FrameOf60);
                Measure(table, shape, "software");
            }
        }
        catch (UserFacingException e)
        {
            Console.WriteLine($"  not measured: {e.Message}");
        }
    }

    private static void Measure(Table table, WindowShape shape, string driver, double? limit = null)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_RENDER_DRIVER, driver);
        using var video = new VideoSystem();
        using var window = new GameWindow(shape);
        table.Measure($"{Drawing.Frame.Quads.Length} quads in {shape.Width} by {shape.Height}, painted by {window.RendererName}", () => window.Paint(Drawing.Frame), limit);
    }
}
