namespace Orchado;

/// <summary>A fatal error with a message that the player can understand and act on.</summary>
internal sealed class UserFacingException(string message, Exception? innerException = null) : Exception(message, innerException)
{
    /// <summary>
    /// Whether the error is in the command line that the player has typed. If so, the message is printed in the terminal.
    /// </summary>
    public bool IsCommandLineError { get; init; }
}
