namespace Vrelworks.Framework.Logging;

/// <summary>Threshold and destination, shared by all loggers made with them. A missing appender drops every record.</summary>
public class LoggerSettings(IAppender? appender, LogLevel level)
{
    private static readonly Lock SyncObject = new();
    private IAppender? _appender = appender;
    private LogLevel _level = level;

    public LogLevel Level
    {
        get => _level;
        set
        {
            lock (SyncObject)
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
            lock (SyncObject)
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

/// <summary>Marks a property that names a logging category.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class LoggingCategory : Attribute;
