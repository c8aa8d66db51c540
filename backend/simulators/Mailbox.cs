namespace Backend;

/// <summary>An e-mail that a service has sent.</summary>
internal sealed record Email(string To, string Subject, string Text, DateTimeOffset Sent)
{
    /// <summary>What its reader has to type. It stands here alone, so that logs can hide it.</summary>
    public string? Code { get; init; }

    /// <summary>What its reader has to open.</summary>
    public string? Link { get; init; }
}

/// <summary>Where all e-mail of this world ends.</summary>
internal sealed class Mailbox(BackendState world)
{
    private readonly Records<Email> _letters = world.Records<Email>("letters");

    /// <param name="owner">The player whom the letter is about, if there is one.</param>
    public void Send(Email letter, string owner = "") => _letters.Set(BackendState.NewId(), letter, owner);

    /// <summary>The letters to an address, or all, the newest first.</summary>
    public IEnumerable<Email> To(string? address) =>
        Enumerable.Reverse(_letters.All()).Where(letter => address == null || letter.To.Equals(address, StringComparison.OrdinalIgnoreCase));
}
