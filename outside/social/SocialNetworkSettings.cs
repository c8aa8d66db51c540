namespace Outside.Social;

/// <summary>The settings that a program passes to the social network at startup.</summary>
/// <param name="Status">Whether to check at startup who is signed in.</param>
/// <param name="Xfbml">Whether web pages may contain widgets of the network.</param>
/// <param name="FrictionlessRequests">Whether players must confirm only the first request to each friend.</param>
public sealed record SocialNetworkSettings(
    string AppId,
    string ClientToken,
    bool Cookie = true,
    bool Logging = true,
    bool Status = true,
    bool Xfbml = false,
    bool FrictionlessRequests = true,
    string Locale = "en_US");
