namespace Backend;

/// <summary>Somebody made up who has an account on every social network.</summary>
internal sealed record Person(string Id, string Name);

/// <summary>The people of the practice networks, and the tokens with which they show who they are.</summary>
internal sealed class People(World world)
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(60);

    private readonly Records<Membership> _tokens = world.Records<Membership>("network tokens");

    public static IReadOnlyList<Person> All { get; } = [new("1001", "Ada Appleyard"), new("1002", "Bruno Barley"), new("1003", "Cleo Clover")];

    public (string Token, DateTimeOffset Expires) SignIn(string network, string person)
    {
        if (!All.Any(known => known.Id == person))
        {
            throw new Refusal(404, "", 0, $"Nobody here is '{person}'.");
        }

        var (token, expires) = (world.NewId(), world.Now + Lifetime);
        _tokens.Set(token, new Membership(network, person, expires));
        return (token, expires);
    }

    /// <summary>Whose token that is; none when the network never issued it, and whether it has expired.</summary>
    public (Person? Person, bool IsExpired) Find(string network, string? token) =>
        token != null && _tokens.Find(token) is { } membership && membership.Network == network
            ? (All.First(person => person.Id == membership.Person), membership.Expires <= world.Now)
            : default;

    private sealed record Membership(string Network, string Person, DateTimeOffset Expires);
}
