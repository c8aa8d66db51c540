using Newtonsoft.Json;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>The moderators' decision about a player or a group. The state is one of <see cref="SwiftmoteServiceConsts.State"/>.</summary>
public class StateData(string? incidentTag, bool informed, string? reasonId, string? state)
{
    public string? incidentTag { get; set; } = incidentTag;

    /// <summary>Whether the player or the group has seen the moderators' decision.</summary>
    [JsonProperty("isInformed")]
    public bool informed { get; set; } = informed;

    public string? reasonId { get; set; } = reasonId;

    public string? state { get; set; } = state;

    [JsonIgnore]
    public bool IsClear => state == SwiftmoteServiceConsts.State.Clear;

    [JsonIgnore]
    public bool IsWarned => state == SwiftmoteServiceConsts.State.Warned;

    [JsonIgnore]
    public bool IsMuted => state == SwiftmoteServiceConsts.State.Muted;

    [JsonIgnore]
    public bool IsMutedPermanently => state == SwiftmoteServiceConsts.State.MutedPermanently;

    [JsonIgnore]
    public bool IsBanned => state == SwiftmoteServiceConsts.State.Banned;

    [JsonIgnore]
    public bool IsBannedPermanently => state == SwiftmoteServiceConsts.State.BannedPermanently;

    [JsonIgnore]
    public bool IsInformed => informed;
}

public class UserStateData(string? incidentTag, bool informed, string? reasonId, string? state, long? expireTimestamp)
    : StateData(incidentTag, informed, reasonId, state)
{
    public UserStateData()
        : this(SwiftmoteServiceConsts.State.Clear)
    {
    }

    public UserStateData(string state)
        : this(null, false, null, state, null)
    {
    }

    /// <summary>When the moderators' decision expires, in Unix seconds, or null if it is permanent.</summary>
    public long? expireTimestamp { get; set; } = expireTimestamp;
}

public class GroupStateData(string? groupId, string? incidentTag, bool informed, string? reasonId, string? state)
    : StateData(incidentTag, informed, reasonId, state)
{
    public GroupStateData(string? groupId, string state)
        : this(groupId, null, false, null, state)
    {
    }

    public string? groupId { get; set; } = groupId;
}
