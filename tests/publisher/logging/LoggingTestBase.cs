using Nexo;
using Quenza.Core.QLogger;

namespace Publisher.Tests.Logging;

/// <summary>Runs the engine and registers an appender named "memory", which records the messages of all loggers at every level.</summary>
public abstract class LoggingTestBase : IDisposable
{
    protected LoggingTestBase()
    {
        Config.RegisterAppender("memory", Appender);
        Config.Current = new Config(["/enable/trace/.*/memory"]);
    }

    protected HeadlessHost Host { get; } = new();

    protected MemoryAppender Appender { get; } = new();

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Calls <see cref="OnMessage"/> for each message, then records the message.</summary>
    protected sealed class MemoryAppender : AppenderBase
    {
        public List<(LogLevel Level, string Name, string Message, Exception? Exception, string? StackTrace)> Lines { get; } = [];

        public Action<string> OnMessage { get; set; } = static _ => { };

        public LogLevel? StackTraceLevel { get; set; }

        public override bool UsesStackTrace => StackTraceLevel != null;

        public override bool UsesStackTraceForLevel(LogLevel logLevel) => logLevel == StackTraceLevel;

        public override void WriteMessage(
            LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
        {
            OnMessage(message);
            Lines.Add((level, name, message, e, stackTrace));
        }
    }
}
