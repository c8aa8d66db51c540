namespace Backend;

/// <summary>An invented person with an account on every simulated social network.</summary>
internal sealed record Person(string Id, string Name)
{
    public string FirstName => Name[..Name.IndexOf(' ', StringComparison.Ordinal)];

    public string LastName => Name[(FirstName.Length + 1)..];

    public string Email => $"{FirstName.ToLowerInvariant()}@people.example";
}

/// <summary>
/// Contains the owner, the expiry time and the permissions of a token. The member names are stored, so do not rename them.
/// </summary>
/// <param name="Nonce">Set for identity tokens, which prove who a person is but do not give access to their data.</param>
internal sealed record TokenInfo(
    string Network, string Person, DateTimeOffset Expires, IReadOnlyList<string>? Permissions = null, string? Nonce = null)
{
    public bool Allows(string permission) => Permissions?.Contains(permission) == true;
}

/// <summary>The people of the simulated social networks, and their tokens.</summary>
internal sealed class People(BackendState state)
{
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(60);

    private readonly Records<TokenInfo> _tokens = state.Records<TokenInfo>("network tokens");

    public static IReadOnlyList<Person> All { get; } =
    [
        new("1001", "Ada Appleyard"),
        new("1002", "Bruno Barley"),
        new("1003", "Cleo Clover"),
    ];

    /// <summary>Returns a person. Throws a <see cref="ServiceException"/> if the ID is unknown.</summary>
    public static Person Get(string id) =>
        All.FirstOrDefault(person => person.Id == id) ?? throw new ServiceException(404, "", 803, $"The person '{id}' does not exist.");

    public (string Token, DateTimeOffset Expires) IssueToken(
        string network, Person person, IReadOnlyList<string> permissions, string? nonce = null)
    {
        var token = BackendState.CreateId();
        var expires = state.Now + TokenLifetime;
        _tokens.Set(token, new TokenInfo(network, person.Id, expires, permissions, nonce));
        return (token, expires);
    }

    /// <summary>
    /// Returns the owner of a token, and whether the token has expired. The owner is null if the network has not issued the token.
    /// </summary>
    public (Person? Person, bool IsExpired) FindTokenOwner(string network, string? token) =>
        token != null && _tokens.Find(token) is { } tokenInfo && tokenInfo.Network == network
            ? (Get(tokenInfo.Person), tokenInfo.Expires <= state.Now)
            : default;

    /// <summary>
    /// Returns the person and permissions that belong to an access token. Returns null if the token is unknown or has expired, or if it is
    /// an identity token.
    /// </summary>
    public TokenInfo? FindTokenInfo(string token) =>
        _tokens.Find(token) is { Nonce: null } tokenInfo && tokenInfo.Expires > state.Now ? tokenInfo : null;
}
