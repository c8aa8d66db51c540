namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Base class of general event records, each of which defines the fields of similar events, such as all payments. The properties are
/// write-only.
/// </summary>
/// <remarks>Setting a property to null removes it from the data. Must not be used by several threads at the same time.</remarks>
public abstract class QTrackBaseRecord : QTrackEvent
{
    private readonly Dictionary<string, object> _data = [];

    private protected QTrackBaseRecord(string? eventName, string? eventVersion)
    {
        EventName = eventName;
        EventVersion = eventVersion;
    }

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

    /// <summary>Writes a string, or removes the member if the string is empty.</summary>
    private protected void PutText(string key, string? value) => Put(key, string.IsNullOrEmpty(value) ? null : value);
}
