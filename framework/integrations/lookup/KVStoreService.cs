using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.KVStore;

/// <inheritdoc cref="IKVStoreService"/>
public class KVStoreService : AbstractService, IKVStoreService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    private KVStoreServiceInternal? _internal;

    public void Awake() => _internal = new KVStoreServiceInternal();

    public void Start() => _internal!.Initialize(_userService);

    public void Destroy()
    {
    }

    public void GetValueForNamespaceKeyPair(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback) =>
        _internal!.StartRequest(contextNamespace, variantKey, key, useCdn: false, allowRetries: false, successCallback, errorCallback);

    public void GetValueForNamespaceKeyPairFromCdn(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback) =>
        _internal!.StartRequest(contextNamespace, variantKey, key, useCdn: true, allowRetries: false, successCallback, errorCallback);

    public void GetValueForNamespaceKeyPairAsJson(
        string contextNamespace, string variantKey, string key, Action<JObject> successCallback, Action<int> errorCallback, bool allowRetries) =>
        _internal!.StartRequest(contextNamespace, variantKey, key, useCdn: false, allowRetries, successCallback, errorCallback);

    public void GetValueForNamespaceKeyPairFromCdnAsJson(
        string contextNamespace, string variantKey, string key, Action<JObject> successCallback, Action<int> errorCallback, bool allowRetries) =>
        _internal!.StartRequest(contextNamespace, variantKey, key, useCdn: true, allowRetries, successCallback, errorCallback);

    void IKVStoreService.GetValueForNamespaceKeyPair<T>(
        string contextNamespace, string variantKey, string key, Action<T> successCallback, Action<int> errorCallback, bool allowRetries) =>
        _internal!.StartTypedRequest(contextNamespace, variantKey, key, useCdn: false, allowRetries, successCallback, errorCallback);

    void IKVStoreService.GetValueForNamespaceKeyPairFromCdn<T>(
        string contextNamespace, string variantKey, string key, Action<T> successCallback, Action<int> errorCallback, bool allowRetries) =>
        _internal!.StartTypedRequest(contextNamespace, variantKey, key, useCdn: true, allowRetries, successCallback, errorCallback);
}
