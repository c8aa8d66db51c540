namespace Nexo;

/// <summary>A component that can have the keyboard focus, such as a button, a text field or a list.</summary>
public interface IFocusable
{
    /// <summary>The number of parts that can have the focus, such as links in a paragraph, or 0 while the component is disabled.</summary>
    int FocusStopCount { get; }

    /// <summary>Returns the area that the focus frame surrounds, in the units of the component's rectangle.</summary>
    Rect GetFocusArea(int stopIndex);

    /// <summary>Handles a key. Returns false to move the focus or to pass the key to the ancestors of the object.</summary>
    bool OnKey(KeyPress press, int stopIndex);
}
