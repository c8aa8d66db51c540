namespace Backend;

/// <summary>A session of a player who has signed in through a social network. Stored under these member names.</summary>
public sealed record Session(string Id, long Player, int Network, DateTimeOffset Expires)
{
    /// <summary>The player's ID, as it is stored with records that belong to them.</summary>
    public string Owner => $"{Player}";
}
