namespace Outside.Mail;

/// <summary>A letter box for all addresses, so that nobody needs a real one.</summary>
public sealed class SimulatedMailbox : IMailbox
{
    public void Open(string? address = null, Action<string>? onCode = null) => new MailboxWindow(address, onCode).Show();
}
