namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about interactions between players.</summary>
public class QTrackSocial(string? eventName, string? eventVersion) : QTrackBaseRecord(eventName, eventVersion)
{
    public string? Action { set => PutText("action", value); }

    public string? ActionObject { set => PutText("actionObject", value); }

    public string? Amount { set => PutText("amount", value); }

    public string? Attribute1 { set => PutText("attribute1", value); }

    public string? Class { set => PutText("class", value); }

    public string? Family { set => PutText("family", value); }

    public string? Genus { set => PutText("genus", value); }

    public string? Kingdom { set => PutText("kingdom", value); }

    public string? Phylum { set => PutText("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public long? TargetClientId { set => Put("targetClientId", value); }

    public long? TargetGameId { set => Put("targetGameId", value); }

    public IReadOnlyList<long>? TargetPlayerIds { set => Put("targetPlayerIds", value); }

    public long? TargetSnid { set => Put("targetSnid", value); }
}
