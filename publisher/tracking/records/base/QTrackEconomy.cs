/*
 * Gives typed setters to the keys of events about earning and spending, with four pairs of amount
 * and currency. It can also carry data defined by the game, which SetCustomData stores together
 * with the namespace that ToTrackEvent passes to the event builder.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about what the player earns and spends.</summary>
public class QTrackEconomy(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public long? Amount1 { set => Put("amount1", value); }

    public long? Amount2 { set => Put("amount2", value); }

    public long? Amount3 { set => Put("amount3", value); }

    public long? Amount4 { set => Put("amount4", value); }

    public string? Class { set => Put("class", value); }

    public string? Currency1 { set => Put("currency1", value); }

    public string? Currency2 { set => Put("currency2", value); }

    public string? Currency3 { set => Put("currency3", value); }

    public string? Currency4 { set => Put("currency4", value); }

    /// <summary>
    /// An empty text removes this field, whereas the four currencies keep an empty string.
    /// </summary>
    public string? CurrencyFlow { set => PutText("currencyFlow", value); }

    public string? Family { set => PutText("family", value); }

    public string? Genus { set => PutText("genus", value); }

    public string? Kingdom { set => Put("kingdom", value); }

    public string? Phylum { set => Put("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? Subdivision { set => PutText("subdivision", value); }

    public long? TotalAmount { set => Put("totalAmount", value); }

    public string? EventNamespace { get; private set; }

    public IReadOnlyDictionary<string, object?>? EventData { get; private set; }

    /// <summary>
    /// Replaces the base class's null. It is read when the event is built, so SetCustomData must be
    /// called before ToTrackEvent.
    /// </summary>
    private protected override string? Namespace => EventNamespace;

    /// <summary>Adds data defined by the game, and sets the event's namespace.</summary>
    public void SetCustomData(string? eventNamespace, IReadOnlyDictionary<string, object?>? eventData)
    {
        EventNamespace = eventNamespace;
        // Keeps the caller's dictionary itself, not a copy, so later changes to it also show here.
        // Null removes the data from the event, but the namespace set above remains.
        EventData = eventData;
        Put("eventData", eventData);
    }
}
