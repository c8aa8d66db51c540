namespace Quenza.Authentication.Facebook;

/// <summary>The token of a player who has signed in with Facebook's limited login, which does not allow tracking.</summary>
/// <param name="tokenString">The token. Secret.</param>
public sealed class FacebookAuthenticationToken(string? tokenString, string? nonce)
{
    public string? TokenString { get; } = tokenString;

    public string? Nonce { get; } = nonce;
}
