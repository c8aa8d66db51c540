namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A record about the economy, to which the game may add data of its own.</summary>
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
