namespace Outside.Social;

/// <summary>The result of signing in to the social network.</summary>
/// <param name="Error">Why the sign-in has failed. Null if it succeeded or the player cancelled it.</param>
/// <param name="Values">Additional values from the response.</param>
/// <param name="Raw">The unparsed response.</param>
/// <param name="IdentityToken">The identity token of a limited login, which has no access token.</param>
public sealed record SocialLoginResult(
    SocialAccessToken? Token = null,
    string? Error = null,
    IReadOnlyDictionary<string, object?>? Values = null,
    string? Raw = null,
    bool IsCancelled = false,
    SocialIdentityToken? IdentityToken = null);
