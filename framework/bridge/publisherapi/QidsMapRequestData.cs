using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Contains player IDs on one network, to request the corresponding IDs on other networks.</summary>
public class QidsMapRequestData(int fromNetwork, params string[] userIds) : URBaseObject
{
    [JsonProperty("fromNetwork")]
    public int FromNetwork => fromNetwork;

    [JsonProperty("uids")]
    public IReadOnlyList<string> UserIds => userIds;
}
