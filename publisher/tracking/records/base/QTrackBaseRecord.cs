namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// The general records, of which all others are made. What they are given becomes the data of their event at once and cannot be read again;
/// without a value there is no member. Used by one thread at a time.
/// </summary>
public abstract class QTrackBaseRecord : QTrackEvent
{
    private readonly Dictionary<string, object> _data = [];

    private protected QTrackBaseRecord(string? eventName, string? eventVersion) => (EventName, EventVersion) = (eventName, eventVersion);

    public string? EventName { get; }

    public string? EventVersion { get; }

    public long? AppLoadId { set => Put("appLoadId", value); }

    public long? ClientId { set => Put("clientId", value); }

    public string? OverrideAppId { set => PutText("overrideAppId", value); }

    public string? OverrideSnid { set => PutText("overrideSnid", value); }

    internal bool IsAutoCollected { get; set; }

    private protected virtual string? Namespace => null;

    public override TrackEventBase? ToTrackEvent()
    {
        var builder = new TrackEventBuilder(Namespace, EventName, EventVersion).IsAutoCollected(IsAutoCollected);
        foreach (var (key, value) in _data)
        {
            builder.Datum(key, value);
        }

        return builder.Build();
    }

    private protected void Put(string key, object? value)
    {
        if (value == null)
        {
            _data.Remove(key);
        }
        else
        {
            _data[key] = value;
        }
    }

    /// <summary>Puts a text that says nothing when it is empty.</summary>
    private protected void PutText(string key, string? value) => Put(key, string.IsNullOrEmpty(value) ? null : value);
}
