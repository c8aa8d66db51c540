using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Identifies the game and the player in a request for experiments.</summary>
public class PallixBaseRequest : SerializableBaseObject
{
    private const int BaseMemberOrder = -2;

    [JsonProperty(Order = BaseMemberOrder)]
    public string? appId;

    [JsonProperty(Order = BaseMemberOrder)]
    public string? environment;

    [JsonProperty(Order = BaseMemberOrder)]
    public string? clientId;

    [JsonProperty(Order = BaseMemberOrder)]
    public string? playerId;

    [JsonProperty(Order = BaseMemberOrder)]
    public string? qid;

    [JsonIgnore]
    public string? requestKey;

    /// <summary>The time of the request, in Unix seconds.</summary>
    [JsonIgnore]
    public long requestTimestamp;

    public PallixBaseRequest()
    {
    }

    public PallixBaseRequest(string? appId, string? environment, string? clientId, string? playerId, string? qid)
    {
        this.appId = appId;
        this.environment = environment;
        this.clientId = clientId;
        this.playerId = playerId;
        this.qid = qid;
        requestKey = $"{Guid.NewGuid()}";
        requestTimestamp = DateTimeUtils.GetCurrentEpochSeconds();
    }
}

public class PallixGetAssignmentsRequest : PallixBaseRequest
{
    /// <summary>The player attributes that the publisher can use to choose experiment variants.</summary>
    public Dictionary<string, object?>? attributes;

    /// <summary>One dictionary for each experiment, with the name of the experiment under the key "experiment".</summary>
    public List<Dictionary<string, object?>>? assignments;

    /// <summary>Whether the response also includes experiments that all players of the game take part in.</summary>
    public bool includeGamewideExperiments;
}
