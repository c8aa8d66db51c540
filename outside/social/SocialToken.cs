namespace Outside.Social;

/// <summary>With what a person of the network shows others who he is.</summary>
/// <param name="Text">A secret.</param>
/// <param name="Expires">In universal time.</param>
public sealed record SocialToken(string Text, DateTime Expires, IReadOnlyList<string> Permissions, string UserId, DateTime? LastRefresh);
