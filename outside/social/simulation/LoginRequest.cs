namespace Outside.Social;

/// <summary>What a program wants of somebody who signs in on the practice network.</summary>
/// <param name="Nonce">Only for players who are not followed.</param>
internal sealed record LoginRequest(IReadOnlyList<string> Permissions, string? Nonce = null);
