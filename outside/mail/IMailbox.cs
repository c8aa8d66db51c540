namespace Outside.Mail;

/// <summary>Shows the player's e-mails.</summary>
public interface IMailbox
{
    /// <summary>Shows the e-mails sent to an address, or all e-mails if <paramref name="address"/> is null.</summary>
    /// <param name="address">The e-mail address whose e-mails are shown, or null for all.</param>
    /// <param name="onCode">Receives the verification code that the player selects in an e-mail. If null, codes cannot be selected.</param>
    void Open(string? address = null, Action<string>? onCode = null);
}
