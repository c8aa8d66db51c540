namespace Nexo;

/// <summary>A component that the player reaches with the keyboard as with a finger: something to press, to write into or to scroll.</summary>
public interface IFocusable
{
    /// <summary>How many places of it have the focus one after another, such as the links of a text; 0 while it cannot be used.</summary>
    int FocusStops { get; }

    /// <summary>What a frame is drawn around, in the units of its rectangle.</summary>
    Rect FocusArea(int stop);

    /// <summary>Whether the key is done with; otherwise it moves the focus, or goes on to the objects above.</summary>
    bool OnKey(KeyPress press, int stop);
}
