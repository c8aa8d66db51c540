namespace Quenza.Core.QLogger;

/// <summary>The reason why a logging configuration could not be loaded.</summary>
public enum QLoggerLoadError
{
    None = 1,
    Unknown = -1,
    NotFound = -2,
    InvalidFormat = -3,
}

/// <summary>A loaded logging configuration, or the reason why loading failed.</summary>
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

/// <content>Loads rules from text, one per line, such as "/enable/warn/.*/console". The first character is the separator.</content>
public sealed partial class Config
{
    private const string StorageProfilerClassName = "Quenza.Core.Util.Storage.Profiling.StorageProfiler";

    /// <summary>Parses logging rules. Never throws. The rules take effect when the caller assigns them to <see cref="Current"/>.</summary>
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

    /// <summary>Reports the size of the file to the storage profiler, if the program contains one and it is enabled.</summary>
    private static void ReportToProfiler(string filename)
    {
        if (!QLoggerReflectionHelper.TryResolveTypeInternal(StorageProfilerClassName, out var profiler))
        {
            return;
        }

        var isEnabled = profiler.GetProperty("IsEnabled")?.GetValue(null) is true;
        Type[] parameterTypes = [typeof(string), typeof(ulong)];
        if (isEnabled
            && QLoggerReflectionHelper.TryResolveStaticMethod(
                profiler, "RegisterStorageInputTransfer", parameterTypes, out var registerTransfer))
        {
            registerTransfer.Invoke(null, [filename, (ulong)new FileInfo(filename).Length]);
        }
    }
}
