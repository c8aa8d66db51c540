namespace Orchado;

/// <summary>Stores the current size of the window, and the size to restore when it is no longer maximised.</summary>
internal sealed class WindowSizeTracker(WindowSize size)
{
    private WindowSize _currentSize = size;
    private WindowSize _restoredSize = size with { IsMaximized = false };
    private WindowSize _previousRestoredSize = size;

    public WindowSize Size
    {
        get
        {
            // Some window managers report the size of the screen first, and only then that the window is maximised.
            var hasMaximizedSize = _currentSize == _restoredSize with { IsMaximized = true };
            var restoredSize = hasMaximizedSize ? _previousRestoredSize : _restoredSize;
            return restoredSize with { IsMaximized = _currentSize.IsMaximized };
        }
    }

    /// <summary>Stores the current size of the window and whether it is maximised. Called each frame.</summary>
    public void Update(WindowSize current)
    {
        _currentSize = current;
        if (!current.IsMaximized && current != _restoredSize)
        {
            _previousRestoredSize = _restoredSize;
            _restoredSize = current;
        }
    }
}
