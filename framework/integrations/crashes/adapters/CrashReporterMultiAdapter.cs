using static Vrelworks.Framework.Services.CrashReporter.CrashReporterServiceConsts;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Reports crashes to several services at once.</summary>
public class CrashReporterMultiAdapter(CrashReporterMultiAdapterOptions? options) : ICrashReporterAdapter
{
    private readonly List<ICrashReporterAdapter> _adapters =
    [
        .. (options?.AdapterOptions ?? [])
            .OfType<CrashReporterBugsnagAdapterOptions>()
            .Select(static adapterOptions => new CrashReporterBugsnagAdapter(adapterOptions)),
    ];

    private bool _hasReportedAllInitialized;

    /// <summary>
    /// Raised for each adapter that has been initialised, with that adapter as the sender. When all adapters are ready, raised once more
    /// with this object as the sender.
    /// </summary>
    public event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized;

    public AdapterNames Name => AdapterNames.MultiAdapter;

    public void Initialize()
    {
        foreach (var adapter in _adapters)
        {
            adapter.OnAdapterInitialized += OnInitialized;
            adapter.Initialize();
        }
    }

    public void SetUserId(string userId) => _adapters.ForEach(adapter => adapter.SetUserId(userId));

    public void AddMetadata(string key, IReadOnlyDictionary<string, string> value) =>
        _adapters.ForEach(adapter => adapter.AddMetadata(key, value));

    public void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback) =>
        _adapters.ForEach(adapter => adapter.AddMetadata(key, metadataCallback));

    public void RemoveMetadata(string key) => _adapters.ForEach(adapter => adapter.RemoveMetadata(key));

    public void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata, string? contextName) =>
        _adapters.ForEach(adapter => adapter.RecordException(e, metadata, contextName));

    public void RecordLog(string message) => _adapters.ForEach(adapter => adapter.RecordLog(message));

    public void SetQid(string qid) => _adapters.ForEach(adapter => adapter.SetQid(qid));

    public bool IsInitialized() => _adapters.Count > 0 && _adapters.TrueForAll(static adapter => adapter.IsInitialized());

    public T? GetAdapter<T>()
        where T : class, ICrashReporterAdapter => _adapters.OfType<T>().FirstOrDefault();

    /// <summary>Forwards the event of each adapter. Raises it once more when all adapters are initialized.</summary>
    private void OnInitialized(object? sender, CrashReporterAdapterInitializedEventArgs args)
    {
        if (sender is ICrashReporterAdapter)
        {
            OnAdapterInitialized?.Invoke(sender, args);
        }

        if (!_hasReportedAllInitialized && IsInitialized())
        {
            _hasReportedAllInitialized = true;
            OnAdapterInitialized?.Invoke(this, new CrashReporterAdapterInitializedEventArgs(Name));
        }
    }
}
