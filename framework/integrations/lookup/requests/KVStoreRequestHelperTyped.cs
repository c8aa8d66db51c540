using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Services.Scheduler;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>A lookup that fills a record. A value that does not fit is an error, and the same however often it is asked for.</summary>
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
    protected override void Deliver(Dictionary<string, object?> value)
    {
        if (typedSuccessCallback == null)
        {
            base.Deliver(value);
            return;
        }

        var record = new T();
        if (record.PopulateFromJson(value.Serialize()))
        {
            typedSuccessCallback(record);
        }
        else
        {
            Fail(VXCoreErrors.JsonParseError);
        }
    }
}
