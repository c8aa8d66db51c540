using Nexo;

/// <summary>
/// A scroll view that also raises events when a drag begins, continues and ends. The content scrolls before each event is raised.
/// </summary>
public sealed class ScrollRectWithEvents : ScrollView
{
    public event Action? OnBeginDragEvent;

    public event Action? OnDragEvent;

    public event Action? OnEndDragEvent;

    public override void OnDragBegin(PointerEvent pointer)
    {
        base.OnDragBegin(pointer);
        SafeInvoker.Raise(OnBeginDragEvent);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        SafeInvoker.Raise(OnDragEvent);
    }

    public override void OnDragEnd(PointerEvent pointer)
    {
        base.OnDragEnd(pointer);
        SafeInvoker.Raise(OnEndDragEvent);
    }
}
