using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Caching;

[Flags]
public enum CacheOptions
{
    Default = 0,

    /// <summary>Each write replaces the file atomically.</summary>
    AtomicSave = 1,

    /// <summary>The file is never deleted automatically.</summary>
    Permanent = 2,
}

public static class CacheConsts
{
    public const string FileNameNotAllowedCharsPattern = @"[^a-zA-Z0-9._\-]+";
    public const uint DefaultTTLInSeconds = 259200;
    public const string FileNamePrefix = "_vcache_";
    public const string PermanentCacheSuffix = "_prmnt";
    public const string PersistentPathFolderName = "VCache";
}

/// <summary>
/// Stores small named files in one folder. At startup, files that are not permanent are deleted if they were last written more than three
/// days ago.
/// </summary>
public static class Cache
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(Cache));
    private static readonly FileSystem FileSystem = new();
    private static string? _directoryPath;
    private static bool _isInitialized;
    private static bool _hasCollectedGarbage;

    static Cache() => StaticState.OnReset(static () =>
    {
        _directoryPath = null;
        _isInitialized = false;
        _hasCollectedGarbage = false;
    });

    /// <summary>Creates the cache folder if it does not exist.</summary>
    /// <exception cref="IOException">The folder could not be created.</exception>
    public static void Initialize()
    {
        if (_isInitialized)
        {
            return;
        }

        // An empty file with the name of the folder would prevent the program from starting.
        DeleteEmptyFile(GetCacheDirectoryPath());
        if (!FileSystem.EnsureDirectoryExists(GetCacheDirectoryPath()))
        {
            throw new IOException("Could not initialize the cache directory: " + GetCacheDirectoryPath());
        }

        _isInitialized = true;
        Logger.Debug("Cache initialization success.");
    }

    public static string GetCacheDirectoryPath() => _directoryPath ?? GetDefaultCacheDirectoryPath();

    public static string GetDefaultCacheDirectoryPath() =>
        Path.Combine(Path.GetFullPath(PathProvider.persistentDataPath!), CacheConsts.PersistentPathFolderName);

    public static void SetCacheDirectoryPath(string path)
    {
        _directoryPath = Path.GetFullPath(path);
        _isInitialized = false;
    }

    public static IFileSystem GetDefaultFileSystem() => FileSystem;

    public static CacheFile File(string name, CacheOptions options = CacheOptions.Default) => new(name, options);

    /// <summary>Deletes all cache files, including permanent ones.</summary>
    public static void DeleteAll()
    {
        LogDebugAdhocOnly("Deleting all cache files and the cache folder...");
        FileSystem.EmptyFolder(GetCacheDirectoryPath());
    }

    public static void RunGarbageCollector(bool force, uint? ttlOverride = null)
    {
        foreach (var item in GetGarbageCollectorItems(force, ttlOverride))
        {
            item.Execute();
        }
    }

    /// <summary>
    /// Deletes expired cache files in a coroutine that checks one file per frame. Runs only once per process unless
    /// <paramref name="force"/> is set.
    /// </summary>
    /// <param name="ttlOverride">The age in seconds at which files expire, or null for the default of three days.</param>
    public static IEnumerator RunGarbageCollectorInCoroutine(bool force, uint? ttlOverride = null)
    {
        foreach (var item in GetGarbageCollectorItems(force, ttlOverride))
        {
            item.Execute();
            yield return null;
        }
    }

    public static bool IsCachePermanent(string filePath) =>
        Path.GetFileName(filePath).EndsWith(CacheConsts.PermanentCacheSuffix, StringComparison.Ordinal);

    public static List<string> GetAllCacheFiles() => [.. FindCacheFiles()];

    public static void LogDebugAdhocOnly(string message) => Logger.Debug(message);

    private static void DeleteEmptyFile(string path)
    {
        if (new FileInfo(path) is { Exists: true, Length: 0 })
        {
            FileSystem.DeleteFile(path);
        }
    }

    /// <summary>Returns the paths of all cache files at once, because an unfinished enumeration would keep the folder open.</summary>
    private static string[] FindCacheFiles() => FileSystem.ExistsAsDirectory(GetCacheDirectoryPath())
        ? Directory.GetFiles(GetCacheDirectoryPath(), CacheConsts.FileNamePrefix + "*")
        : [];

    /// <summary>
    /// Returns the cache files that may expire. Returns none if the garbage collector has already run in this process, unless
    /// <paramref name="force"/> is set.
    /// </summary>
    /// <remarks>The garbage collector counts as having run when the last file has been enumerated.</remarks>
    /// <param name="force">Whether to return the files even if the garbage collector has already run.</param>
    /// <param name="ttlOverride">The age in seconds at which files expire, or null for the default of three days.</param>
    private static IEnumerable<CacheGarbageCollectorItem> GetGarbageCollectorItems(bool force, uint? ttlOverride)
    {
        if (_hasCollectedGarbage && !force)
        {
            Logger.Debug("Garbage collector cannot run at this time.");
            yield break;
        }

        Logger.Debug("Running garbage collector for this session. Force={0}", force);
        var utcNow = Clock.UtcNow;
        foreach (var path in FindCacheFiles())
        {
            if (!IsCachePermanent(path))
            {
                yield return new CacheGarbageCollectorItem(path, FileSystem, ttlOverride ?? CacheConsts.DefaultTTLInSeconds, utcNow);
            }
        }

        _hasCollectedGarbage = true;
    }

    private readonly record struct CacheGarbageCollectorItem(string Path, IFileSystem FileSystem, uint Ttl, DateTime UtcNow)
    {
        public void Execute() => FileSystem.DeleteIfCacheExpired(Path, Ttl, UtcNow);
    }
}
