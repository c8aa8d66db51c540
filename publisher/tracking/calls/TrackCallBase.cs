namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>One record of the older interface with a fixed set of types.</summary>
public abstract class TrackCallBase
{
    /// <summary>Names a row of <see cref="TrackApi"/>.</summary>
    public string? TrackType { get; internal set; }

    public string? BatchUuid { get; internal set; }

    public int BatchIndex { get; internal set; }

    /// <summary>Whether the SDK made the call by itself.</summary>
    public bool IsAutoCollected { get; internal set; }

    public TrackCallTag Tag { get; internal set; }

    public abstract bool IsValid { get; }

    /// <summary>The members of the call's JSON object, without its braces.</summary>
    public abstract string SerializeData();
}
