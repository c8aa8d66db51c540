namespace Quenza.Qdk.Services.Identity;

/// <summary>How a player shows who he is.</summary>
public enum AuthenticationMethod
{
    /// <summary>With the token that another app of the publisher left on the device.</summary>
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

    /// <summary>On a page in a browser.</summary>
    WebSession = 12,

    /// <summary>With a code that he enters on another device.</summary>
    LinkingSession = 13,
    Steam = 14,

    /// <summary>With the token that he got for an e-mailed code.</summary>
    EmailToken = 15,

    /// <summary>With his id on a network, from before there was an identity service.</summary>
    SNUID = 16,

    /// <summary>With what this installation was given.</summary>
    InstallCredentials = 17,
}
