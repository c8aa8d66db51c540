namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Base class of event records about the game's economy. The game can add its own data.</summary>
public abstract class QTrackEconomyRecord : QTrackRecord<QTrackEconomy>
{
    private protected QTrackEconomyRecord(QTrackEconomy data)
        : base(data)
    {
    }

    public string? EventNamespace => Data.EventNamespace;

    public IReadOnlyDictionary<string, object?>? EventData => Data.EventData;

    public void SetCustomData(string? eventNamespace, IReadOnlyDictionary<string, object?>? eventData) =>
        Data.SetCustomData(eventNamespace, eventData);
}
