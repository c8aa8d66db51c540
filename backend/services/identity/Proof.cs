namespace Backend;

/// <summary>The login with which a player has identified themselves.</summary>
internal sealed record Proof(string Kind, string Id, string? Name = null)
{
    public const string Email = "EMAIL";
    public const string Legacy = "SNUID";

    /// <summary>Identifies the user account itself instead of a login.</summary>
    public const string User = "SSO";

    /// <summary>Identifies the game account itself instead of a login.</summary>
    public const string Game = "INSTALL_CREDENTIALS";

    /// <summary>Whether the player has proven that the login is theirs. False for an e-mail address that was only entered.</summary>
    public bool IsVerified { get; init; } = true;

    /// <summary>Whether the login identifies a person in all apps instead of only one.</summary>
    public bool IsPersonal => Kind is Email or "FB" or "SIWA" or "GOOGLE";
}
