using System.Globalization;
using Nexo;
using Quenza.Core.QLogger;

namespace Publisher.Tests.Kernel;

/// <summary>
/// Runs the engine with a clock that the test controls, and records the messages that the publisher logs at warning level and above.
/// </summary>
public abstract class PublisherTestBase : IDisposable
{
    /// <summary>How long a test waits for another thread before it fails.</summary>
    protected static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    private readonly LogRecorder _logRecorder = new();

    protected PublisherTestBase() => LoggerFactory.Instance = _logRecorder;

    protected HeadlessHost Host { get; } = new();

    protected string[] LoggedMessages => [.. _logRecorder.Lines];

    /// <summary>The lowest level of the messages that are recorded.</summary>
    protected LogLevel MinimumLogLevel
    {
        get => _logRecorder.Level;
        set => _logRecorder.Level = value;
    }

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Runs an action on another thread and waits for it.</summary>
    protected static void RunOnWorkerThread(Action action) => WaitFor(Task.Run(action));

    protected static void WaitFor(Task task) => Assert.True(task.Wait(WaitTimeout));

    protected static void WaitFor(ManualResetEventSlim signal) => Assert.True(signal.Wait(WaitTimeout));

    /// <summary>Returns the recorded messages and clears them.</summary>
    protected string[] TakeLoggedMessages()
    {
        var lines = LoggedMessages;
        _logRecorder.Lines.Clear();
        return lines;
    }

    private sealed class LogRecorder : LoggerFactoryBase
    {
        public System.Collections.Concurrent.ConcurrentQueue<string> Lines { get; } = new();

        public LogLevel Level { get; set; } = LogLevel.Warn;

        public override LoggerBase ForName(string name) => new Logger(this);

        private sealed class Logger(LogRecorder recorder) : LoggerBase
        {
            public override bool IsEnabled(LogLevel logLevel) => logLevel >= recorder.Level;

            public override void Log(LogLevel level, Exception? e, string? message, object?[]? substitutions)
            {
                var text = substitutions is { Length: > 0 }
                    ? string.Format(CultureInfo.InvariantCulture, message!, Array.ConvertAll(substitutions, EvaluateDeferred))
                    : message!;
                recorder.Lines.Enqueue(e == null ? text : $"{text} ({e.Message})");
            }

            private static object? EvaluateDeferred(object? substitution) =>
                substitution is Func<string> deferred ? deferred() : substitution;
        }
    }
}
