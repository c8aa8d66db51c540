using System.Security.Cryptography;

namespace Backend;

/// <summary>
/// Whom the web store expects, and who is in it. A visit has an id that nobody can guess, so that the player's token is sent only once.
/// </summary>
internal sealed class WebStoreVisitors(BackendState world)
{
    public const string Visits = "web store visits";
    private static readonly TimeSpan Longest = TimeSpan.FromHours(1);

    private readonly Records<WebStoreVisitor> _expected = world.Records<WebStoreVisitor>("web store visitors");
    private readonly Records<WebStoreVisit> _visits = world.Records<WebStoreVisit>(Visits);

    /// <param name="player">The publisher's id of the player.</param>
    public void Expect(long player, WebStoreVisitor visitor) => _expected.Set($"{player}", visitor, $"{player}");

    /// <summary>Lets a player in whom the game has announced.</summary>
    /// <param name="leadsBack">Whether he goes back to the game by himself once he has paid.</param>
    public WebStoreVisit Enter(Session session, bool leadsBack)
    {
        var visitor = _expected.Find(session.Owner) ?? throw new ServiceException(403, "", 0, "The game has not told the store who is coming.");
        var visit = new WebStoreVisit(RandomNumberGenerator.GetHexString(32, lowercase: true), visitor, leadsBack, world.Now + Longest);
        _visits.Set(visit.Id, visit, session.Owner);
        return visit;
    }

    public WebStoreVisit Find(string id) =>
        _visits.Find(id) is { } visit && visit.Until > world.Now ? visit : throw new ServiceException(403, "", 0, "The visit has ended.");
}

internal sealed record WebStoreVisit(string Id, WebStoreVisitor Visitor, bool LeadsBack, DateTimeOffset Until);

/// <summary>A player as the game describes him.</summary>
/// <param name="kuid">The studio's id, under which he gets what he buys.</param>
internal sealed record WebStoreVisitor(string qid, string kuid, string player_name, WalletItem[] wallet);

internal sealed record WalletItem(string key, string amount, string currency_name);
