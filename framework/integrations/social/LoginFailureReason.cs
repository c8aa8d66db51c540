namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Why nobody is signed in.</summary>
public enum LoginFailureReason
{
    None = 0,
    UserCancelled = 1,
    RequestError = 2,
    ApiNotLoggedIn = 3,

    /// <summary>The answer was meant for another login.</summary>
    RequestNonceNotMatched = 4,
    Sunset = 5,
}

/// <summary>How the player signs in until he signs out.</summary>
public enum FacebookLoginType
{
    Undetermined = 0,
    StandardLogin = 1,
    LimitedLogin = 2,
}
