using System.Globalization;
using System.Text;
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
    private volatile Routes _routes = new();

    public Logger(Type type)
        : this(NameOf(type))
    {
    }

    public Logger(string logName)
    {
        _name = logName;
        Config.OnConfigChanged += ConfigureAppenders;
        ConfigureAppenders();
    }

    /// <summary>Makes every appender write the messages that it has queued.</summary>
    public static void ProcessLoggedMessages()
    {
        var appenders = new List<IAppender>();
        Config.CompileAppenders(appenders);
        foreach (var appender in appenders)
        {
            (appender as AppenderBase)?.ProcessLoggedMessages();
        }
    }

    public override bool IsEnabled(LogLevel logLevel) => _routes.AppendersOf(logLevel) != 0;

    public override void Log(LogLevel level, Exception? e, string? message, object?[]? substitutions)
    {
        var routes = _routes;
        if (_isLogging || routes.AppendersOf(level) == 0 || string.IsNullOrEmpty(message))
        {
            return;
        }

        _isLogging = true;
        try
        {
            if (substitutions is { Length: > 0 })
            {
                // An array of a narrower type cannot take the texts.
                message = Fill(message, substitutions.GetType() == typeof(object[]) ? substitutions : [.. substitutions], ref e);
            }

            var stackTrace = routes.UsesStackTrace(level) ? Environment.StackTrace : null;
            WriteMessageToAppenders(routes.AppendersOf(level), level, message, e, stackTrace, Clock.UtcNow);
        }
        finally
        {
            _isLogging = false;
        }
    }

    /// <summary>Returns the full name of a class. The type arguments of a generic class are left out.</summary>
    internal static string NameOf(Type type) => (type.IsGenericType ? type.GetGenericTypeDefinition() : type).FullName ?? type.Name;

    protected override void Dispose(bool disposing)
    {
        Config.OnConfigChanged -= ConfigureAppenders;
        base.Dispose(disposing);
    }

    private static string Fill(string template, object?[] substitutions, ref Exception? e)
    {
        var bare = template.Replace("{{", "", StringComparison.Ordinal).Replace("}}", "", StringComparison.Ordinal);
        var notes = new StringBuilder();
        for (var i = 0; i < substitutions.Length; i++)
        {
            var item = substitutions[i];
            if (item is Func<string> deferred)
            {
                item = deferred();
            }
            else if (item is Exception unnamed && !bare.Contains($"{{{i}}}", StringComparison.Ordinal))
            {
                if (e == null)
                {
                    e = unnamed;
                }
                else
                {
                    notes.Append("Detected exception in incorrectly formatted log:\n");
                    notes.Append(PrintUtil.ConvertToString(unnamed)).Append('\n');
                }
            }

            substitutions[i] = PrintUtil.ConvertToString(item);
        }

        var message = Format(template, substitutions);
        return notes.Length == 0 ? message : $"{message}\n{notes}";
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

    private void WriteMessageToAppenders(uint appenders, LogLevel level, string message, Exception? e, string? stackTrace, DateTime time)
    {
        for (var i = 0; i < Config.MaxAppenders; i++)
        {
            if ((appenders & (1u << i)) == 0)
            {
                continue;
            }

            try
            {
                Write(Config.GetAppender(i), level, message, e, stackTrace, time);
            }
            catch (Exception)
            {
                // An exception of one appender must affect neither the caller nor the other appenders.
            }
        }
    }

    private void Write(IAppender? appender, LogLevel level, string message, Exception? e, string? stackTrace, DateTime time)
    {
        if (appender is AppenderBase full)
        {
            full.WriteMessage(level, _name, message, e, stackTrace, time);
        }
        else
        {
            appender?.WriteMessage(level, _name, message, e);
        }
    }

    private void ConfigureAppenders()
    {
        // Hold the lock until the routes are stored. Otherwise, older routes could overwrite newer ones.
        lock (Config.Gate)
        {
            _routes = Routes.Compute(_name);
        }
    }

    /// <summary>The appenders for the messages of each level. Does not change after creation, so any thread can read it.</summary>
    private sealed class Routes
    {
        // One bit mask for each level. Bit i stands for the appender at index i.
        private readonly uint[] _appenders = new uint[LevelCount];
        private readonly bool[] _stackTraces = new bool[LevelCount];

        public static Routes Compute(string name)
        {
            var routes = new Routes();
            var config = Config.Current;
            var union = 0u;
            for (var level = 0; level < LevelCount; level++)
            {
                union |= routes._appenders[level] = config.GetAppenders(name, (LogLevel)level);
            }

            for (var i = 0; i < Config.MaxAppenders; i++)
            {
                if ((union & (1u << i)) != 0 && Config.GetAppender(i) is AppenderBase { UsesStackTrace: true } appender)
                {
                    routes.AskForStackTraces(appender, 1u << i);
                }
            }

            return routes;
        }

        public uint AppendersOf(LogLevel level) => (uint)level < LevelCount ? _appenders[(int)level] : 0;

        public bool UsesStackTrace(LogLevel level) => _stackTraces[(int)level];

        private void AskForStackTraces(AppenderBase appender, uint bit)
        {
            for (var level = 0; level < LevelCount; level++)
            {
                if ((_appenders[level] & bit) != 0 && !_stackTraces[level])
                {
                    _stackTraces[level] = appender.UsesStackTraceForLevel((LogLevel)level);
                }
            }
        }
    }
}
