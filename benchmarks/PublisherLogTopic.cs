using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Benchmarks;

/// <summary>Measures the publisher's logging and precondition checks, both with and without output.</summary>
internal sealed class PublisherLogTopic : Topic
{
    private const int Loggers = 500;
    private const int Lines = 10_000;

    private static readonly string[] StartRules =
        ["/enable/warn/.*/console", "/enable/error/.*/console", "/enable/info/.*/console", "/enable/debug/.*/console", "/enable/trace/.*/console"];

    public override string Name => "publisher log and checks";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost();
        Config.Current = new Config(StartRules[..2]);
        table.Measure("a call at a disabled level, three numbers", () => Log<PublisherLogTopic>.Debug("{0} {1} {2}", 1, 2L, 3.0));
        table.Measure("a passing check with two numbers", () => Preconditions.True(true, "{0} {1}", 1, 2));
        table.Measure("three passing checks, gathered", () =>
        {
            var all = new MultiPreconditions();
            all.NotNull("", "name");
            all.True(true, "{0}", 1);
            all.NotNullOrEmpty("x");
        });

        table.Measure($"first use of {Loggers} loggers under the rules of the start", () =>
        {
            Config.Current = new Config(StartRules);
            foreach (var logger in MakeLoggers())
            {
                logger.Dispose();
            }
        });
        var kept = MakeLoggers();
        table.Measure("another player, with all of them", () => Config.PlayerId = "somebody");
        Array.ForEach(kept, logger => logger.Dispose());

        MeasureDrain(table, host);
    }

    private static Logger[] MakeLoggers() => [.. Enumerable.Range(0, Loggers).Select(i => new Logger($"Quenza.Core.Some.Longer.Namespace.Class{i}"))];

    /// <summary>Measures the frame that writes the log messages of other threads, excluding the output to the console.</summary>
    private static void MeasureDrain(Table table, HeadlessHost host)
    {
        var console = Console.Out;
        Console.SetOut(TextWriter.Null);
        try
        {
            var frames = Enumerable.Range(0, 15).Select(_ =>
            {
                Parallel.For(0, Lines, i => Log<PublisherLogTopic>.Trace("{0} of {1}", i, Lines));
                var bytes = GC.GetAllocatedBytesForCurrentThread();
                var start = System.Diagnostics.Stopwatch.GetTimestamp();
                host.RunFrames();
                return (System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - bytes);
            }).Order().ToArray();
            Console.SetOut(console);
            table.Row($"the frame after {Lines:N0} lines of other threads", frames[frames.Length / 2].TotalMilliseconds, frames[frames.Length / 2].Item2);
        }
        finally
        {
            Console.SetOut(console);
        }
    }
}
