using System.Diagnostics;
using Nexo;

namespace Vrelworks.Framework.Logging;

/// <summary>Writes the log messages of one category. Can be used from any thread.</summary>
/// <remarks>Messages above the configured level cost only one comparison. Errors while logging are never thrown to the caller.</remarks>
public class Logger(string category, LoggerSettings settings)
{
    public const LogLevel DefaultLogLevel = LogLevel.Warn;
    public const string GlobalName = "Global";

    private static Logger? _globalInstance;

    static Logger() => StaticState.OnReset(static () =>
    {
        // Loggers in static fields refer to this settings object, so it is reset instead of replaced.
        GlobalSettings.Level = DefaultLogLevel;
        GlobalSettings.Appender = new DefaultAppender();
    });

    public static Logger Global => _globalInstance ??= new Logger(GlobalName, GlobalSettings);

    public static LoggerSettings GlobalSettings { get; } = new(new DefaultAppender(), DefaultLogLevel);

    public LoggerSettings Settings => settings;

    public string Category => category;

    /// <summary>The log level of all loggers that share these settings.</summary>
    public LogLevel Level
    {
        get => Settings.Level;
        set => Settings.Level = value;
    }

    public Adhoc AdhocOnly => new(this);

    public bool IsLoggable(LogLevel level) => level is not (LogLevel.Off or LogLevel.All) && level <= Settings.Level;

    /// <summary>Writes a message. If the last argument is an exception, it is logged separately from the other arguments.</summary>
    public void Log(LogLevel level, object? message, params ReadOnlySpan<object?> args)
    {
        if (!IsLoggable(level))
        {
            return;
        }

        var exception = args.Length > 0 ? args[^1] as Exception : null;
        var messageArgs = exception == null ? args : args[..^1];
        try
        {
            Settings.Appender?.Write(new LogData(level, message, messageArgs.ToArray(), Clock.Now, Category, exception));
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"A log record of {Category} could not be written: {e.GetType().Name}");
        }
    }

    public void Debug(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Debug, message, args);

    public void Trace(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Trace, message, args);

    public void Info(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Info, message, args);

    public void Warn(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Warn, message, args);

    public void Error(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Error, message, args);

    public void Fatal(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Fatal, message, args);

    public void Custom(object? message, params ReadOnlySpan<object?> args) => Log(LogLevel.Custom, message, args);

    public static class Factory
    {
        public static Logger Create(string category, LoggerSettings? settings = null) => new(category, settings ?? GlobalSettings);

        public static Logger Create(Type type, LoggerSettings? settings = null) => Create(type.FullName ?? type.Name, settings);

        public static Logger Create<T>(LoggerSettings? settings = null) => Create(typeof(T), settings);
    }

    /// <summary>Logs only in builds with the symbol ADHOC. In other builds, the compiler removes the calls and their arguments.</summary>
    public readonly struct Adhoc(Logger logger)
    {
        public Logger Parent => logger;

        [Conditional("ADHOC")]
        public void Debug(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Debug, message, args);

        [Conditional("ADHOC")]
        public void Trace(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Trace, message, args);

        [Conditional("ADHOC")]
        public void Info(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Info, message, args);

        [Conditional("ADHOC")]
        public void Warn(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Warn, message, args);

        [Conditional("ADHOC")]
        public void Error(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Error, message, args);

        [Conditional("ADHOC")]
        public void Fatal(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Fatal, message, args);

        [Conditional("ADHOC")]
        public void Custom(object? message, params ReadOnlySpan<object?> args) => Parent.Log(LogLevel.Custom, message, args);
    }
}
