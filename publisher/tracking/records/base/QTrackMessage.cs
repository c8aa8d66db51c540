namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about messages to players.</summary>
public class QTrackMessage(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public string? Channel { set => PutText("channel", value); }

    public long? FromPlayerId { set => Put("fromPlayerId", value); }

    public string? OverrideClass { set => PutText("overrideClass", value); }

    public long? OverrideExternalSendId { set => Put("overrideExternalSendId", value); }

    public string? OverrideFamily { set => PutText("overrideFamily", value); }

    public string? OverrideGenus { set => Put("overrideGenus", value); }

    public string? OverrideKey1 { set => PutText("overrideKey1", value); }

    public string? OverrideKey2 { set => PutText("overrideKey2", value); }

    public string? OverrideKey3 { set => PutText("overrideKey3", value); }

    public string? OverrideKey4 { set => PutText("overrideKey4", value); }

    public string? OverrideKey5 { set => PutText("overrideKey5", value); }

    public string? OverrideKingdom { set => PutText("overrideKingdom", value); }

    public string? OverridePhylum { set => PutText("overridePhylum", value); }

    public long? OverrideSendTime { set => Put("overrideSendTime", value); }

    public long? OverrideToClientId { set => Put("overrideToClientId", value); }

    public long? OverrideToGameId { set => Put("overrideToGameId", value); }

    public long? OverrideToSnid { set => Put("overrideToSnid", value); }

    public string? SendKey { set => PutText("sendKey", value); }

    public string? Status { set => PutText("status", value); }

    public IReadOnlyList<long>? TargetPlayerIds { set => Put("targetPlayerIds", value); }
}
