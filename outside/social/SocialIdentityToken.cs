namespace Outside.Social;

/// <summary>The identity token of a limited login. It proves who the player is, but does not allow tracking.</summary>
/// <param name="Text">The token itself, which is secret.</param>
/// <param name="Nonce">The value that the program passed to the login, so that it can recognise the token.</param>
/// <param name="Expires">The expiry time in UTC.</param>
public sealed record SocialIdentityToken(string Text, string Nonce, DateTime Expires);
