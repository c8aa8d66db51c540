namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// An event in the format of the older tracking API, which has a fixed set of event types. The newer API uses <see cref="TrackEventBase"/>.
/// </summary>
public abstract class TrackCallBase
{
    /// <summary>The name of the call's type, as in <see cref="TrackApi.TrackType"/>.</summary>
    public string? TrackType { get; internal set; }

    public string? BatchUuid { get; internal set; }

    public int BatchIndex { get; internal set; }

    /// <summary>Whether the SDK created the call automatically.</summary>
    public bool IsAutoCollected { get; internal set; }

    public TrackCallTag Tag { get; internal set; }

    public abstract bool IsValid { get; }

    /// <summary>Returns the members of the call's JSON object, without its braces.</summary>
    public abstract string SerializeData();
}
