using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>
/// Fetches values from the studio's key-value store, by namespace, variant and key. Each request calls exactly one of its callbacks, on the
/// main thread in a later frame. The error callback receives an error code.
/// </summary>
public interface IKVStoreService : IService
{
    [Obsolete("Use the generic overload, which fills a record.")]
    void GetValueForNamespaceKeyPair(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback);

    /// <summary>Fetches a value from the CDN, which responds faster than the service itself but may return an outdated value.</summary>
    [Obsolete("Use the generic overload, which fills a record.")]
    void GetValueForNamespaceKeyPairFromCdn(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback);

    /// <param name="allowRetries">Whether a failed request is retried up to 10 times, which can take a quarter of an hour.</param>
    void GetValueForNamespaceKeyPairAsJson(
        string contextNamespace, string variantKey, string key, Action<JObject> successCallback, Action<int> errorCallback, bool allowRetries);

    /// <inheritdoc cref="GetValueForNamespaceKeyPairAsJson"/>
    void GetValueForNamespaceKeyPairFromCdnAsJson(
        string contextNamespace, string variantKey, string key, Action<JObject> successCallback, Action<int> errorCallback, bool allowRetries);

    /// <inheritdoc cref="GetValueForNamespaceKeyPairAsJson"/>
    void GetValueForNamespaceKeyPair<T>(
        string contextNamespace, string variantKey, string key, Action<T> successCallback, Action<int> errorCallback, bool allowRetries)
        where T : SerializableBaseObject, new();

    /// <inheritdoc cref="GetValueForNamespaceKeyPairAsJson"/>
    void GetValueForNamespaceKeyPairFromCdn<T>(
        string contextNamespace, string variantKey, string key, Action<T> successCallback, Action<int> errorCallback, bool allowRetries)
        where T : SerializableBaseObject, new();
}
