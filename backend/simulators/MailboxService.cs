namespace Backend;

/// <summary>Returns the e-mails to one address or to all addresses.</summary>
internal sealed class MailboxService : SimulatorService
{
    public MailboxService(BackendState world)
        : base(world)
    {
        var box = new Mailbox(world);
        On("GET", "", call => Response.Json(box.To(call.Query("to")).Select(Describe)));
    }

    private static object Describe(Email letter) => new
    {
        to = letter.To,
        subject = letter.Subject,
        text = letter.Text,
        authCode = letter.Code,
        link = letter.Link,
        sent = letter.Sent,
    };
}
