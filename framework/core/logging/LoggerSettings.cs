namespace Vrelworks.Framework.Logging;

/// <summary>The log level and appender that loggers share. Without an appender, nothing is logged.</summary>
public class LoggerSettings(IAppender? appender, LogLevel level)
{
    private static readonly Lock SettingsLock = new();
    private IAppender? _appender = appender;
    private LogLevel _level = level;

    public LogLevel Level
    {
        get => _level;
        set
        {
            lock (SettingsLock)
            {
                _level = value;
            }
        }
    }

    public IAppender? Appender
    {
        get => _appender;
        set
        {
            lock (SettingsLock)
            {
                _appender = value;
            }
        }
    }
}

public static class LoggerConsts
{
    public const string SdkVersion = "4.4.0";
}

/// <summary>Marks a property that contains a logging category's name.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class LoggingCategory : Attribute;
