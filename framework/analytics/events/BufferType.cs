namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The type of buffer that stores events until they are sent.</summary>
public enum BufferType
{
    Sync = 0,
    Async = 1,
    AsyncThreadOptimized = 2,
    AsyncThreadSqlite = 3,
    AsyncThreadOptimized_WithTAVRU4275Fix = 100,
}
