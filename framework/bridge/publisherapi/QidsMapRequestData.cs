using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Requests all IDs of players whose ID on one network is known.</summary>
public class QidsMapRequestData(int fromNetwork, params string[] userIds) : URBaseObject
{
    [JsonProperty("fromNetwork")]
    public int FromNetwork => fromNetwork;

    [JsonProperty("uids")]
    public IReadOnlyList<string> UserIds => userIds;
}
