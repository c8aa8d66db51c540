namespace Outside.Social;

/// <summary>The permissions and the nonce that a program requests when a player signs in.</summary>
/// <param name="Nonce">The value to include in the identity token of a limited login. Null for a normal login.</param>
internal sealed record LoginRequest(IReadOnlyList<string> Permissions, string? Nonce = null);
