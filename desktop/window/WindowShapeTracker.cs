namespace Orchado;

/// <summary>Tracks the shape of the window, including the size to restore when it is no longer maximised.</summary>
internal sealed class WindowShapeTracker(WindowShape shape)
{
    private WindowShape _current = shape;
    private WindowShape _restored = shape with { IsMaximized = false };
    private WindowShape _previousRestored = shape;

    public WindowShape Shape
    {
        get
        {
            // Some window managers report the size of the screen first, and only then that the window is maximised.
            var hasMaximizedSize = _current == _restored with { IsMaximized = true };
            var size = hasMaximizedSize ? _previousRestored : _restored;
            return size with { IsMaximized = _current.IsMaximized };
        }
    }

    /// <summary>Records the current shape of the window. Called each frame.</summary>
    public void Update(WindowShape current)
    {
        _current = current;
        if (!current.IsMaximized && current != _restored)
        {
            _previousRestored = _restored;
            _restored = current;
        }
    }
}
