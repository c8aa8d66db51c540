/*
 * Stores each value under a fixed key in the dictionary of QTrackBaseRecord, from which
 * ToTrackEvent builds the event. The slots are independent: setting only Number3 yields number3,
 * without entries for the slots before it.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// The fields shared by events with several values: up to eight numbers and eight strings, whose meanings depend on the event.
/// </summary>
public class QTrackCountdetail(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    /// <summary>
    /// Zero is stored as a value, and only null removes the entry. The same holds for the other
    /// numbers.
    /// </summary>
    public long? Number1 { set => Put("number1", value); }

    public long? Number2 { set => Put("number2", value); }

    public long? Number3 { set => Put("number3", value); }

    public long? Number4 { set => Put("number4", value); }

    public long? Number5 { set => Put("number5", value); }

    public long? Number6 { set => Put("number6", value); }

    public long? Number7 { set => Put("number7", value); }

    public long? Number8 { set => Put("number8", value); }

    public long? PlayerId { set => Put("playerId", value); }

    /// <summary>
    /// PutText treats an empty string like null, so these slots can't report one.
    /// </summary>
    public string? String1 { set => PutText("string1", value); }

    public string? String2 { set => PutText("string2", value); }

    public string? String3 { set => PutText("string3", value); }

    public string? String4 { set => PutText("string4", value); }

    public string? String5 { set => PutText("string5", value); }

    public string? String6 { set => PutText("string6", value); }

    public string? String7 { set => PutText("string7", value); }

    public string? String8 { set => PutText("string8", value); }
}
