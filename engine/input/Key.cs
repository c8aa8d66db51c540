namespace Nexo;

/// <summary>The functions of keys. The host maps the keys of the operating system to these functions.</summary>
public enum Key
{
    /// <summary>The Escape key of a keyboard or the back button of a phone.</summary>
    Escape,
    Backspace,
    Enter,
    DeveloperConsole,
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

/// <summary>A key press.</summary>
/// <param name="WithShift">Whether Shift is pressed. It reverses the direction of Tab and extends the selection for other keys.</param>
/// <param name="ByWord">Whether the key moves or deletes by whole words.</param>
/// <param name="IsRepeated">Whether the key is held down and repeats.</param>
public readonly record struct KeyPress(Key Key, bool WithShift = false, bool ByWord = false, bool IsRepeated = false)
{
    public static implicit operator KeyPress(Key key) => new(key);
}
