using System.Security.Cryptography;

namespace Backend;

/// <summary>The players whom the game has announced to the web store, and their visits.</summary>
/// <remarks>A visit has an ID that cannot be guessed, so that the player's token has to be sent only once.</remarks>
internal sealed class WebStoreVisitors(BackendState world)
{
    public const string Visits = "web store visits";
    private static readonly TimeSpan Longest = TimeSpan.FromHours(1);

    private readonly Records<WebStoreVisitor> _expected = world.Records<WebStoreVisitor>("web store visitors");
    private readonly Records<WebStoreVisit> _visits = world.Records<WebStoreVisit>(Visits);

    /// <summary>Announces a player, who can then visit the store.</summary>
    /// <param name="player">The publisher's ID of the player.</param>
    public void Expect(long player, WebStoreVisitor visitor) => _expected.Set($"{player}", visitor, $"{player}");

    /// <summary>Starts a visit of a player whom the game has announced.</summary>
    /// <param name="leadsBack">Whether the store returns to the game automatically after a purchase.</param>
    public WebStoreVisit Enter(Session session, bool leadsBack)
    {
        var visitor = _expected.Find(session.Owner) ?? throw new ServiceException(403, "", 0, "The game has not announced this player to the store.");
        var id = RandomNumberGenerator.GetHexString(32, lowercase: true);
        var visit = new WebStoreVisit(id, visitor, leadsBack, world.Now + Longest);
        _visits.Set(visit.Id, visit, session.Owner);
        return visit;
    }

    public WebStoreVisit Find(string id) =>
        _visits.Find(id) is { } visit && visit.Until > world.Now ? visit : throw new ServiceException(403, "", 0, "The visit has ended.");
}

internal sealed record WebStoreVisit(string Id, WebStoreVisitor Visitor, bool LeadsBack, DateTimeOffset Until);

/// <summary>A player as the game describes them. Stored and received under these member names.</summary>
/// <param name="kuid">The studio's ID of the player, who receives the purchased products.</param>
internal sealed record WebStoreVisitor(string qid, string kuid, string player_name, WalletItem[] wallet);

internal sealed record WalletItem(string key, string amount, string currency_name);
