using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>
/// Sends crash reports to a third-party service. Without an adapter, all calls do nothing. Must be called on the main thread.
/// </summary>
public interface ICrashReporterService : IService
{
    /// <summary>Raised when an adapter has started its first session.</summary>
    event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    void SetUserId(string userId);

    /// <summary>Adds values to all later crash reports. The values cannot be removed.</summary>
    void AddMetadata(string key, IReadOnlyDictionary<string, string> value);

    /// <summary>
    /// Adds a value to all later crash reports. The callback returns the value for each report, and can be called from any thread.
    /// </summary>
    void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback);

    /// <summary>Removes the metadata callback with this key. Fixed values are not removed.</summary>
    void RemoveMetadata(string key);

    void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata = null, string? contextName = null);

    /// <summary>Adds a message to all later crash reports. Ignored before the first session has started.</summary>
    void RecordLog(string message);

    void SetQid(string qid);

    bool IsInitialized();

    bool IsInitialized<T>()
        where T : class, ICrashReporterAdapter;

    /// <summary>Returns the adapter of the given type, or null if it is not in use.</summary>
    T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter;
}
