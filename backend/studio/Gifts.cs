namespace Backend;

/// <summary>What players are owed. A gift waits until the player's game has confirmed that he has it.</summary>
internal sealed class Gifts(BackendState world)
{
    private const string Waiting = "WAITING";

    private readonly Records<Gift> _gifts = world.Records<Gift>("gifts");

    public Gift Give(string userId, Gift gift)
    {
        var given = gift with { id = BackendState.NewId(), status = Waiting };
        _gifts.Set(given.id, given, userId);
        return given;
    }

    public List<Gift> WaitingFor(string userId, IReadOnlyCollection<string> sources) =>
        _gifts.FindByOwner(userId).FindAll(gift => gift.status == Waiting && sources.Contains(gift.sourceType));

    /// <summary>The gifts of those ids, which do not wait any more.</summary>
    public List<Gift> Confirm(string userId, IReadOnlyCollection<string> ids)
    {
        var confirmed = _gifts.FindByOwner(userId).FindAll(gift => ids.Contains(gift.id)).ConvertAll(static gift => gift with { status = "REDEEMED" });
        confirmed.ForEach(gift => _gifts.Set(gift.id, gift, userId));
        return confirmed;
    }
}

/// <param name="sourceType">Who gives it, such as "WEB_STORE".</param>
/// <param name="redeemNotifType">0 when the player hears of it by itself, 1 when he has to look.</param>
/// <param name="payload">The single things in a gift of several.</param>
internal sealed record Gift(
    string product,
    int amount,
    string sourceType,
    GiftPart[]? payload = null,
    string id = "",
    string status = "",
    int redeemNotifType = 0,
    string? messageId = null,
    string? extraPayload = null);

internal sealed record GiftPart(string id, int amount, string target, object? metadata = null);
