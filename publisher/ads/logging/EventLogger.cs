using Nexo;
using Quenza.Core.Util;

namespace Quenza.Ads.Publishing;

/// <summary>
/// Forwards events about ads to a logger. The logger is selected when the first configuration arrives, and earlier events are queued until
/// then.
/// </summary>
public sealed class EventLogger
{
    private const string OptionalLoggerTypeName = "Quenza.Ads.Publishing.PublishingEventLogger";

    private readonly TaskCompletionSource<bool> _loggerSelected = new();
    private bool _isStarted;

    static EventLogger() => StaticState.OnReset(static () => Instance = new EventLogger());

    private EventLogger()
    {
    }

    public static EventLogger Instance { get; private set; } = new();

    /// <summary>The log level passed to the selected logger when it starts.</summary>
    public LogLevel LogLevel { get; set; } = LogLevel.Error;

    public IEventLogger? EventLoggerImp { get; private set; }

    public Task<bool> WaitForEventLoggerImp => _loggerSelected.Task;

    /// <summary>
    /// Whether to send ad events to an optional logging module instead of the ad engine's log. Only the first assignment has an effect: it
    /// starts the selected logger.
    /// </summary>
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

            EventLoggerImp = value ? CreateEventLogger() : new DefaultEventLogger();
            _loggerSelected.SetResult(true);
            EventLoggerImp.Initialize();
            EventLoggerImp.Start(LogLevel);
            _isStarted = true;
        }
    }

    /// <summary>Applies the log settings from the ad servers.</summary>
    internal void Configure(InitializationConfiguration configuration)
    {
        LogLevel = EnumUtil.ToEnum(configuration.GetConfig<string>("publishingSdkLogLevel", defaultValue: null), LogLevel.Error);
        PublishingSdkEnabled = configuration.GetConfig("publishingSdkEnabled", defaultValue: false);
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

    private static IEventLogger CreateEventLogger()
    {
        if (ReflectionHelper.TryResolve<IEventLogger>(OptionalLoggerTypeName, out var logger))
        {
            return logger;
        }

        // The logger belongs to an optional module, which may be missing. But if the module is installed, creating its logger has failed.
        var isModuleInstalled = ReflectionHelper.TryResolveType(OptionalLoggerTypeName, out _);
        if (isModuleInstalled)
        {
            AdLogger.Error("Exception creating instance via ReflectionHelper.TryResolve():");
        }

        AdLogger.Warning($"Couldn't resolve {OptionalLoggerTypeName}, fallback to DefaultEventLogger");
        return new DefaultEventLogger();
    }

    private async void WhenReady(Action<IEventLogger> action)
    {
        await WaitForEventLoggerImp;
        SafeInvoker.Run(action, EventLoggerImp!);
    }
}
