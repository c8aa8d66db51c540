namespace Orchado;

/// <summary>Ends the program with a sentence that the player can understand and act on.</summary>
internal sealed class PlainException(string sentence, Exception? cause = null) : Exception(sentence, cause)
{
    /// <summary>Whether only somebody who has typed a command can have caused it, and so looks at a terminal.</summary>
    public bool IsTyped { get; init; }
}
