/*
 * Puts four token classes from two libraries behind one interface. Each constructor stores its
 * token as a plain object, and the type is recovered by matching when a getter is called.
 */
using Outside.Social;
using Quenza.Authentication.Facebook;

namespace Vrelworks.Framework.Services.Facebook;

/// <inheritdoc/>
public class FacebookToken : IFacebookToken
{
    private readonly object _token;
    /// <summary>
    /// Stays false for the two access token constructors.
    /// </summary>
    private readonly bool _isLimitedLogin;

    public FacebookToken(SocialAccessToken token) => _token = token;

    public FacebookToken(SocialIdentityToken token)
    {
        _token = token;
        _isLimitedLogin = true;
    }

    public FacebookToken(FacebookAccessToken token) => _token = token;

    public FacebookToken(FacebookAuthenticationToken token)
    {
        _token = token;
        _isLimitedLogin = true;
    }

    /// <summary>
    /// A wrapped SocialAccessToken requested as SocialIdentityToken gives null, not an exception.
    /// </summary>
    public T? GetTokenObject<T>()
        where T : class => _token as T;

    /// <summary>
    /// A new token type needs a case here besides its constructor, or its text would be null.
    /// </summary>
    public string? GetTokenString() => _token switch
    {
        SocialAccessToken token => token.Text,
        SocialIdentityToken token => token.Text,
        FacebookAccessToken token => token.TokenString,
        FacebookAuthenticationToken token => token.TokenString,
        _ => null,
    };

    public bool IsLimitedLoginAuthenticationToken() => _isLimitedLogin;
}
