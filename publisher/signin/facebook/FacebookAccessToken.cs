using Outside.Social;

namespace Quenza.Authentication.Facebook;

/// <summary>The access token of a player who has signed in to Facebook.</summary>
/// <param name="tokenString">The token. Secret.</param>
public sealed class FacebookAccessToken(
    string? tokenString, DateTime expirationTime, IEnumerable<string> permissions, string? userId, DateTime? lastRefresh)
{
    public string? TokenString { get; } = tokenString;

    public DateTime ExpirationTime { get; } = expirationTime;

    public IEnumerable<string> Permissions { get; } = permissions;

    public string? UserId { get; } = userId;

    public DateTime? LastRefresh { get; } = lastRefresh;

    internal static FacebookAccessToken? From(SocialAccessToken? token) =>
        token == null ? null : new FacebookAccessToken(token.Text, token.Expires, token.Permissions, token.UserId, token.LastRefresh);
}
