namespace Vrelworks.Framework.Services.Facebook;

/// <summary>With what a player shows who he is, whatever kind it is of.</summary>
public interface IFacebookToken
{
    /// <summary>The token itself, if it is one of that kind.</summary>
    T? GetTokenObject<T>()
        where T : class;

    /// <summary>A secret.</summary>
    string? GetTokenString();

    bool IsLimitedLoginAuthenticationToken();
}
