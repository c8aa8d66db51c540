using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Tells an outside company what goes wrong. Without an adapter every call does nothing. Main thread only.</summary>
public interface ICrashReporterService : IService
{
    /// <summary>Raised when an adapter has begun its first session.</summary>
    event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    void SetUserId(string userId);

    /// <summary>Adds a map to every later report; it cannot be taken back.</summary>
    void AddMetadata(string key, IReadOnlyDictionary<string, string> value);

    /// <summary>Has a text asked anew for every later report.</summary>
    void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback);

    /// <summary>Ends the asking that was begun under the key.</summary>
    void RemoveMetadata(string key);

    void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata = null, string? contextName = null);

    /// <summary>Keeps a line that comes with later reports, once the first session has begun.</summary>
    void RecordLog(string message);

    void SetQid(string qid);

    bool IsInitialized();

    bool IsInitialized<T>()
        where T : class, ICrashReporterAdapter;

    /// <summary>The adapter of that kind, or none.</summary>
    T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter;
}
