namespace Vrelworks.Framework.Services.Analytics;

/// <summary>How events are kept until they are sent.</summary>
public enum BufferType
{
    Sync = 0,
    Async = 1,
    AsyncThreadOptimized = 2,
    AsyncThreadSqlite = 3,
    AsyncThreadOptimized_WithTAVRU4275Fix = 100,
}
