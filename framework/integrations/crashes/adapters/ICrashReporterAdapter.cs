namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Sends crash reports to one third-party service. Must be called on the main thread.</summary>
public interface ICrashReporterAdapter
{
    CrashReporterServiceConsts.AdapterNames Name { get; }

    event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    void Initialize();

    void SetUserId(string userId);

    void AddMetadata(string key, IReadOnlyDictionary<string, string> value);

    void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback);

    void RemoveMetadata(string key);

    void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata, string? contextName);

    void RecordLog(string message);

    void SetQid(string qid);

    bool IsInitialized();

    T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter;
}

public interface ICrashReporterAdapterOptions
{
    /// <summary>Throws a <see cref="CrashReporterAdapterOptionsValidationException"/> if an option is missing or invalid.</summary>
    void Validate();
}
