namespace Outside.Mail;

/// <summary>Simulates the mailboxes of all e-mail addresses, so that players do not need a real one.</summary>
public sealed class PracticeMailbox : IMailbox
{
    public void Open(string? address = null, Action<string>? onCode = null) => new LetterWindow(address, onCode).Show();
}
