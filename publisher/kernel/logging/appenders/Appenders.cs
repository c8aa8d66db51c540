using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>A sink for log messages.</summary>
public interface IAppender
{
    void WriteMessage(LogLevel level, string name, string message, Exception? e);
}

/// <summary>The base of appenders that also want the time and perhaps the stack trace of a message.</summary>
public abstract class AppenderBase : IAppender
{
    /// <summary>Whether loggers should capture stack traces for this appender.</summary>
    public virtual bool UsesStackTrace => false;

    public virtual void WriteMessage(LogLevel level, string name, string message, Exception? e) =>
        WriteMessage(level, name, message, e, null, Clock.UtcNow);

    public virtual bool UsesStackTraceForLevel(LogLevel logLevel) => false;

    /// <summary>Writes what is held back.</summary>
    public virtual void ProcessLoggedMessages()
    {
    }

    /// <param name="timeOccurred">In UTC.</param>
    public abstract void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred);
}
