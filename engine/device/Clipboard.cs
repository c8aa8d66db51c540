namespace Nexo;

/// <summary>What the player copies here and pastes elsewhere, or the other way round.</summary>
public static class Clipboard
{
    /// <summary>Empty when there is no text.</summary>
    public static string Text
    {
        get => GameLoop.Host.ClipboardText;
        set => GameLoop.Host.ClipboardText = value;
    }
}
