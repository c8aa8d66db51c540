using System.Globalization;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes messages to the engine's console: those of the main thread at once, those of other threads once a frame.</summary>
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

    /// <summary>Whether the caller is on the thread that was recorded as the engine's; setting true records the calling thread.</summary>
    public bool IsNexoThread
    {
        get => Thread.CurrentThread == _nexoThread;
        set => _nexoThread = value ? Thread.CurrentThread : null;
    }

    /// <summary>Whether what the engine's console is announcing on this thread came from a logger.</summary>
    internal static bool IsWriting => _isWriting;

    /// <summary>Formats one message and writes it to the engine's console, cut into pieces when it is long.</summary>
    public static void WriteMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        var utc = new DateTimeOffset(DateTime.SpecifyKind(timeOccurred, DateTimeKind.Utc));
        var time = TimeZoneInfo.ConvertTime(utc, Clock.Source.LocalTimeZone);
        var prefix = string.Create(
            CultureInfo.InvariantCulture,
            $"{time:yyyy-MM-dd HH:mm:ss.fffffffzzz} [{name}] {ConsoleAppender.IndicatorOf(level)}: ");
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

        WriteConsoleMessage(null, level, e);
    }

    public static void WriteLongConsoleMessage(string formattedMessage, LogLevel logLevel, int maxOutputLength)
    {
        for (var start = 0; start < formattedMessage.Length; start += maxOutputLength)
        {
            var length = Math.Min(maxOutputLength, formattedMessage.Length - start);
            WriteConsoleMessage(formattedMessage.Substring(start, length), logLevel, null);
        }
    }

    public static void WriteConsoleMessage(string? formattedMessage, LogLevel logLevel, Exception? e) =>
        WriteConsoleMessageNexo(formattedMessage, logLevel, e);

    public static void WriteConsoleMessageNexo(string? formattedMessage, LogLevel logLevel, Exception? e)
    {
        // Whoever hears of a message may log another one before the rest have heard of the first.
        var wasWriting = _isWriting;
        _isWriting = true;
        try
        {
            if (formattedMessage != null)
            {
                ConsoleCall(logLevel)(formattedMessage);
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

    /// <summary>Takes a message from any thread.</summary>
    public void AddLogMessage(LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
    {
        if (IsNexoThread)
        {
            WriteMessage(level, name, message, e, stackTrace, timeOccurred);
            return;
        }

        var waiting = new LogMessage(level, name, message, e, stackTrace, timeOccurred);
        lock (_lockObj)
        {
            _writeQueue.Enqueue(waiting);
        }
    }

    public void ProcessLoggedMessages()
    {
        if (IsNexoThread)
        {
            WriteAllMessages();
        }
    }

    /// <summary>Writes what other threads have left here. Main thread.</summary>
    public void WriteAllMessages()
    {
        lock (_lockObj)
        {
            // Not empty when a listener of the console calls back here: what is left goes first.
            if (_readQueue.Count == 0)
            {
                (_writeQueue, _readQueue) = (_readQueue, _writeQueue);
            }
        }

        while (_readQueue.TryDequeue(out var m))
        {
            WriteMessage(m.Level, m.Name, m.Message, m.Exception, m.LogStackTraceAsString, m.TimeOccurred);
        }
    }

    private static Action<string> ConsoleCall(LogLevel level) => level switch
    {
        LogLevel.Warn => EngineConsole.LogWarning,
        LogLevel.Error => EngineConsole.LogError,
        _ => EngineConsole.Log,
    };

    protected override void OnUpdate() => WriteAllMessages();

    protected override void OnDestroyed() => WriteAllMessages();
}
