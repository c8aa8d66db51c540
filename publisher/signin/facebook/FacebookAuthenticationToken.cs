namespace Quenza.Authentication.Facebook;

/// <summary>What a player gets who signs in to Facebook without being followed.</summary>
/// <param name="tokenString">A secret.</param>
public sealed class FacebookAuthenticationToken(string? tokenString, string? nonce)
{
    public string? TokenString { get; } = tokenString;

    public string? Nonce { get; } = nonce;
}
