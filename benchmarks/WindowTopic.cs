using Nexo;
using Orchado;
using SDL;

namespace Benchmarks;

/// <summary>From the drawing list to the window, at the usual size.</summary>
internal sealed class WindowTopic : Topic
{
    private const double FrameOf60 = 16.7;

    public override string Name => "window";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost(FullFarm.Build);
        host.Run(2);
        try
        {
            Measure(table, "opengl", FrameOf60);
            Measure(table, "software");
        }
        catch (PlainException e)
        {
            Console.WriteLine($"  not measured: {e.Message}");
        }
    }

    private static void Measure(Table table, string driver, double? limit = null)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_RENDER_DRIVER, driver);
        using var video = new VideoSystem();
        using var window = new GameWindow(new WindowShape(540, 960));
        table.Measure($"{Drawing.Frame.Quads.Length} quads, painted by {window.Driver}", () => window.Paint(Drawing.Frame), limit);
    }
}
