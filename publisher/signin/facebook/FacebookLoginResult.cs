/*
 * Carries the outcome of one sign-in attempt from a Facebook wrapper to its caller. The
 * constructors accept any combination of values, so readers must test them in order, as
 * LoginChannelFacebook does: first the error, then cancellation, then whether either token is
 * present.
 */
namespace Quenza.Authentication.Facebook;

/// <summary>The result of signing in to Facebook.</summary>
public sealed class FacebookLoginResult(
    FacebookAccessToken? accessToken,
    FacebookAuthenticationToken? authenticationToken,
    string? error,
    IReadOnlyDictionary<string, object?>? resultDictionary,
    string? rawResult,
    bool cancelled)
{
    /// <summary>
    /// For sign-ins that cannot yield an authentication token, which is set to null.
    /// </summary>
    public FacebookLoginResult(
        FacebookAccessToken? accessToken,
        string? error,
        IReadOnlyDictionary<string, object?>? resultDictionary,
        string? rawResult,
        bool cancelled)
        : this(accessToken, null, error, resultDictionary, rawResult, cancelled)
    {
    }

    public FacebookAccessToken? AccessToken { get; } = accessToken;

    public FacebookAuthenticationToken? AuthenticationToken { get; } = authenticationToken;

    /// <summary>The error message, or null. If there is a message, <see cref="Cancelled"/> is irrelevant.</summary>
    public string? Error { get; } = error;

    public IReadOnlyDictionary<string, object?>? ResultDictionary { get; } = resultDictionary;

    public string? RawResult { get; } = rawResult;

    public bool Cancelled { get; } = cancelled;
}
