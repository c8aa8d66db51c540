namespace Backend;

/// <summary>The kinds of logins, as named in requests.</summary>
internal static class LoginKind
{
    public const string Email = "EMAIL";
    public const string Facebook = "FB";
    public const string Apple = "SIWA";
    public const string Google = "GOOGLE";
    public const string AppleGameCenter = "AGC";
    public const string GooglePlayGames = "GPG";
    public const string Line = "LINE";
    public const string Steam = "STEAM";

    /// <summary>The player's ID before they were migrated to the identity service.</summary>
    public const string LegacyId = "SNUID";

    /// <summary>A login with the single sign-on (SSO) token of a user account.</summary>
    public const string UserAccount = "SSO";

    /// <summary>A login with the credentials of the game account, which the game stores on the device.</summary>
    public const string GameAccount = "INSTALL_CREDENTIALS";
}
