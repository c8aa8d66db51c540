namespace Outside.Social;

/// <summary>A response from the network's API: either an error message or unparsed JSON.</summary>
public sealed record SocialResponse(string? Error = null, string? Raw = null);
