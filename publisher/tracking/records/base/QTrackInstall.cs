namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about an installation and what led to it.</summary>
public class QTrackInstall(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public string? Channel { set => Put("channel", value); }

    public string? Class { set => PutText("class", value); }

    public long? ExternalSendId { set => Put("externalSendId", value); }

    public string? Family { set => PutText("family", value); }

    public long? FromPlayerId { set => Put("fromPlayerId", value); }

    public long? FromUid { set => Put("fromUid", value); }

    public string? Genus { set => PutText("genus", value); }

    public string? Kingdom { set => PutText("kingdom", value); }

    public string? Phylum { set => PutText("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? SendKey { set => PutText("sendKey", value); }

    public long? SendSnid { set => Put("sendSnid", value); }
}
