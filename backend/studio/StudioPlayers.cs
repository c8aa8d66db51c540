namespace Backend;

/// <summary>Maps the studio's user IDs to the publisher's player IDs.</summary>
internal sealed class StudioPlayers(BackendState state)
{
    /// <summary>The network ID that the publisher has assigned to the studio.</summary>
    public const int NetworkId = 50;

    private readonly Records<long> _players = state.Records<long>("studio players");

    /// <summary>Returns the publisher's ID for the player with the given studio ID, or null if the player has none yet.</summary>
    public long? Find(string userId)
    {
        var playerId = _players.Find(userId);
        return playerId == 0 ? null : playerId;
    }

    /// <summary>Returns the publisher's ID for the player with the given studio ID, and creates one if the player has none yet.</summary>
    public long GetOrCreate(string userId)
    {
        if (Find(userId) is { } existing)
        {
            return existing;
        }

        var playerId = BackendState.CreateNumericId();
        _players.Set(userId, playerId, $"{playerId}");
        return playerId;
    }
}
