namespace Outside.Mail;

/// <summary>Simulates the mailboxes of all e-mail addresses, so that players do not need a real one.</summary>
public sealed class SimulatedMailbox : IMailbox
{
    public void Open(string? address = null, Action<string>? onCode = null) => new MailboxWindow(address, onCode).Show();
}
