using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.KVStore;

namespace Vrelworks.Orchado;

/// <summary>Looks values up, with an answer that can be awaited.</summary>
internal sealed class Lookups
{
    private delegate void Lookup(string contextNamespace, string variantKey, string key, Action<JObject> onFound, Action<int> onError, bool allowRetries);

    private static IKVStoreService Service => ServiceLocator.Instance.GetService<IKVStoreService>();

    public Task<string> Ask(string contextNamespace, string variantKey, string key) =>
        Await(Service.GetValueForNamespaceKeyPairAsJson, contextNamespace, variantKey, key);

    public Task<string> AskDeliveryNetwork(string contextNamespace, string variantKey, string key) =>
        Await(Service.GetValueForNamespaceKeyPairFromCdnAsJson, contextNamespace, variantKey, key);

    private static Task<string> Await(Lookup lookup, string contextNamespace, string variantKey, string key)
    {
        var end = new TaskCompletionSource<string>();
        lookup(
            contextNamespace,
            variantKey,
            key,
            found => end.SetResult(found.ToString(Formatting.None)),
            error => end.SetResult($"Error {error}"),
            allowRetries: false);
        return end.Task;
    }
}
