using System.Numerics;

namespace Nexo;

/// <summary>A press of a finger or a mouse button, until its release. Positions are in screen coordinates.</summary>
public sealed class PointerEvent
{
    public required int PointerId { get; init; }

    public required Vector2 PressPosition { get; init; }

    public Vector2 Position { get; internal set; }

    /// <summary>The movement since the last drag event.</summary>
    public Vector2 Delta { get; internal set; }

    internal Vector2 LastPosition { get; set; }

    /// <summary>Whether the press has become a drag. The release is then not a click.</summary>
    public bool IsDragging { get; internal set; }

    /// <summary>The camera of the pressed element's canvas, or null if the canvas is displayed without a camera.</summary>
    public Camera? Camera { get; init; }

    /// <summary>The topmost touchable element at the start of the press.</summary>
    public required SceneObject PressedObject { get; init; }

    /// <summary>Whether releasing the pointer now would click the pressed element.</summary>
    public bool IsOnTarget => !IsDragging && ClickReceiver != null && EventSystem.FindClickReceiver(Position) == ClickReceiver;

    internal SceneObject? DownReceiver { get; set; }

    internal SceneObject? ClickReceiver { get; set; }

    internal SceneObject? DragReceiver { get; set; }
}
