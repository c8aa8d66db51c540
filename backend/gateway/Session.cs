namespace Backend;

/// <summary>That a player is signed in, through one of his social networks.</summary>
public sealed record Session(string Id, long Player, int Network, DateTimeOffset Expires)
{
    /// <summary>The player as the owner of records.</summary>
    public string Owner => $"{Player}";
}
