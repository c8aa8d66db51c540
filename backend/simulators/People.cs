namespace Backend;

/// <summary>Somebody made up who has an account on every social network.</summary>
internal sealed record Person(string Id, string Name)
{
    public string FirstName => Name[..Name.IndexOf(' ', StringComparison.Ordinal)];

    public string LastName => Name[(FirstName.Length + 1)..];

    public string Email => $"{FirstName.ToLowerInvariant()}@people.example";
}

/// <summary>What a token is good for.</summary>
/// <param name="Nonce">Only with tokens that say who somebody is and open nothing.</param>
internal sealed record Membership(string Network, string Person, DateTimeOffset Expires, IReadOnlyList<string>? Permissions = null, string? Nonce = null)
{
    public bool Allows(string permission) => Permissions?.Contains(permission) == true;
}

/// <summary>The people of the practice networks, and the tokens with which they show who they are.</summary>
internal sealed class People(BackendState world)
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(60);

    private readonly Records<Membership> _tokens = world.Records<Membership>("network tokens");

    public static IReadOnlyList<Person> All { get; } = [new("1001", "Ada Appleyard"), new("1002", "Bruno Barley"), new("1003", "Cleo Clover")];

    /// <summary>Refuses whom nobody knows.</summary>
    public static Person Get(string id) => All.FirstOrDefault(person => person.Id == id) ?? throw new ServiceException(404, "", 803, $"Nobody here is '{id}'.");

    public (string Token, DateTimeOffset Expires) SignIn(string network, Person person, IReadOnlyList<string> permissions, string? nonce = null)
    {
        var (token, expires) = (BackendState.NewId(), world.Now + Lifetime);
        _tokens.Set(token, new Membership(network, person.Id, expires, permissions, nonce));
        return (token, expires);
    }

    /// <summary>Whose token that is; none when the network never issued it, and whether it has expired.</summary>
    public (Person? Person, bool IsExpired) Find(string network, string? token) =>
        token != null && _tokens.Find(token) is { } membership && membership.Network == network
            ? (Get(membership.Person), membership.Expires <= world.Now)
            : default;

    /// <summary>What a token opens; none when it is unknown, has expired or opens nothing.</summary>
    public Membership? Open(string token) =>
        _tokens.Find(token) is { Nonce: null } membership && membership.Expires > world.Now ? membership : null;
}
