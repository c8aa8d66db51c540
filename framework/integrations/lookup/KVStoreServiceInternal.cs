using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.User;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>Starts requests to the key-value store.</summary>
internal sealed class KVStoreServiceInternal
{
    private IUserService? _userService;
    private IKVStoreApiAdapter? _apiAdapter;
    private IKVStoreCdnAdapter? _cdnAdapter;
    private ITaskSchedulerService? _taskSchedulerService;

    public void Initialize(IUserService? userService)
    {
        _userService = userService;
        ServiceUtils.CheckPreloadedDependency(userService);
        _apiAdapter = new KVStoreApiAdapter(CreateAdapterData(KVStoreServiceConsts.ApiUrls));
        _cdnAdapter = new KVStoreCdnAdapter(CreateAdapterData(KVStoreServiceConsts.CdnUrls));
        _taskSchedulerService = ServiceLocator.Instance.HasService<ITaskSchedulerService>()
            ? ServiceLocator.Instance.GetService<ITaskSchedulerService>()
            : null;
    }

    public void StartRequest(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<KVStoreData> onSuccess, Action<int> onError)
    {
        var request = CreateRequest(contextNamespace, variantKey, key);
        var helper = new KVStoreRequestHelper(_apiAdapter!, _cdnAdapter!, _taskSchedulerService, request, useCdn, allowRetries, onError)
        {
            KVStoreSuccessCallback = onSuccess,
        };
        helper.Start();
    }

    public void StartRequest(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<JObject> onSuccess, Action<int> onError)
    {
        var request = CreateRequest(contextNamespace, variantKey, key);
        var helper = new KVStoreRequestHelper(_apiAdapter!, _cdnAdapter!, _taskSchedulerService, request, useCdn, allowRetries, onError)
        {
            JsonSuccessCallback = onSuccess,
        };
        helper.Start();
    }

    public void StartTypedRequest<T>(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<T> onSuccess, Action<int> onError)
        where T : SerializableBaseObject, new()
    {
        var request = CreateRequest(contextNamespace, variantKey, key);
        var helper = new KVStoreRequestHelperTyped<T>(
            _apiAdapter!, _cdnAdapter!, _taskSchedulerService, request, useCdn, allowRetries, onError, onSuccess);
        helper.Start();
    }

    private static RestAdapterData CreateAdapterData(IReadOnlyDictionary<Environment, string> urls) =>
        new(KVStoreServiceConsts.ServiceModuleName, KVStoreServiceConsts.SdkVersion, Utils.GetSharedSecretKey(), urls);

    private GetNamespaceKeyPairRequest CreateRequest(string contextNamespace, string variantKey, string key) =>
        new(_userService!.GetUserId(), contextNamespace, variantKey, key);
}
