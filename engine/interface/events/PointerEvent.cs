using System.Numerics;

namespace Nexo;

/// <summary>What a finger or the mouse does, from its press to its release. Positions are screen points.</summary>
public sealed class PointerEvent
{
    public required int Pointer { get; init; }

    public required Vector2 PressPosition { get; init; }

    public Vector2 Position { get; internal set; }

    /// <summary>The way since the last drag callback.</summary>
    public Vector2 Delta { get; internal set; }

    internal Vector2 LastPosition { get; set; }

    /// <summary>Whether the pointer has left its place for good; its release is then no click.</summary>
    public bool IsDragging { get; internal set; }

    /// <summary>The camera through which the pressed object is seen; none for an overlay.</summary>
    public Camera? Camera { get; init; }

    /// <summary>The topmost touchable object at the press.</summary>
    public required SceneObject Pressed { get; init; }

    /// <summary>Whether a release now would click what was pressed.</summary>
    public bool IsOnTarget => !IsDragging && ClickReceiver != null && EventSystem.ClickReceiverAt(Position) == ClickReceiver;

    internal SceneObject? DownReceiver { get; set; }

    internal SceneObject? ClickReceiver { get; set; }

    internal SceneObject? DragReceiver { get; set; }
}
