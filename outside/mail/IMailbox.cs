namespace Outside.Mail;

/// <summary>Where the player reads his e-mail.</summary>
public interface IMailbox
{
    /// <param name="address">Whose letters to show; all when there is none.</param>
    /// <param name="onCode">Gets the code that the player takes out of a letter.</param>
    void Open(string? address = null, Action<string>? onCode = null);
}
