namespace Quenza.Ads.Publishing;

/// <summary>Receives events about ads, such as impressions. An optional module can provide its own implementation.</summary>
public interface IEventLogger
{
    void Initialize();

    void Start(LogLevel logLevel);

    void RefreshSession();

    void LogEvent(PublishingEventWrapper logEvent);
}

public enum LogLevel
{
    Trace = 0,
    Debug = 1,
    Info = 2,
    Warning = 3,
    Error = 4,
}

public enum EventType
{
    PubSdkAdAction = 0,
    PubSdkAdImpression = 1,
    PubSdkAdLoadedDetails = 2,
}

/// <summary>Base class of the events for an <see cref="IEventLogger"/>.</summary>
public abstract class PublishingEventWrapper(EventType type)
{
    public EventType Type => type;
}

/// <summary>An event logger that only writes the events it receives to the ad engine's log.</summary>
public sealed class DefaultEventLogger : IEventLogger
{
    private const string Tag = "DefaultEventLogger";

    public void Initialize() => AdLogger.Trace(Tag, "Initialize");

    public void Start(LogLevel logLevel) => AdLogger.Trace(Tag, "Start", logLevel);

    public void RefreshSession() => AdLogger.Trace(Tag, "RefreshSession");

    public void LogEvent(PublishingEventWrapper logEvent) => AdLogger.Trace(Tag, "LogEvent", logEvent);
}
