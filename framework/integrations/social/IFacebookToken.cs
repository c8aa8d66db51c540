namespace Vrelworks.Framework.Services.Facebook;

/// <summary>
/// A token that proves the player's identity to the social network. Standard and limited logins have different types of tokens.
/// </summary>
public interface IFacebookToken
{
    /// <summary>Returns the underlying token, or null if it is not of this type.</summary>
    T? GetTokenObject<T>()
        where T : class;

    /// <summary>Returns the text of the token, which is secret.</summary>
    string? GetTokenString();

    bool IsLimitedLoginAuthenticationToken();
}
