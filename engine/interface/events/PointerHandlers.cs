using System.Numerics;

namespace Nexo;

/// <summary>Base interface of components that handle pointer events.</summary>
/// <remarks>An event is sent to the touched object or to its nearest ancestor that handles this kind of event.</remarks>
public interface IPointerHandler;

/// <summary>A component that handles presses.</summary>
public interface IPointerDown : IPointerHandler
{
    void OnPointerDown(PointerEvent pointer);
}

/// <summary>A component that is notified when a press on it ends, even if the pointer is elsewhere by then.</summary>
public interface IPointerUp : IPointerHandler
{
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>A component that handles clicks, which are presses and releases without a drag.</summary>
public interface IPointerClick : IPointerHandler
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>
/// A component that handles drags. A drag starts when the pointer has moved further than <see cref="EventSystem.DragThreshold"/>.
/// </summary>
public interface IPointerDrag : IPointerHandler
{
    /// <summary>Called when a press starts that may become a drag.</summary>
    void OnDragReady(PointerEvent pointer);

    void OnDragBegin(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer);
}

/// <summary>A component that handles scrolling with a mouse wheel or a trackpad.</summary>
public interface IPointerWheel : IPointerHandler
{
    /// <param name="distance">The scrolled distance in notches, to the right and up. Trackpads send fractions.</param>
    void OnScroll(Vector2 distance);
}
