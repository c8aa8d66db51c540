namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

public enum BufferTaskType
{
    Add = 0,
    RemoveHead = 1,
    Persist = 2,
    Send = 3,
}

/// <summary>Something for the worker of a buffer to do.</summary>
public sealed class BufferTask(BufferTaskType type, Event? actionEvent)
{
    public BufferTaskType Type { get; } = type;

    /// <summary>What is added; none for everything else.</summary>
    public Event? TaskEvent { get; } = actionEvent;
}
