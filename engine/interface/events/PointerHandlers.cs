using System.Numerics;

namespace Nexo;

/// <summary>
/// A component that hears of pointers, in one of the ways below. It gets what happens on its object, and what happens below it as
/// long as no object on the way up takes it.
/// </summary>
public interface IPointerHandler;

/// <summary>A component that hears of presses.</summary>
public interface IPointerDown : IPointerHandler
{
    void OnPointerDown(PointerEvent pointer);
}

/// <summary>A component that hears when a press on it ends, wherever the finger is by then.</summary>
public interface IPointerUp : IPointerHandler
{
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>A component that is clicked: pressed and released without a drag.</summary>
public interface IPointerClick : IPointerHandler
{
    void OnPointerClick(PointerEvent pointer);
}

/// <summary>A component that is dragged. A drag begins when the finger has moved further than the threshold.</summary>
public interface IPointerDrag : IPointerHandler
{
    /// <summary>A finger went down that may come to drag.</summary>
    void OnDragReady(PointerEvent pointer);

    void OnDragBegin(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer);
}

/// <summary>A component that is moved by a wheel or with two fingers on a trackpad.</summary>
public interface IPointerWheel : IPointerHandler
{
    /// <param name="turn">Notches to the right and away from the hand; a trackpad gives fractions.</param>
    void OnWheel(Vector2 turn);
}
