namespace Backend;

/// <summary>Which player id the publisher gave to whom the studio knows by an id of its own.</summary>
internal sealed class StudioPlayers(BackendState world)
{
    /// <summary>The number under which the publisher knows the studio's ids.</summary>
    public const int Network = 50;

    private readonly Records<long> _players = world.Records<long>("studio players");

    /// <summary>The player id; none for whom nobody has asked yet.</summary>
    public long? Find(string userId) => _players.Find(userId) is var player and not 0 ? player : null;

    /// <summary>The player id; a new one for whom nobody has seen before.</summary>
    public long Of(string userId)
    {
        if (Find(userId) is { } known)
        {
            return known;
        }

        var player = BackendState.NewNumber();
        _players.Set(userId, player, $"{player}");
        return player;
    }
}
