namespace Nexo;

/// <summary>A component that takes typed text while it has the focus. The host opens the input methods of the player's language for it.</summary>
public interface ITextReceiver : IFocusable
{
    /// <summary>Where the next letter will stand, in the units of its rectangle; lists of an input method open beside it.</summary>
    Rect CaretArea { get; }

    void OnText(string text);

    /// <summary>An input method shows what it is going to write; the text that comes at last takes its place.</summary>
    /// <param name="text">Empty when it ends.</param>
    /// <param name="caret">Where the player is in it.</param>
    void OnComposition(string text, int caret);
}
