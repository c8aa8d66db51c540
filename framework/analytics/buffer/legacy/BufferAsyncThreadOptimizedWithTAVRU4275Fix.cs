using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics.Events.Upload;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>
/// A buffer that deletes the asset loading events that some old versions stored in large numbers. Does this once per installation.
/// </summary>
public sealed class BufferAsyncThreadOptimizedWithTAVRU4275Fix(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter, "Analytics Buffer Optimized")
{
    private const string CleanUpKey = "TAVRU_4275_cleanup_completed";

    private static readonly string[] AssetEventNames = ["asset_bundle_load", "asset_bundle_download"];
    private static readonly string[] AffectedVersions = ["8.2.0", "8.3.0", "8.3.1", "8.3.2"];

    /// <summary>Removes the asset loading events of some old versions from the list, unless this has been done in an earlier run.</summary>
    protected override void CleanUp(List<Event> events, Action writeFile)
    {
        var persistency = ServiceLocator.Instance.GetService<IPersistencyService>();
        if (persistency.GetBool(CleanUpKey, false))
        {
            return;
        }

        var removedCount = events.RemoveAll(IsUnwantedAssetEvent);
        if (removedCount > 0)
        {
            writeFile();
        }

        persistency.SetBool(CleanUpKey, true, flush: true);
    }

    private static bool IsUnwantedAssetEvent(Event ev) =>
        HasAnyValue(ev, "ev", AssetEventNames) && HasAnyValue(ev, "app_version", AffectedVersions);

    private static bool HasAnyValue(Event ev, string key, string[] values) => ev.d?.TryGetValue(key, out var value) == true && values.Contains(value);
}
