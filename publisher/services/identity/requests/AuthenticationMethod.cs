namespace Quenza.Qdk.Services.Identity;

/// <summary>The method that a player uses to sign in.</summary>
public enum AuthenticationMethod
{
    /// <summary>A token that another of the publisher's applications has stored on the device.</summary>
    QuenzaSso = 0,
    QuenzaEmailUnverified = 1,
    QuenzaEmailAuthCode = 2,
    QuenzaEmailPassword = 3,
    QuenzaPhone = 4,
    Facebook = 5,
    AppleGameCenter = 6,
    GooglePlayGames = 7,
    LegacyAnon = 8,
    SignInWithApple = 9,
    SignInWithGoogle = 10,
    Line = 11,

    /// <summary>A sign-in on a web page, which is opened in a browser.</summary>
    WebSession = 12,

    /// <summary>A code that the player enters on another device.</summary>
    LinkingSession = 13,
    Steam = 14,

    /// <summary>A token that the player received in exchange for a code sent by e-mail.</summary>
    EmailToken = 15,

    /// <summary>The player's ID on a network, as used before the identity service existed.</summary>
    SNUID = 16,

    /// <summary>The credentials that identify this installation of the game.</summary>
    InstallCredentials = 17,
}
