namespace Backend;

/// <summary>An e-mail that a service has sent. The member names are stored, so do not rename them.</summary>
internal sealed record Email(string To, string Subject, string Text, DateTimeOffset Sent)
{
    /// <summary>The verification code in the e-mail, or null. It is a separate member, so that logs can mask it.</summary>
    public string? Code { get; init; }

    /// <summary>The link in the e-mail, or null.</summary>
    public string? Link { get; init; }
}

/// <summary>Stores all e-mails that the services send.</summary>
internal sealed class Mailbox(BackendState state)
{
    private readonly Records<Email> _emails = state.Records<Email>("letters");

    /// <param name="owner">
    /// The ID of the player to whom the e-mail refers, or its address if the address does not belong to a player yet.
    /// </param>
    public void Send(Email email, string owner) => _emails.Set(BackendState.CreateId(), email, owner);

    /// <summary>Returns the e-mails to an address, newest first, or all e-mails if <paramref name="address"/> is null.</summary>
    public IEnumerable<Email> GetEmails(string? address)
    {
        var newestFirst = Enumerable.Reverse(_emails.All());
        return newestFirst.Where(email => address == null || email.To.Equals(address, StringComparison.OrdinalIgnoreCase));
    }
}
