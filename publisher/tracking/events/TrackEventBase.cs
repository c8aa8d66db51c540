namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>What the tracking service queues, keeps and sends.</summary>
public abstract class TrackEventBase
{
    public string? EventNamespace { get; protected set; }

    public string? EventName { get; protected set; }

    /// <summary>The version of the event's form; may be empty.</summary>
    public string? EventVersion { get; protected set; }

    public bool HighPriority { get; protected set; }

    /// <summary>Whether the SDK logged it by itself; such events can be switched off from afar.</summary>
    public bool IsAutoCollected { get; protected internal set; }

    /// <summary>Together with <see cref="BatchIndex"/>, what the server recognises a repeated delivery by. Empty until assigned.</summary>
    public string? BatchUuid { get; protected set; }

    /// <summary>-1 until assigned.</summary>
    public int BatchIndex { get; protected set; }

    /// <summary>The legacy call that this event carries, if any.</summary>
    public TrackCallBase? TrackCall { get; protected set; }

    public abstract EventStructureType StructureType();

    public abstract bool IsValid();

    /// <summary>The members of the event's JSON object, without its braces.</summary>
    public abstract string SerializeData();
}
