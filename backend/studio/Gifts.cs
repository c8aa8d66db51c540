namespace Backend;

/// <summary>Stores the players' gifts. A gift is pending until the game confirms that the player has received it.</summary>
internal sealed class Gifts(BackendState state)
{
    private const string Pending = "WAITING";
    private const string Received = "REDEEMED";

    private readonly Records<Gift> _gifts = state.Records<Gift>("gifts");

    public Gift Add(string userId, Gift gift)
    {
        var given = gift with { id = BackendState.CreateId(), status = Pending };
        _gifts.Set(given.id, given, userId);
        return given;
    }

    public List<Gift> FindPending(string userId, IReadOnlyCollection<string> sources) =>
        _gifts.FindByOwner(userId).FindAll(gift => gift.status == Pending && sources.Contains(gift.sourceType));

    /// <summary>Marks the gifts with the given IDs as received, and returns these gifts.</summary>
    public List<Gift> Confirm(string userId, IReadOnlyCollection<string> ids)
    {
        var gifts = _gifts.FindByOwner(userId).FindAll(gift => ids.Contains(gift.id));
        var confirmed = gifts.ConvertAll(static gift => gift with { status = Received });
        confirmed.ForEach(gift => _gifts.Set(gift.id, gift, userId));
        return confirmed;
    }
}

/// <summary>A gift for a player. The member names are stored and sent, so do not rename them.</summary>
/// <param name="sourceType">The origin of the gift, such as "WEB_STORE".</param>
/// <param name="redeemNotifType">0 if the game notifies the player, and 1 if the player must look for the gift.</param>
/// <param name="payload">
/// The items of the gift. If null or empty, the gift is <paramref name="amount"/> units of <paramref name="product"/>.
/// </param>
internal sealed record Gift(
    string product,
    int amount,
    string sourceType,
    GiftItem[]? payload = null,
    string id = "",
    string status = "",
    int redeemNotifType = 0,
    string? messageId = null,
    string? extraPayload = null);

internal sealed record GiftItem(string id, int amount, string target, object? metadata = null);
