namespace Backend;

/// <summary>A session of a signed-in player. The member names are stored, so do not rename them.</summary>
public sealed record Session(string Id, long Player, int Network, DateTimeOffset Expires)
{
    /// <summary>The player's ID as text, as it is stored with the player's records.</summary>
    public string Owner => $"{Player}";
}
