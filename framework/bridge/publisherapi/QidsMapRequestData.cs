using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Identifies players by their IDs on one network, to request their IDs on all networks.</summary>
public class QidsMapRequestData(int fromNetwork, params string[] userIds) : URBaseObject
{
    [JsonProperty("fromNetwork")]
    public int FromNetwork => fromNetwork;

    [JsonProperty("uids")]
    public IReadOnlyList<string> UserIds => userIds;
}
