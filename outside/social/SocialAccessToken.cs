namespace Outside.Social;

/// <summary>An access token of the social network.</summary>
/// <param name="Text">The token itself, which is secret.</param>
/// <param name="Expires">The expiry time in UTC.</param>
public sealed record SocialAccessToken(
    string Text, DateTime Expires, IReadOnlyList<string> Permissions, string UserId, DateTime? LastRefresh);
