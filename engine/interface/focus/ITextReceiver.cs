namespace Nexo;

/// <summary>
/// A component that receives typed text while it has the focus. The host then activates the input methods of the player's language.
/// </summary>
public interface ITextReceiver : IFocusable
{
    /// <summary>
    /// The area of the caret, in the units of the component's rectangle. Input methods open their windows next to this area.
    /// </summary>
    Rect CaretArea { get; }

    void OnText(string text);

    /// <summary>
    /// Called when the text that an input method is composing has changed. The final text is passed to <see cref="OnText"/>, and replaces
    /// the composed text.
    /// </summary>
    /// <param name="text">The composed text, or an empty string when the composition has ended.</param>
    /// <param name="caret">The position of the caret in the composed text.</param>
    void OnComposition(string text, int caret);
}
