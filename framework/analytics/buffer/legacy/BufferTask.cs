namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

public enum BufferTaskType
{
    Add = 0,
    RemoveHead = 1,
    Persist = 2,
    Send = 3,
}

/// <summary>A task for the worker thread of a buffer.</summary>
public sealed class BufferTask(BufferTaskType type, Event? taskEvent = null)
{
    public BufferTaskType Type { get; } = type;

    /// <summary>The event to add, or null for other task types.</summary>
    public Event? TaskEvent { get; } = taskEvent;
}
