namespace Orchado;

/// <summary>Stores the current size of the window, and the size to restore when it is no longer maximised.</summary>
internal sealed class WindowShapeTracker(WindowShape shape)
{
    private WindowShape _currentShape = shape;
    private WindowShape _restoredShape = shape with { IsMaximized = false };
    private WindowShape _previousRestoredShape = shape;

    public WindowShape Shape
    {
        get
        {
            // Some window managers report the size of the screen first, and only then that the window is maximised.
            var hasMaximizedSize = _currentShape == _restoredShape with { IsMaximized = true };
            var restoredShape = hasMaximizedSize ? _previousRestoredShape : _restoredShape;
            return restoredShape with { IsMaximized = _currentShape.IsMaximized };
        }
    }

    /// <summary>Stores the current size of the window and whether it is maximised. Called each frame.</summary>
    public void Update(WindowShape current)
    {
        _currentShape = current;
        if (!current.IsMaximized && current != _restoredShape)
        {
            _previousRestoredShape = _restoredShape;
            _restoredShape = current;
        }
    }
}
