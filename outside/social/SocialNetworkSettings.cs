namespace Outside.Social;

/// <summary>As what a program presents itself to the social network, and what it wants of it.</summary>
/// <param name="Status">Whether to look at the start who is signed in.</param>
/// <param name="Xfbml">Whether pages may have parts of the network in them.</param>
/// <param name="FrictionlessRequests">Whether friends are asked only once whether they want requests.</param>
public sealed record SocialNetworkSettings(
    string AppId,
    string ClientToken,
    bool Cookie = true,
    bool Logging = true,
    bool Status = true,
    bool Xfbml = false,
    bool FrictionlessRequests = true,
    string Locale = "en_US");
