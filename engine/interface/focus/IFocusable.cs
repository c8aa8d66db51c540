namespace Nexo;

/// <summary>A component that can have the keyboard focus, such as a button, a text field or a list.</summary>
public interface IFocusable
{
    /// <summary>The number of parts that can have the focus, such as links in a paragraph, or 0 while the component is disabled.</summary>
    int FocusStopCount { get; }

    /// <summary>Returns the area that the focus frame surrounds, in the units of the component's rectangle.</summary>
    Rect GetFocusArea(int stopIndex);

    /// <summary>
    /// Called when a key is pressed. If this returns false, the key is passed to the object's ancestors, and can move the focus if none of
    /// them handles it.
    /// </summary>
    /// <param name="stopIndex">The index of the focused part, such as a link in a paragraph.</param>
    bool OnKey(KeyPress press, int stopIndex);
}
