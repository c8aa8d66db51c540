namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Stores events on the device until the analytics server has accepted them.</summary>
public interface IBuffer
{
    void Send(Event ev);

    void Persist();

    /// <summary>Starts processing stored and queued events.</summary>
    void KickQueue();

    /// <summary>Writes all events to disk and stops the buffer.</summary>
    void DestroyBuffer();

    /// <summary>
    /// Returns whether events are waiting to be written to the database. Buffers that use a text file return whether events are waiting to
    /// be sent.
    /// </summary>
    bool HasPendingEvents();
}

public abstract class AbstractBuffer : IBuffer
{
    public abstract void Send(Event ev);

    public abstract void Persist();

    public abstract void KickQueue();

    public abstract void DestroyBuffer();

    public abstract bool HasPendingEvents();
}
