using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>
/// Looks values up at the studio's backend, by a namespace, a variant and a key. Each lookup ends in exactly one of its callbacks, on the main
/// thread in a later frame; an error is told by its code.
/// </summary>
public interface IKVStoreService : IService
{
    [Obsolete("Have a record filled instead.")]
    void GetValueForNamespaceKeyPair(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback);

    /// <summary>Asks the delivery network, which answers faster and later knows of changes.</summary>
    [Obsolete("Have a record filled instead.")]
    void GetValueForNamespaceKeyPairFromCdn(
        string contextNamespace, string variantKey, string key, Action<KVStoreData> successCallback, Action<int> errorCallback);

    /// <param name="allowRetries">Asks up to eleven times, which may take a quarter of an hour.</param>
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
