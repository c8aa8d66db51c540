namespace Outside.Social;

/// <summary>The player's profile on the social network.</summary>
public sealed record SocialProfile(
    string UserId,
    string? Name = null,
    string? FirstName = null,
    string? MiddleName = null,
    string? LastName = null,
    string? Email = null,
    string? ImageUrl = null);
