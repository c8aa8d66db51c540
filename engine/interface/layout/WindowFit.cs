namespace Nexo;

/// <summary>Gives its object the places and sizes that belong to the shape of the window, anew whenever that changes.</summary>
internal sealed class WindowFit(Action place) : Component
{
    private Rect _window;

    /// <summary>Nothing happens in a window that has not changed since.</summary>
    internal void Follow()
    {
        if (_window != Drawing.Window)
        {
            _window = Drawing.Window;
            Guard.Run(place);
        }
    }

    internal override void OnAttached() => Guard.Run(place);

    protected override void OnEnabled()
    {
        Stage.Current.WindowFits.Add(this);
        Follow();
    }

    protected override void OnDisabled() => Stage.Current.WindowFits.Remove(this);
}
