using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Services.Scheduler;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>
/// Fetches one value and fills a record with it. A value that does not match the record is an error, and is not requested again.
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
