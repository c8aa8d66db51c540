using System.Numerics;

namespace Nexo;

/// <summary>A finger on the screen, or the mouse while its button is pressed. Positions are in screen coordinates.</summary>
public sealed class Finger
{
    private readonly int _pressFrame = Time.Frame;
    private readonly bool _wasOverUi;

    internal Finger(int id, Vector2 position, bool isOverUi)
    {
        Id = id;
        StartPosition = position;
        Position = position;
        _wasOverUi = isOverUi;
    }

    public int Id { get; }

    public Vector2 StartPosition { get; }

    public Vector2 Position { get; internal set; }

    /// <summary>Whether the finger is over a touchable UI element.</summary>
    /// <remarks>
    /// In the frame of the press, the state before the press counts, because the press may already have closed the element.
    /// </remarks>
    public bool IsOverUi => Time.Frame == _pressFrame ? _wasOverUi : EventSystem.IsUiAt(Position);

    /// <summary>Whether the touch ended without the player lifting the finger, for example because the game was paused.</summary>
    public bool IsCanceled { get; internal set; }

    internal bool IsNew { get; set; } = true;

    internal bool IsLifted { get; set; }
}
