using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics.Events.Upload;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Deletes the many events about loaded assets that some old versions left behind. This happens once per installation.</summary>
public sealed class BufferAsyncThreadOptimizedWithTAVRU4275Fix(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter, "Analytics Buffer Optimized")
{
    private const string CleanUpKey = "TAVRU_4275_cleanup_completed";

    private static readonly string[] Names = ["asset_bundle_load", "asset_bundle_download"];
    private static readonly string[] Versions = ["8.2.0", "8.3.0", "8.3.1", "8.3.2"];

    protected override void CleanUp(List<Event> loaded, Action write)
    {
        var persistency = ServiceLocator.Instance.GetService<IPersistencyService>();
        if (persistency.GetBool(CleanUpKey, false))
        {
            return;
        }

        if (loaded.RemoveAll(static ev => Has(ev, "ev", Names) && Has(ev, "app_version", Versions)) > 0)
        {
            write();
        }

        persistency.SetBool(CleanUpKey, true, true);
    }

    private static bool Has(Event ev, string key, string[] values) => ev.d?.TryGetValue(key, out var value) == true && values.Contains(value);
}
