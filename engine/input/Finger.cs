using System.Numerics;

namespace Nexo;

/// <summary>A finger that touches the screen, or the mouse with its button down. Positions are screen points.</summary>
public sealed class Finger
{
    private readonly int _pressFrame = Time.Frame;
    private readonly bool _wasOverInterface;

    internal Finger(int id, Vector2 position, bool isOverInterface)
    {
        Id = id;
        StartPosition = Position = position;
        _wasOverInterface = isOverInterface;
    }

    public int Id { get; }

    public Vector2 StartPosition { get; }

    public Vector2 Position { get; internal set; }

    /// <summary>
    /// Whether something touchable of the interface lies at the position. For a finger that has just gone down, what lay there
    /// counts, even if the press has already closed it.
    /// </summary>
    public bool IsOverInterface => Time.Frame == _pressFrame ? _wasOverInterface : EventSystem.IsInterfaceAt(Position);

    /// <summary>Whether the finger was taken away rather than lifted: the player did not mean to let go.</summary>
    public bool IsLost { get; internal set; }

    internal bool IsNew { get; set; } = true;

    internal bool IsLifted { get; set; }
}
