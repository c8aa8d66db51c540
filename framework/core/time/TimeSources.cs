using Nexo;

namespace Vrelworks.Framework.Core.Chrono;

/// <summary>A clock that debug tools can replace.</summary>
public interface IDateTimeProvider
{
    DateTime Now { get; }

    DateTime UtcNow { get; }
}

/// <summary>A clock that shows a fixed time until it is set again.</summary>
public class DebuggableDateTimeProvider : IDateTimeProvider
{
    public DateTime Now { get; set; } = Clock.Now;

    public DateTime UtcNow { get; set; } = Clock.UtcNow;
}

/// <summary>Provides the engine's time in seconds.</summary>
public interface INexoTimeWrapper
{
    float GetRealtimeSinceStartup();

    float GetTimeSinceLevelLoad();
}

public class NexoTimeWrapper : INexoTimeWrapper
{
    public float GetRealtimeSinceStartup() => Time.RealTime;

    public float GetTimeSinceLevelLoad() => Time.SinceSceneLoaded;
}
