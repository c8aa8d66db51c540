/*
 * Gives typed setters to the keys of counting events and stores the values in the dictionary of
 * QTrackBaseRecord. The specific records fill these fields under names of their own.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events that count something.</summary>
public class QTrackCount(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public string? Attribute { set => Put("attribute", value); }

    public string? Class { set => Put("class", value); }

    /// <summary>
    /// Unlike the other texts here, an empty counter is removed instead of stored.
    /// </summary>
    public string? Counter { set => PutText("counter", value); }

    public string? Family { set => Put("family", value); }

    public string? Genus { set => Put("genus", value); }

    public string? Kingdom { set => Put("kingdom", value); }

    public string? Phylum { set => Put("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public long? Value { set => Put("value", value); }
}
