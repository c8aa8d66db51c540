namespace Outside.Social;

/// <summary>How signing in to the social network has ended.</summary>
/// <param name="Error">Why nobody is signed in, if the player has not changed his mind.</param>
/// <param name="Values">What else the network has answered.</param>
/// <param name="Raw">The same as it came.</param>
/// <param name="Proof">In place of the token, for players who are not followed.</param>
public sealed record SocialLogin(
    SocialToken? Token = null,
    string? Error = null,
    IReadOnlyDictionary<string, object?>? Values = null,
    string? Raw = null,
    bool IsCancelled = false,
    SocialProof? Proof = null);
