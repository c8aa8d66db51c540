using Nexo;

namespace Vrelworks.Framework.Core.Providers;

/// <summary>Provides the folders of the program. A path is null if the platform has no such folder.</summary>
public interface IPathProvider
{
    string? GetPersistentDataPath();

    string? GetDataPath();

    string? GetCachePath();
}

/// <summary>Provides the game's data folder, the program's folder and the folder for temporary files.</summary>
public class NexoPathProvider : IPathProvider
{
    public string GetPersistentDataPath() => GameLoop.Host.DataFolder;

    public string GetDataPath() => AppContext.BaseDirectory;

    public string GetCachePath() => Path.GetTempPath();
}

/// <summary>The path provider for platforms without folders.</summary>
public class PathProviderNoOp : IPathProvider
{
    public string? GetPersistentDataPath() => null;

    public string? GetDataPath() => null;

    public string? GetCachePath() => null;
}

/// <summary>The folders of the program and its data.</summary>
public static class PathProvider
{
    private static readonly IPathProvider Instance = new NexoPathProvider();

    public static string? persistentDataPath => Instance.GetPersistentDataPath();

    public static string? dataPath => Instance.GetDataPath();
}
