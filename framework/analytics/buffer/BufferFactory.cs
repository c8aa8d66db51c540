/*
 * Maps the configured buffer type to an IBuffer and hands it the file name, settings and adapters
 * it needs. A type without a return of its own ends at BufferSync, so callers get a buffer unless
 * a constructor throws.
 */
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

internal static class BufferFactory
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(BufferFactory));

    /// <summary>Creates the buffer that the settings select, or a <see cref="BufferSync"/> if the type is unknown.</summary>
    public static IBuffer Create(string fileName, VAConfig config, ISceneAdapter sceneAdapter, IHttpAdapter httpAdapter)
    {
        switch (config.BufferType)
        {
            case BufferType.AsyncThreadSqlite:
                return new BufferThreadedSqlite(fileName, config, httpAdapter);
            case BufferType.Async:
                return new BufferAsync(fileName, config, sceneAdapter, httpAdapter);
            case BufferType.AsyncThreadOptimized:
                return new BufferAsyncThreadOptimized(fileName, config, sceneAdapter, httpAdapter);
            case BufferType.AsyncThreadOptimized_WithTAVRU4275Fix:
                return new BufferAsyncThreadOptimizedWithTAVRU4275Fix(fileName, config, sceneAdapter, httpAdapter);
            // Leaves the switch without an error, because BufferSync is the requested type here;
            // the default case ends at the same return but logs first.
            case BufferType.Sync:
                break;
            default:
                Logger.Error("The buffer type {0} is unknown. Using {1} instead.", config.BufferType, BufferType.Sync);
                break;
        }

        return new BufferSync(fileName, config, sceneAdapter, httpAdapter);
    }
}
