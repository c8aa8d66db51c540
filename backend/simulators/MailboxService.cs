namespace Backend;

/// <summary>Shows the letters to an address, or all.</summary>
internal sealed class MailboxService : SimulatorService
{
    public MailboxService(BackendState world)
        : base(world)
    {
        var box = new Mailbox(world);
        On("GET", "", call => Response.Json(box.To(call.Query("to")).Select(static letter =>
            new { to = letter.To, subject = letter.Subject, text = letter.Text, authCode = letter.Code, link = letter.Link, sent = letter.Sent })));
    }
}
