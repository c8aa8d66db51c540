using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Makes loggers.</summary>
public abstract class LoggerFactoryBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract LoggerBase ForName(string name);

    public virtual LoggerBase ForType<T>() => ForType(typeof(T));

    public virtual LoggerBase ForType(Type t) => ForName(Logger.NameOf(t));

    protected virtual void Dispose(bool disposing)
    {
    }
}

/// <summary>Makes loggers that follow <see cref="Config.Current"/>.</summary>
public class LoggerFactoryQLogger : LoggerFactoryBase
{
    public override LoggerBase ForName(string name) => new Logger(name);
}

/// <summary>Holds the factory that the whole process uses.</summary>
public static class LoggerFactory
{
    private const string AlreadySet = "Attempting to set new LoggerFactory.Instance while one already exists";
    private static LoggerFactoryBase? _instance;

    static LoggerFactory() => ProcessState.OnReset(static () => _instance = null);

    /// <summary>The factory; replacing one that is set is reported as an error through both.</summary>
    public static LoggerFactoryBase Instance
    {
        get
        {
            var instance = _instance;
            if (instance != null)
            {
                return instance;
            }

            var created = new LoggerFactoryQLogger();
            return Interlocked.CompareExchange(ref _instance, created, null) ?? created;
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

    /// <summary>Ends the current factory; the next reader gets a new default one.</summary>
    public static void Dispose() => Interlocked.Exchange(ref _instance, null)?.Dispose();

    private static void ReportReplacement(LoggerFactoryBase factory)
    {
        using var logger = factory.ForType(typeof(LoggerFactory));
        logger.Error(AlreadySet);
    }
}
