namespace Outside.Social;

/// <summary>What the network answers: an error, or JSON as it came.</summary>
public sealed record SocialAnswer(string? Error = null, string? Raw = null);
