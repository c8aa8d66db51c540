namespace Nexo;

/// <summary>What a key means to the engine. The host knows which keys of a system's keyboard say so.</summary>
public enum Key
{
    /// <summary>Escape on a keyboard, the back key of a phone.</summary>
    Back,
    Backspace,
    Enter,
    Developer,
    Space,
    Tab,
    Left,
    Right,
    Up,
    Down,
    PageUp,
    PageDown,
    Home,
    End,
    Delete,
    SelectAll,
    Copy,
    Cut,
    Paste,
}

/// <summary>A key that goes down.</summary>
/// <param name="WithShift">Tab goes back with it, and the other keys select on their way through a text.</param>
/// <param name="ByWord">The key is meant for a whole word of a text.</param>
/// <param name="IsRepeated">The key has been held down for a while.</param>
public readonly record struct KeyPress(Key Key, bool WithShift = false, bool ByWord = false, bool IsRepeated = false)
{
    public static implicit operator KeyPress(Key key) => new(key);
}
