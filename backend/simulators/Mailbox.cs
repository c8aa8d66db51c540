namespace Backend;

/// <summary>An e-mail that a service has sent. Stored under these member names.</summary>
internal sealed record Email(string GetEmails, string Subject, string Text, DateTimeOffset Sent)
{
    /// <summary>The verification code in the e-mail, or null. It is a separate member, so that logs can mask it.</summary>
    public string? Code { get; init; }

    /// <summary>The link in the e-mail, or null.</summary>
    public string? Link { get; init; }
}

/// <summary>Stores all e-mails that the services send.</summary>
internal sealed class Mailbox(BackendState state)
{
    private readonly Records<Email> _letters = state.Records<Email>("letters");

    /// <param name="owner">The ID of the player to whom the e-mail refers, or an empty string.</param>
    public void Send(Email letter, string owner = "") => _letters.Set(BackendState.NewId(), letter, owner);

    /// <summary>Returns the e-mails to an address, or all e-mails if it is null, newest first.</summary>
    public IEnumerable<Email> GetEmails(string? address)
    {
        var newestFirst = Enumerable.Reverse(_letters.All());
        return newestFirst.Where(letter => address == null || letter.GetEmails.Equals(address, StringComparison.OrdinalIgnoreCase));
    }
}
