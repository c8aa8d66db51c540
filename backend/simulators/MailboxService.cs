namespace Backend;

/// <summary>A service that returns the simulated e-mails, for one address or for all addresses.</summary>
internal sealed class MailboxService : SimulatorService
{
    public MailboxService(BackendState state)
        : base(state)
    {
        var mailbox = new Mailbox(state);
        AddOperation("GET", "", request => Response.Json(mailbox.GetEmails(request.GetQueryParameter("to")).Select(Describe)));
    }

    private static object Describe(Email email) => new
    {
        to = email.To,
        subject = email.Subject,
        text = email.Text,
        authCode = email.Code,
        link = email.Link,
        sent = email.Sent,
    };
}
