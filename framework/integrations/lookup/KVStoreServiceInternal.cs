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
        var secret = Utils.GetSharedSecretKey();
        _apiAdapter = new KVStoreApiAdapter(Data(KVStoreServiceConsts.ApiUrls));
        _cdnAdapter = new KVStoreCdnAdapter(Data(KVStoreServiceConsts.CdnUrls));
        _taskSchedulerService = ServiceLocator.Instance.HasService<ITaskSchedulerService>()
            ? ServiceLocator.Instance.GetService<ITaskSchedulerService>()
            : null;

        RestAdapterData Data(IReadOnlyDictionary<Environment, string> urls) =>
            new(KVStoreServiceConsts.ServiceModuleName, KVStoreServiceConsts.SdkVersion, secret, urls);
    }

    public void StartRequest(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<KVStoreData> onSuccess, Action<int> onError) =>
        new KVStoreRequestHelper(_apiAdapter!, _cdnAdapter!, _taskSchedulerService, CreateRequest(contextNamespace, variantKey, key), useCdn, allowRetries, onError)
        {
            KVStoreSuccessCallback = onSuccess,
        }.Start();

    public void StartRequest(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<JObject> onSuccess, Action<int> onError) =>
        new KVStoreRequestHelper(_apiAdapter!, _cdnAdapter!, _taskSchedulerService, CreateRequest(contextNamespace, variantKey, key), useCdn, allowRetries, onError)
        {
            JsonSuccessCallback = onSuccess,
        }.Start();

    public void StartTypedRequest<T>(
        string contextNamespace, string variantKey, string key, bool useCdn, bool allowRetries, Action<T> onSuccess, Action<int> onError)
        where T : SerializableBaseObject, new() =>
        new KVStoreRequestHelperTyped<T>(
            _apiAdapter!, _cdnAdapter!, _taskSchedulerService, CreateRequest(contextNamespace, variantKey, key), useCdn, allowRetries, onError, onSuccess).Start();

    private GetNamespaceKeyPairRequest CreateRequest(string contextNamespace, string variantKey, string key) =>
        new(_userService!.GetUserId(), contextNamespace, variantKey, key);
}
