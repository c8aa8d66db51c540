namespace Backend;

/// <summary>Returns the e-mails to one address or to all addresses.</summary>
internal sealed class MailboxService : SimulatorService
{
    public MailboxService(BackendState state)
        : base(state)
    {
        var box = new Mailbox(state);
        AddOperation("GET", "", call => Response.Json(box.GetEmails(call.Query("to")).Select(Describe)));
    }

    private static object Describe(Email letter) => new
    {
        to = letter.GetEmails,
        subject = letter.Subject,
        text = letter.Text,
        authCode = letter.Code,
        link = letter.Link,
        sent = letter.Sent,
    };
}
