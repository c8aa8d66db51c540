using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.Rest.Request;

namespace Vrelworks.Framework.Services.KVStore;

public class GetNamespaceKeyPairRequest(string userId, string contextNamespace, string variantKey, string key)
    : RestBaseRequest(userId, KVStoreServiceConsts.SdkVersion, null)
{
    [JsonProperty("namespace")]
    public string contextNamespace = contextNamespace;
    public string variantKey = variantKey;
    public string key = key;
}
