using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes log messages to a destination.</summary>
public interface IAppender
{
    void WriteMessage(LogLevel level, string name, string message, Exception? e);
}

/// <summary>Base class of appenders that also receive the time of a message and, if needed, its stack trace.</summary>
public abstract class AppenderBase : IAppender
{
    /// <summary>Whether loggers should capture stack traces for this appender.</summary>
    public virtual bool UsesStackTrace => false;

    public virtual void WriteMessage(LogLevel level, string name, string message, Exception? e) =>
        WriteMessage(level, name, message, e, null, Clock.UtcNow);

    public virtual bool UsesStackTraceForLevel(LogLevel logLevel) => false;

    /// <summary>Writes the appender's queued messages.</summary>
    public virtual void ProcessLoggedMessages()
    {
    }

    /// <param name="timeOccurred">The time of the message, in UTC.</param>
    public abstract void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred);
}
