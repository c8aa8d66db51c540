namespace Vrelworks.Framework.Services.Facebook;

/// <summary>The reason why a login failed.</summary>
public enum LoginFailureReason
{
    None = 0,
    UserCancelled = 1,
    RequestError = 2,
    ApiNotLoggedIn = 3,

    /// <summary>The response belongs to another login.</summary>
    RequestNonceNotMatched = 4,
    Sunset = 5,
}

/// <summary>The type of login that the player uses until they sign out.</summary>
public enum FacebookLoginType
{
    Undetermined = 0,
    StandardLogin = 1,
    LimitedLogin = 2,
}
