namespace Quenza.Core.QLogger;

/// <summary>Why a configuration could not be loaded.</summary>
public enum QLoggerLoadError
{
    None = 1,
    Unknown = -1,
    NotFound = -2,
    InvalidFormat = -3,
}

/// <summary>A loaded configuration, or why there is none.</summary>
public sealed class LoadConfigResult
{
    public LoadConfigResult(Config config)
    {
        Config = config;
        Error = QLoggerLoadError.None;
    }

    public LoadConfigResult(QLoggerLoadError error) => Error = error;

    public bool IsSuccessful => Config != null;

    public QLoggerLoadError Error { get; }

    public Config? Config { get; }
}

/// <summary>Configurations as text: one rule a line, "/enable/warn/.*/console" with any character as the separator.</summary>
public sealed partial class Config
{
    private const string StorageProfiler = "Quenza.Core.Util.Storage.Profiling.StorageProfiler";

    /// <summary>Reads rules from text; whoever calls installs them as <see cref="Current"/>. It never throws.</summary>
    public static LoadConfigResult Load(IEnumerable<string?> configLines)
    {
        try
        {
            return new LoadConfigResult(new Config(configLines));
        }
        catch (Exception)
        {
            return new LoadConfigResult(QLoggerLoadError.InvalidFormat);
        }
    }

    public static LoadConfigResult LoadFromFile(string filename)
    {
        if (!File.Exists(filename))
        {
            return new LoadConfigResult(QLoggerLoadError.NotFound);
        }

        try
        {
            var lines = File.ReadAllLines(filename);
            ReportToProfiler(filename);
            return Load(lines);
        }
        catch (Exception)
        {
            return new LoadConfigResult(QLoggerLoadError.Unknown);
        }
    }

    private static void ReportToProfiler(string filename)
    {
        if (QLoggerReflectionHelper.TryResolveTypeInternal(StorageProfiler, out var profiler)
            && profiler.GetProperty("IsEnabled")?.GetValue(null) is true
            && QLoggerReflectionHelper.TryResolveStaticMethod(
                profiler, "RegisterStorageInputTransfer", [typeof(string), typeof(ulong)], out var register))
        {
            register.Invoke(null, [filename, (ulong)new FileInfo(filename).Length]);
        }
    }
}
