namespace Outside.Social;

/// <summary>What the network tells of the player himself.</summary>
public sealed record SocialProfile(
    string UserId, string? Name = null, string? FirstName = null, string? MiddleName = null, string? LastName = null, string? Email = null, string? ImageUrl = null);
