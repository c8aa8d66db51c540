using Nexo;

namespace Quenza.Core.QLogger;

public abstract class LoggerFactoryBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract LoggerBase ForName(string name);

    public virtual LoggerBase ForType<T>() => ForType(typeof(T));

    public virtual LoggerBase ForType(Type t) => ForName(Logger.GetLoggerName(t));

    protected virtual void Dispose(bool disposing)
    {
    }
}

/// <summary>Creates loggers that use the rules in <see cref="Config.Current"/>.</summary>
public class LoggerFactoryQLogger : LoggerFactoryBase
{
    public override LoggerBase ForName(string name) => new Logger(name);
}

/// <summary>Provides the process-wide logger factory.</summary>
public static class LoggerFactory
{
    private const string AlreadySetMessage = "Attempting to set new LoggerFactory.Instance while one already exists";
    private static LoggerFactoryBase? _instance;

    static LoggerFactory() => StaticState.OnReset(static () => _instance = null);

    /// <summary>The logger factory. Replacing an existing factory writes an error to the loggers of both factories.</summary>
    public static LoggerFactoryBase Instance
    {
        get
        {
            var instance = _instance;
            if (instance != null)
            {
                return instance;
            }

            var defaultFactory = new LoggerFactoryQLogger();
            return Interlocked.CompareExchange(ref _instance, defaultFactory, null) ?? defaultFactory;
        }

        set
        {
            if (_instance is { } current)
            {
                ReportReplacement(current);
                ReportReplacement(value);
            }

            _instance = value;
        }
    }

    /// <summary>Disposes the current factory. The next access to <see cref="Instance"/> creates a default factory.</summary>
    public static void Dispose() => Interlocked.Exchange(ref _instance, null)?.Dispose();

    private static void ReportReplacement(LoggerFactoryBase factory)
    {
        using var logger = factory.ForType(typeof(LoggerFactory));
        logger.Error(AlreadySetMessage);
    }
}
