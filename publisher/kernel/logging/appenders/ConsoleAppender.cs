/*
 * Formats a message with culture-independent time, logger name and level, adds exception details
 * if present, and writes it to standard output. QLoggerDispatcherScript shares its level names.
 */
using System.Globalization;

namespace Quenza.Core.QLogger;

/// <summary>Writes each message as a line to standard output, on the calling thread.</summary>
public sealed class ConsoleAppender : AppenderBase
{
    public override void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        var line = string.Create(
            CultureInfo.InvariantCulture, $"{timeOccurred:yyyy-MM-dd HH:mm:sszzz} [{name}] {GetLevelName(level)}: {message}");
        if (e != null)
        {
            // Extends the same string so that one WriteLine call emits message and exception
            // together, without other threads' output in between.
            line += $"\n  Exception: {e.GetType().FullName}: {e.Message}\n{e.StackTrace}";
        }

        Console.Out.WriteLine(line);
    }

    internal static string GetLevelName(LogLevel level) => level switch
    {
        LogLevel.Trace => "TRACE",
        LogLevel.Debug => "DEBUG",
        LogLevel.Info => "INFO",
        LogLevel.Warn => "WARN",
        LogLevel.Error => "ERROR",
        _ => "",
    };
}
