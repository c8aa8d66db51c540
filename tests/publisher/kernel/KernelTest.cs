using System.Globalization;
using Nexo;
using Quenza.Core.QLogger;

namespace Publisher.Tests.Kernel;

/// <summary>A running engine whose clock the test moves, and the lines that the publisher logs at warning level and above.</summary>
public abstract class KernelTest : IDisposable
{
    /// <summary>How long a test waits for another thread before it counts as stuck.</summary>
    protected static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly Recorder _recorder = new();

    protected KernelTest() => LoggerFactory.Instance = _recorder;

    protected HeadlessHost Host { get; } = new();

    protected string[] Logged => [.. _recorder.Lines];

    /// <summary>The least severe level that is kept.</summary>
    protected LogLevel LoggedFrom
    {
        get => _recorder.Level;
        set => _recorder.Level = value;
    }

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Runs an action on another thread and waits for it.</summary>
    protected static void OnWorker(Action action) => Finish(Task.Run(action));

    protected static void Finish(Task task) => Assert.True(task.Wait(Patience));

    protected static void Finish(ManualResetEventSlim signal) => Assert.True(signal.Wait(Patience));

    protected string[] TakeLogged()
    {
        var lines = Logged;
        _recorder.Lines.Clear();
        return lines;
    }

    private sealed class Recorder : LoggerFactoryBase
    {
        public System.Collections.Concurrent.ConcurrentQueue<string> Lines { get; } = new();

        public LogLevel Level { get; set; } = LogLevel.Warn;

        public override LoggerBase ForName(string name) => new Logger(this);

        private sealed class Logger(Recorder recorder) : LoggerBase
        {
            public override bool IsEnabled(LogLevel logLevel) => logLevel >= recorder.Level;

            public override void Log(LogLevel level, Exception? e, string? message, object?[]? substitutions)
            {
                var text = substitutions is { Length: > 0 }
                    ? string.Format(CultureInfo.InvariantCulture, message!, Array.ConvertAll(substitutions, Compute))
                    : message!;
                recorder.Lines.Enqueue(e == null ? text : $"{text} ({e.Message})");
            }

            private static object? Compute(object? substitution) => substitution is Func<string> deferred ? deferred() : substitution;
        }
    }
}
