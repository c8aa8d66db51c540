using System.Security.Cryptography;

namespace Backend;

/// <summary>The players whom the game has registered with the web store, and their visits.</summary>
/// <remarks>A visit has an ID that cannot be guessed, so the player's token only needs to be sent once.</remarks>
internal sealed class WebStoreVisitors(BackendState state)
{
    public const string VisitRecordKind = "web store visits";
    private static readonly TimeSpan VisitLifetime = TimeSpan.FromHours(1);

    private readonly Records<WebStoreVisitor> _registeredVisitors = state.Records<WebStoreVisitor>("web store visitors");
    private readonly Records<WebStoreVisit> _visits = state.Records<WebStoreVisit>(VisitRecordKind);

    /// <summary>Stores the data of a player for the web store. The player can visit the store only after that.</summary>
    /// <param name="playerId">The publisher's ID of the player.</param>
    public void Register(long playerId, WebStoreVisitor visitor) => _registeredVisitors.Set($"{playerId}", visitor, owner: $"{playerId}");

    /// <summary>Starts a player's visit to the web store. Throws an exception if the game has not registered the player yet.</summary>
    /// <param name="returnsToGame">Whether the store returns to the game automatically after a purchase.</param>
    public WebStoreVisit StartVisit(Session session, bool returnsToGame)
    {
        var visitor = _registeredVisitors.Find(session.Owner)
            ?? throw ServiceException.WithoutErrorCode(403, "The game has not registered this player with the store.");
        var id = RandomNumberGenerator.GetHexString(32, lowercase: true);
        var visit = new WebStoreVisit(id, visitor, returnsToGame, state.Now + VisitLifetime);
        _visits.Set(visit.Id, visit, session.Owner);
        return visit;
    }

    public WebStoreVisit GetVisit(string id) =>
        _visits.Find(id) is { } visit && visit.Until > state.Now
            ? visit
            : throw ServiceException.WithoutErrorCode(403, "The visit has ended.");
}

internal sealed record WebStoreVisit(string Id, WebStoreVisitor Visitor, bool LeadsBack, DateTimeOffset Until);

/// <summary>
/// The data about a player that the game sends to the web store. The member names are part of requests and stored data, so do not rename
/// them.
/// </summary>
/// <param name="qid">The publisher's ID of the player.</param>
/// <param name="kuid">The studio's ID of the player, who receives the purchased products.</param>
internal sealed record WebStoreVisitor(string qid, string kuid, string player_name, WalletItem[] wallet);

internal sealed record WalletItem(string key, string amount, string currency_name);
