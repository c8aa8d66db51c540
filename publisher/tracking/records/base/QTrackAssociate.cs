namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events that associate the player with a value, such as an ID in another system.</summary>
public class QTrackAssociate(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public string? Attribute { set => PutText("attribute", value); }

    public string? Class { set => Put("class", value); }

    public string? Family { set => PutText("family", value); }

    public string? Genus { set => Put("genus", value); }

    public string? Kingdom { set => Put("kingdom", value); }

    public string? Phylum { set => Put("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? Value1 { set => Put("value1", value); }

    public long? Value2 { set => Put("value2", value); }

    public long? Value3 { set => Put("value3", value); }

    public string? Value4 { set => PutText("value4", value); }
}
