using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Services.Scheduler;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>
/// Fetches one value from the key-value store and converts it to <typeparamref name="T"/>. If the conversion fails, reports an error and
/// does not retry.
/// </summary>
public class KVStoreRequestHelperTyped<T>(
    IKVStoreApiAdapter apiAdapter,
    IKVStoreCdnAdapter cdnAdapter,
    ITaskSchedulerService? taskSchedulerService,
    GetNamespaceKeyPairRequest request,
    bool useCdn,
    bool allowRetries,
    Action<int>? errorCallback,
    Action<T>? typedSuccessCallback)
    : KVStoreRequestHelper(apiAdapter, cdnAdapter, taskSchedulerService, request, useCdn, allowRetries, errorCallback)
    where T : SerializableBaseObject, new()
{
    protected override void InvokeSuccessCallback(Dictionary<string, object?> value)
    {
        if (typedSuccessCallback == null)
        {
            base.InvokeSuccessCallback(value);
            return;
        }

        var record = new T();
        if (record.PopulateFromJson(value.Serialize()))
        {
            typedSuccessCallback(record);
        }
        else
        {
            InvokeErrorCallback(VXCoreErrors.JsonParseError);
        }
    }
}
