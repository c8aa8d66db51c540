using Nexo;

/// <summary>A scroll view that raises events for drags after it has scrolled.</summary>
public sealed class ScrollRectWithEvents : ScrollView
{
    public event Action? OnBeginDragEvent;

    public event Action? OnDragEvent;

    public event Action? OnEndDragEvent;

    public override void OnDragBegin(PointerEvent pointer)
    {
        base.OnDragBegin(pointer);
        Guard.Raise(OnBeginDragEvent);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        Guard.Raise(OnDragEvent);
    }

    public override void OnDragEnd(PointerEvent pointer)
    {
        base.OnDragEnd(pointer);
        Guard.Raise(OnEndDragEvent);
    }
}
