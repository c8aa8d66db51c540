using System.Globalization;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Writes messages to the appenders selected by <see cref="Config"/>.</summary>
/// <remarks>Reads the configuration when the logger is created and after every change.</remarks>
public sealed class Logger : LoggerBase
{
    private const int LevelCount = (int)LogLevel.Error + 1;

    // True while this thread is inside Log. Prevents endless recursion if an appender or a message's argument writes to the log.
    [ThreadStatic]
    private static bool _isLogging;

    private readonly string _name;
    private volatile AppenderRoutes _routes = new();

    public Logger(Type type)
        : this(GetLoggerName(type))
    {
    }

    public Logger(string logName)
    {
        _name = logName;
        Config.OnConfigChanged += ConfigureAppenders;
        ConfigureAppenders();
    }

    /// <summary>Makes every appender write its queued messages.</summary>
    public static void ProcessLoggedMessages()
    {
        var appenders = new List<IAppender>();
        Config.CompileAppenders(appenders);
        foreach (var appender in appenders)
        {
            (appender as AppenderBase)?.ProcessLoggedMessages();
        }
    }

    public override bool IsEnabled(LogLevel logLevel) => _routes.GetAppenderMask(logLevel) != 0;

    public override void Log(LogLevel level, Exception? e, string? message, object?[]? substitutions)
    {
        var routes = _routes;

        // An appender that writes to the log itself would otherwise cause endless recursion.
        if (_isLogging || routes.GetAppenderMask(level) == 0 || string.IsNullOrEmpty(message))
        {
            return;
        }

        _isLogging = true;
        try
        {
            var text = message;
            if (substitutions is { Length: > 0 })
            {
                // The arguments are replaced with their text, which an array such as Exception[] cannot store.
                object?[] arguments = substitutions.GetType() == typeof(object[]) ? substitutions : [.. substitutions];
                text = FormatMessage(message, arguments, ref e);
            }

            var stackTrace = routes.UsesStackTrace(level) ? Environment.StackTrace : null;
            WriteMessageToAppenders(routes.GetAppenderMask(level), level, text, e, stackTrace, Clock.UtcNow);
        }
        finally
        {
            _isLogging = false;
        }
    }

    /// <summary>Returns the full name of a class. The type arguments of generic classes are omitted.</summary>
    internal static string GetLoggerName(Type type) => (type.IsGenericType ? type.GetGenericTypeDefinition() : type).FullName ?? type.Name;

    protected override void Dispose(bool disposing)
    {
        Config.OnConfigChanged -= ConfigureAppenders;
        base.Dispose(disposing);
    }

    /// <summary>Inserts the arguments into a message, and appends exceptions that have no placeholder.</summary>
    /// <param name="arguments">Each element is replaced with its text.</param>
    /// <param name="loggedException">
    /// If null, is set to the first exception without a placeholder, which is then not appended to the message.
    /// </param>
    private static string FormatMessage(string template, object?[] arguments, ref Exception? loggedException)
    {
        var exceptionsToAppend = FindExceptionsWithoutPlaceholder(template, arguments);
        if (loggedException == null && exceptionsToAppend.Count > 0)
        {
            loggedException = exceptionsToAppend[0];
            exceptionsToAppend.RemoveAt(0);
        }

        for (var i = 0; i < arguments.Length; i++)
        {
            var argument = arguments[i] is Func<string> getText ? getText() : arguments[i];
            arguments[i] = PrintUtil.ConvertToString(argument);
        }

        var message = Format(template, arguments);
        if (exceptionsToAppend.Count == 0)
        {
            return message;
        }

        var exceptionTexts = exceptionsToAppend.Select(
            static exception => $"Detected exception in incorrectly formatted log:\n{PrintUtil.ConvertToString(exception)}\n");
        return $"{message}\n{string.Concat(exceptionTexts)}";
    }

    private static List<Exception> FindExceptionsWithoutPlaceholder(string template, object?[] arguments)
    {
        var templateWithoutEscapes = template.Replace("{{", "", StringComparison.Ordinal).Replace("}}", "", StringComparison.Ordinal);
        var exceptions = new List<Exception>();
        for (var i = 0; i < arguments.Length; i++)
        {
            if (arguments[i] is Exception exception && !templateWithoutEscapes.Contains($"{{{i}}}", StringComparison.Ordinal))
            {
                exceptions.Add(exception);
            }
        }

        return exceptions;
    }

    private static string Format(string template, object?[] texts)
    {
        try
        {
            return string.Format(CultureInfo.InvariantCulture, template, texts);
        }
        catch (FormatException)
        {
            return template;
        }
    }

    private void WriteMessageToAppenders(uint appenderMask, LogLevel level, string message, Exception? e, string? stackTrace, DateTime time)
    {
        for (var i = 0; i < Config.MaxAppenders; i++)
        {
            if ((appenderMask & (1u << i)) == 0)
            {
                continue;
            }

            try
            {
                Write(Config.GetAppender(i), level, message, e, stackTrace, time);
            }
            catch (Exception)
            {
                // An exception in one appender must not affect the caller or the other appenders.
            }
        }
    }

    private void Write(IAppender? appender, LogLevel level, string message, Exception? e, string? stackTrace, DateTime time)
    {
        if (appender is AppenderBase appenderBase)
        {
            appenderBase.WriteMessage(level, _name, message, e, stackTrace, time);
        }
        else
        {
            appender?.WriteMessage(level, _name, message, e);
        }
    }

    private void ConfigureAppenders()
    {
        // Hold the lock until the routes are stored. Otherwise, older routes could overwrite newer ones.
        lock (Config.ConfigLock)
        {
            _routes = AppenderRoutes.Create(_name);
        }
    }

    /// <summary>Stores the appenders for each log level. Can be read from any thread, because it is immutable.</summary>
    private sealed class AppenderRoutes
    {
        // One bit mask per level. Bit i stands for the appender at index i.
        private readonly uint[] _appenderMasks = new uint[LevelCount];
        private readonly bool[] _usesStackTrace = new bool[LevelCount];

        public static AppenderRoutes Create(string name)
        {
            var routes = new AppenderRoutes();
            var config = Config.Current;
            var usedAppenderMask = 0u;
            for (var level = 0; level < LevelCount; level++)
            {
                var levelAppenderMask = config.GetAppenders(name, (LogLevel)level);
                routes._appenderMasks[level] = levelAppenderMask;
                usedAppenderMask |= levelAppenderMask;
            }

            for (var i = 0; i < Config.MaxAppenders; i++)
            {
                var appenderBit = 1u << i;
                var isUsed = (usedAppenderMask & appenderBit) != 0;
                if (isUsed && Config.GetAppender(i) is AppenderBase { UsesStackTrace: true } appender)
                {
                    routes.EnableStackTraces(appender, appenderBit);
                }
            }

            return routes;
        }

        public uint GetAppenderMask(LogLevel level) => (uint)level < LevelCount ? _appenderMasks[(int)level] : 0;

        public bool UsesStackTrace(LogLevel level) => _usesStackTrace[(int)level];

        private void EnableStackTraces(AppenderBase appender, uint bit)
        {
            for (var level = 0; level < LevelCount; level++)
            {
                if ((_appenderMasks[level] & bit) != 0 && !_usesStackTrace[level])
                {
                    _usesStackTrace[level] = appender.UsesStackTraceForLevel((LogLevel)level);
                }
            }
        }
    }
}
