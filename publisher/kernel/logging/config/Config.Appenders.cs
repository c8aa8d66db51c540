using System.Globalization;

namespace Quenza.Core.QLogger;

/// <content>Registers appenders. Their indices follow the order of registration and determine their bits in the masks.</content>
public sealed partial class Config
{
    /// <summary>The maximum number of appenders. Each appender uses one bit of a mask, and one bit remains unused.</summary>
    public const int MaxAppenders = 31;

    private const string ConsoleReplacedMessage = "NO LONGER SUPPORTED: RegisterAppender() called with ConsoleAppender inside of Nexo.  "
        + "ConsoleAppender is now stdout-only; NexoConsoleAppender must be used in Nexo.  "
        + "The given appender has been swapped with NexoConsoleAppender instead.  "
        + "Please change all RegisterAppender() calls made within Nexo to use NexoConsoleAppender rather than ConsoleAppender.";

    private static readonly Dictionary<string, IAppender> AppendersByName = [];
    private static readonly List<string> AppenderNames = [];

    /// <summary>Adds an appender, or replaces the appender with the same name.</summary>
    /// <returns>False if an argument is null or the maximum number of appenders has been reached.</returns>
    public static bool RegisterAppender(string? key, IAppender? appender)
    {
        if (key == null || appender == null)
        {
            return false;
        }

        var newAppender = appender;
        if (appender is ConsoleAppender && CreateNexoConsoleAppenderIfAvailable() is { } nexoConsoleAppender)
        {
            nexoConsoleAppender.WriteMessage(LogLevel.Warn, typeof(Config).FullName!, ConsoleReplacedMessage, null);
            newAppender = nexoConsoleAppender;
        }

        var name = NormalizeName(key);
        bool isNew;
        lock (ConfigLock)
        {
            if (AppendersByName.Count == MaxAppenders)
            {
                return false;
            }

            isNew = !AppendersByName.ContainsKey(name);
            AppendersByName[name] = newAppender;
            if (isNew)
            {
                AppenderNames.Add(name);
            }
        }

        // A replaced appender keeps its index, by which the loggers look it up for each message.
        if (isNew)
        {
            RaiseConfigChanged();
        }

        return true;
    }

    /// <summary>Removes an appender. The indices of all appenders registered after it decrease by one.</summary>
    public static bool UnRegisterAppender(string? key)
    {
        if (key == null)
        {
            return false;
        }

        var name = NormalizeName(key);
        lock (ConfigLock)
        {
            if (!AppendersByName.Remove(name))
            {
                return false;
            }

            AppenderNames.Remove(name);
        }

        RaiseConfigChanged();
        return true;
    }

    /// <summary>Removes all appenders without notifying the loggers. Messages are lost until the configuration changes again.</summary>
    public static void ClearAppenders()
    {
        lock (ConfigLock)
        {
            AppendersByName.Clear();
            AppenderNames.Clear();
        }
    }

    public static IAppender? GetAppender(int index)
    {
        lock (ConfigLock)
        {
            return index >= 0 && index < AppenderNames.Count ? AppendersByName[AppenderNames[index]] : null;
        }
    }

    /// <summary>Adds every registered appender to a list.</summary>
    public static void CompileAppenders(ICollection<IAppender> list)
    {
        lock (ConfigLock)
        {
            foreach (var name in AppenderNames)
            {
                list.Add(AppendersByName[name]);
            }
        }
    }

    internal static string NormalizeName(string appenderName) => appenderName.ToLower(CultureInfo.InvariantCulture).Trim();

    private static uint GetAppenderMask(LogConfig rule)
    {
        var mask = 0u;
        for (var i = 0; i < AppenderNames.Count; i++)
        {
            if (rule.UsesAppender(AppenderNames[i]))
            {
                mask |= 1u << i;
            }
        }

        return mask;
    }

    private static void RegisterDefaultAppender() =>
        RegisterAppender(DefaultAppender, CreateNexoConsoleAppenderIfAvailable() ?? new ConsoleAppender());

    private static IAppender? CreateNexoConsoleAppenderIfAvailable() =>
        QLoggerReflectionHelper.TryResolve<IAppender>("Quenza.Core.QLogger.NexoConsoleAppender", out var appender) ? appender : null;
}
