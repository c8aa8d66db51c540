namespace Nexo;

/// <summary>The clipboard of the operating system.</summary>
public static class Clipboard
{
    /// <summary>The text on the clipboard, or an empty string if the clipboard contains no text.</summary>
    public static string Text
    {
        get => GameLoop.Host.ClipboardText;
        set => GameLoop.Host.ClipboardText = value;
    }
}
