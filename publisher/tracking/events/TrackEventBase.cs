namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>An event that the tracking service queues, stores and sends.</summary>
public abstract class TrackEventBase
{
    public string? EventNamespace { get; protected set; }

    public string? EventName { get; protected set; }

    /// <summary>The version of the event's structure. Can be empty.</summary>
    public string? EventVersion { get; protected set; }

    public bool HighPriority { get; protected set; }

    /// <summary>Whether the SDK logged the event automatically. Such events can be disabled remotely.</summary>
    public bool IsAutoCollected { get; protected internal set; }

    /// <summary>
    /// The UUID that the server uses, together with <see cref="BatchIndex"/>, to recognise repeated deliveries. Null or empty until it is
    /// assigned.
    /// </summary>
    public string? BatchUuid { get; protected set; }

    /// <summary>The index of the event among those with the same <see cref="BatchUuid"/>. Meaningless until the UUID is assigned.</summary>
    public int BatchIndex { get; protected set; }

    /// <summary>The track call that this event wraps, or null if the event has its own data.</summary>
    public TrackCallBase? TrackCall { get; protected set; }

    public abstract EventStructureType StructureType();

    public abstract bool IsValid();

    /// <summary>Returns the members of the event's JSON object, without its braces.</summary>
    public abstract string SerializeData();
}
