namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about visits to the game.</summary>
public class QTrackVisit(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public string? Channel { set => PutText("channel", value); }

    public string? Class { set => PutText("class", value); }

    public long? ExternalSendId { set => Put("externalSendId", value); }

    public string? Family { set => PutText("family", value); }

    public long? FromPlayerId { set => Put("fromPlayerId", value); }

    public long? FromSnid { set => Put("fromSnid", value); }

    public long? FromTs { set => Put("fromTs", value); }

    public long? FromQid { set => Put("fromQid", value); }

    public string? Genus { set => PutText("genus", value); }

    public bool? IsActive { set => Put("isActive", value); }

    public string? Kingdom { set => PutText("kingdom", value); }

    public string? Phylum { set => PutText("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? SNUid { set => PutText("SNUid", value); }
}
