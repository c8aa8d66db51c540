/*
 * Holds the data of one log message, including an optional stack trace that is either finished
 * text or a StackTrace object. The constructors with more parameters call the shorter ones and
 * then set their one additional value.
 */
using System.Diagnostics;

namespace Quenza.Core.QLogger;

/// <summary>A log message that is waiting to be written.</summary>
public sealed class LogMessage
{
    private readonly string? _logStackTraceString;

    public LogMessage(
        LoggerBase? logger, LogLevel level, string name, string message, Exception? exception, string? logStackTrace, DateTime timeOccurred)
        : this(level, name, message, exception, logStackTrace, timeOccurred) => Logger = logger;

    public LogMessage(LogLevel level, string name, string message, Exception? exception, string? logStackTrace, DateTime timeOccurred)
        : this(level, name, message, exception, timeOccurred) => _logStackTraceString = logStackTrace;

    /// <summary>
    /// A literal null as the stack trace does not compile, because it also matches the string
    /// overload. Omit the argument instead.
    /// </summary>
    public LogMessage(LogLevel level, string name, string message, Exception? exception, StackTrace? logStackTrace, DateTime timeOccurred)
        : this(level, name, message, exception, timeOccurred) => LogStackTrace = logStackTrace;

    public LogMessage(LogLevel level, string name, string message, Exception? exception, DateTime timeOccurred)
    {
        Level = level;
        Name = name;
        Message = message;
        Exception = exception;
        // Stored without conversion, so the caller must pass UTC.
        TimeOccurred = timeOccurred;
    }

    public LoggerBase? Logger { get; }

    public LogLevel Level { get; }

    public string Name { get; }

    public string Message { get; }

    public Exception? Exception { get; }

    public StackTrace? LogStackTrace { get; set; }

    /// <summary>The time of the message, in UTC.</summary>
    public DateTime TimeOccurred { get; }

    /// <summary>
    /// The text given to the constructor wins, even if LogStackTrace is set later. Null if there is
    /// neither.
    /// </summary>
    public string? LogStackTraceAsString => _logStackTraceString ?? LogStackTrace?.ToString();
}
