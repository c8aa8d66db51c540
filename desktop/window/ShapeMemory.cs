namespace Orchado;

/// <summary>Remembers how the player has arranged the window; a maximised one keeps the size that it goes back to.</summary>
internal sealed class ShapeMemory(WindowShape shape)
{
    private WindowShape _seen = shape;
    private WindowShape _free = shape with { IsMaximised = false };
    private WindowShape _earlier = shape;

    public WindowShape Shape
    {
        get
        {
            // Some window managers tell the size of the screen first, and only then that the window is maximised.
            var size = _seen == _free with { IsMaximised = true } ? _earlier : _free;
            return size with { IsMaximised = _seen.IsMaximised };
        }
    }

    /// <summary>Takes over how the window is seen now; called with each picture.</summary>
    public void Follow(WindowShape seen)
    {
        _seen = seen;
        if (!seen.IsMaximised && seen != _free)
        {
            (_earlier, _free) = (_free, seen);
        }
    }
}
