namespace Outside.Social;

/// <summary>A response of the network's API: either an error message or unparsed JSON.</summary>
public sealed record SocialAnswer(string? Error = null, string? Raw = null);
