using System.Globalization;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes log messages to the engine's console.</summary>
/// <remarks>Messages from the main thread are written immediately, and those from other threads once per frame.</remarks>
public sealed class QLoggerDispatcherScript : Component
{
    private const int MaxOutputLength = 900;
    private static readonly string[] LineBreaks = ["\r\n", "\r", "\n"];

    [ThreadStatic]
    private static bool _isWriting;

    private readonly Lock _lockObj = new();
    private Queue<LogMessage> _writeQueue = new();
    private Queue<LogMessage> _readQueue = new();
    private Thread? _nexoThread;

    /// <summary>
    /// Whether the caller is on the engine's main thread. Setting true declares the calling thread to be the main thread.
    /// </summary>
    public bool IsNexoThread
    {
        get => Thread.CurrentThread == _nexoThread;
        set => _nexoThread = value ? Thread.CurrentThread : null;
    }

    /// <summary>Whether a logger is writing to the engine's console on the current thread.</summary>
    internal static bool IsWriting => _isWriting;

    /// <summary>Formats a message and writes it to the engine's console. Long messages are split into several parts.</summary>
    public static void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        var utcTime = new DateTimeOffset(DateTime.SpecifyKind(timeOccurred, DateTimeKind.Utc));
        var localTime = TimeZoneInfo.ConvertTime(utcTime, Clock.Source.LocalTimeZone);
        var prefix = string.Create(
            CultureInfo.InvariantCulture,
            $"{localTime:yyyy-MM-dd HH:mm:ss.fffffffzzz} [{name}] {ConsoleAppender.GetLevelName(level)}: ");
        var suffix = e == null ? "" : $" - with exception {e.GetType().FullName}:";
        if (prefix.Length + message.Length + suffix.Length < MaxOutputLength)
        {
            WriteConsoleMessage(prefix + message + suffix, level, e);
            return;
        }

        var lines = message.Split(LineBreaks, StringSplitOptions.None);
        lines[^1] += suffix;
        foreach (var line in lines)
        {
            WriteLongConsoleMessage(prefix + line, level, MaxOutputLength);
        }

        // The parts of a long message have been written without the exception, so write it now.
        WriteConsoleMessage(formattedMessage: null, level, e);
    }

    public static void WriteLongConsoleMessage(string formattedMessage, LogLevel logLevel, int maxOutputLength)
    {
        for (var start = 0; start < formattedMessage.Length; start += maxOutputLength)
        {
            var length = Math.Min(maxOutputLength, formattedMessage.Length - start);
            WriteConsoleMessage(formattedMessage.Substring(start, length), logLevel, e: null);
        }
    }

    public static void WriteConsoleMessage(string? formattedMessage, LogLevel logLevel, Exception? e) =>
        WriteConsoleMessageNexo(formattedMessage, logLevel, e);

    public static void WriteConsoleMessageNexo(string? formattedMessage, LogLevel logLevel, Exception? e)
    {
        // A console subscriber may log another message while this one is being written, so restore the previous value at the end.
        var wasWriting = _isWriting;
        _isWriting = true;
        try
        {
            if (formattedMessage != null)
            {
                GetConsoleMethod(logLevel)(formattedMessage);
            }

            if (e != null)
            {
                EngineConsole.LogException(e);
            }
        }
        finally
        {
            _isWriting = wasWriting;
        }
    }

    /// <summary>Writes a message immediately if called on the main thread. Otherwise, queues the message.</summary>
    public void AddLogMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        if (IsNexoThread)
        {
            WriteMessage(level, name, message, e, stackTrace, timeOccurred);
            return;
        }

        var queuedMessage = new LogMessage(level, name, message, e, stackTrace, timeOccurred);
        lock (_lockObj)
        {
            _writeQueue.Enqueue(queuedMessage);
        }
    }

    public void ProcessLoggedMessages()
    {
        if (IsNexoThread)
        {
            WriteAllMessages();
        }
    }

    /// <summary>Writes the messages queued by other threads. Must be called on the main thread.</summary>
    public void WriteAllMessages()
    {
        lock (_lockObj)
        {
            // The read queue is not empty if a console subscriber calls this method. Write the remaining messages first.
            if (_readQueue.Count == 0)
            {
                (_writeQueue, _readQueue) = (_readQueue, _writeQueue);
            }
        }

        while (_readQueue.TryDequeue(out var message))
        {
            WriteMessage(
                message.Level,
                message.Name,
                message.Message,
                message.Exception,
                message.LogStackTraceAsString,
                message.TimeOccurred);
        }
    }

    private static Action<string> GetConsoleMethod(LogLevel level) => level switch
    {
        LogLevel.Warn => EngineConsole.LogWarning,
        LogLevel.Error => EngineConsole.LogError,
        _ => EngineConsole.Log,
    };

    protected override void OnUpdate() => WriteAllMessages();

    protected override void OnDestroyed() => WriteAllMessages();
}
