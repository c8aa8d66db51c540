using Nexo;
using Quenza.Core.Util;

namespace Quenza.Ads.Publishing;

/// <summary>
/// Takes all publishing events. Who keeps them is decided once, when the first configuration has come; what is logged before that waits.
/// </summary>
public sealed class EventLogger
{
    private const string OptionalLogger = "Quenza.Ads.Publishing.PublishingEventLogger";

    private readonly TaskCompletionSource<bool> _isReady = new();
    private bool _isStarted;

    static EventLogger() => ProcessState.OnReset(static () => Instance = new EventLogger());

    private EventLogger()
    {
    }

    public static EventLogger Instance { get; private set; } = new();

    /// <summary>What the implementation is started with.</summary>
    public LogLevel LogLevel { get; set; } = LogLevel.Error;

    public IEventLogger? EventLoggerImp { get; private set; }

    public Task<bool> WaitForEventLoggerImp => _isReady.Task;

    /// <summary>Chooses and starts the implementation. Only the first time counts.</summary>
    public bool PublishingSdkEnabled
    {
        set
        {
            AdLogger.Info($"Setting PublishingSdkEnabled to {value}");
            if (_isStarted)
            {
                AdLogger.Info("EventLogger is already started, cannot enable/disable.");
                return;
            }

            EventLoggerImp = value ? Resolve() : new DefaultEventLogger();
            _isReady.SetResult(true);
            EventLoggerImp.Initialize();
            EventLoggerImp.Start(LogLevel);
            _isStarted = true;
        }
    }

    /// <summary>Lets the servers decide whether anything is logged, and how much.</summary>
    internal void Configure(InitializationConfiguration configuration)
    {
        LogLevel = EnumUtil.ToEnum(configuration.GetConfig<string>("publishingSdkLogLevel", null), LogLevel.Error);
        PublishingSdkEnabled = configuration.GetConfig("publishingSdkEnabled", false);
    }

    public void RefreshSession() => WhenReady(static logger => logger.RefreshSession());

    public void LogEvent(PublishingEventWrapper? logEvent)
    {
        if (logEvent == null)
        {
            AdLogger.Warning("LogEvent with null event");
            return;
        }

        WhenReady(logger => logger.LogEvent(logEvent));
    }

    private static IEventLogger Resolve()
    {
        if (ReflectionHelper.TryResolve<IEventLogger>(OptionalLogger, out var logger))
        {
            return logger;
        }

        // Without the module there is nothing wrong; one that cannot be made is a mistake of whoever added it.
        if (ReflectionHelper.TryResolveType(OptionalLogger, out _))
        {
            AdLogger.Error("Exception creating instance via ReflectionHelper.TryResolve():");
        }

        AdLogger.Warning($"Couldn't resolve {OptionalLogger}, fallback to DefaultEventLogger");
        return new DefaultEventLogger();
    }

    private async void WhenReady(Action<IEventLogger> action)
    {
        await WaitForEventLoggerImp;
        Guard.Run(action, EventLoggerImp!);
    }
}
