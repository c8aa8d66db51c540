/*
 * Measures disabled log calls and precondition checks first, then creating and updating many
 * loggers, and last the writing of messages in a frame. The measurements share the global
 * Config.Current, so their order matters: the first ones need the short list of rules, and the
 * last one needs the full list set while creating loggers.
 */
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;

namespace Benchmarks;

/// <summary>Measures the speed of the publisher's precondition checks, and of its logging with log output enabled and disabled.</summary>
internal sealed class PublisherLogTopic : Topic
{
    private const int LoggerCount = 500;
    private const int MessageCount = 10_000;

    /// <summary>
    /// The order counts, because Run takes the first two entries as the rules for warnings and
    /// errors.
    /// </summary>
    private static readonly string[] StartRules =
    [
        "/enable/warn/.*/console",
        "/enable/error/.*/console",
        "/enable/info/.*/console",
        "/enable/debug/.*/console",
        "/enable/trace/.*/console",
    ];

    public override string Name => "publisher log and preconditions";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        var warningAndErrorRules = StartRules[..2];
        Config.Current = new Config(warningAndErrorRules);
        // The rules in force name just warnings and errors, so this times a call that produces no
        // output.
        table.Measure("log three numbers at a disabled level", () => Log<PublisherLogTopic>.Debug("{0} {1} {2}", 1, 2L, 3.0));
        table.Measure("check a precondition that is met, with two numbers", () => Preconditions.True(true, "{0} {1}", 1, 2));
        table.Measure("check three preconditions at once", () =>
        {
            var preconditions = new MultiPreconditions();
            preconditions.NotNull("", "name");
            preconditions.True(true, "{0}", 1);
            preconditions.NotNullOrEmpty("x");
        });

        table.Measure($"create {LoggerCount} loggers", () =>
        {
            Config.Current = new Config(StartRules);
            // Disposing within the measurement keeps loggers from piling up over the repetitions.
            Array.ForEach(CreateLoggers(), static logger => logger.Dispose());
        });
        // These loggers stay alive during the next measurement, so that the change of player has
        // 500 of them to deal with.
        var loggers = CreateLoggers();
        table.Measure($"change the player while there are {LoggerCount} loggers", () => Config.PlayerId = "somebody");
        Array.ForEach(loggers, static logger => logger.Dispose());

        // Trace messages are enabled by now, because the measurement of creating loggers has
        // installed all start rules.
        MeasureOutput(table, host);
    }

    private static Logger[] CreateLoggers() =>
        [.. Enumerable.Range(0, LoggerCount).Select(i => new Logger($"Quenza.Core.Some.Longer.Namespace.Class{i}"))];

    private static void MeasureOutput(ResultTable table, HeadlessHost host)
    {
        // Each measured frame writes the messages that other threads have logged before it. The output is discarded, so that the speed of
        // the terminal does not matter.
        var console = Console.Out;
        Console.SetOut(TextWriter.Null);
        (double Milliseconds, long Bytes)[] frames;
        try
        {
            // Tuples are ordered by their first element, the time, and by bytes if times are
            // equal. Index 7 of 15 is the median, and its bytes belong to that same frame.
            frames = [.. Enumerable.Range(0, 15).Select(_ => MeasureFrameWithMessages(host)).Order()];
        }
        finally
        {
            // Restored even if a frame throws, because the row below and later topics print to the
            // console.
            Console.SetOut(console);
        }

        var median = frames[frames.Length / 2];
        table.AddRow($"write {MessageCount:N0} messages of other threads in a frame", median.Milliseconds, median.Bytes);
    }

    private static (double Milliseconds, long Bytes) MeasureFrameWithMessages(HeadlessHost host)
    {
        // The main thread must not take part, because it would write its own messages immediately instead of in the frame.
        var loggingThread = new Thread(static () =>
            Parallel.For(0, MessageCount, static i => Log<PublisherLogTopic>.Trace("{0} of {1}", i, MessageCount)));
        // Parallel.For also works on the thread that calls it, hence the extra thread. Joining it
        // ensures that all messages are logged before the clock starts.
        loggingThread.Start();
        loggingThread.Join();
        // This counter covers the current thread alone, so what the logging threads allocate is
        // left out.
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        var start = System.Diagnostics.Stopwatch.GetTimestamp();
        host.RunFrames();
        var milliseconds = System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        return (milliseconds, GC.GetAllocatedBytesForCurrentThread() - bytesBefore);
    }
}
