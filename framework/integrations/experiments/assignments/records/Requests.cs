using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Who asks the publisher for experiments, and for whom.</summary>
public class PallixBaseRequest : SerializableBaseObject
{
    private const int First = -2;

    [JsonProperty(Order = First)]
    public string? appId;

    [JsonProperty(Order = First)]
    public string? environment;

    [JsonProperty(Order = First)]
    public string? clientId;

    [JsonProperty(Order = First)]
    public string? playerId;

    [JsonProperty(Order = First)]
    public string? qid;

    [JsonIgnore]
    public string? requestKey;

    /// <summary>In Unix seconds.</summary>
    [JsonIgnore]
    public long requestTimestamp;

    public PallixBaseRequest()
    {
    }

    public PallixBaseRequest(string? appId, string? environment, string? clientId, string? playerId, string? qid)
    {
        (this.appId, this.environment, this.clientId, this.playerId, this.qid) = (appId, environment, clientId, playerId, qid);
        (requestKey, requestTimestamp) = ($"{Guid.NewGuid()}", DateTimeUtils.GetCurrentEpochSeconds());
    }
}

public class PallixGetAssignmentsRequest : PallixBaseRequest
{
    /// <summary>What the publisher may choose by.</summary>
    public Dictionary<string, object?>? attributes;

    /// <summary>One map for each experiment, which names it under "experiment".</summary>
    public List<Dictionary<string, object?>>? assignments;

    /// <summary>Whether to bring those experiments too that all players of the game take part in.</summary>
    public bool includeGamewideExperiments;
}
