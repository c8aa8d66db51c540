namespace Outside.Social;

/// <summary>With what a player who is not followed shows who he is.</summary>
/// <param name="Text">A secret.</param>
/// <param name="Nonce">What the program has given along, so that it knows its own login again.</param>
/// <param name="Expires">In universal time.</param>
public sealed record SocialProof(string Text, string Nonce, DateTime Expires);
