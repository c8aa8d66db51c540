namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Keeps events on the device until the collector has accepted them.</summary>
public interface IBuffer
{
    void Send(Event ev);

    void Persist();

    /// <summary>Starts the work.</summary>
    void KickQueue();

    /// <summary>Ends the work, with everything on the disk.</summary>
    void DestroyBuffer();

    /// <summary>Whether there are events that have not reached the disk, or for buffers without a worker, the collector.</summary>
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
