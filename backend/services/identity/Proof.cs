namespace Backend;

/// <summary>What somebody has shown: that he has a login of some kind, and who he is there.</summary>
internal sealed record Proof(string Kind, string Id, string? Name = null)
{
    public const string Email = "EMAIL";
    public const string Legacy = "SNUID";

    /// <summary>Not a login, but the person or the account itself.</summary>
    public const string User = "SSO";
    public const string Game = "INSTALL_CREDENTIALS";

    /// <summary>False for an e-mail address that he has only named.</summary>
    public bool IsVerified { get; init; } = true;

    /// <summary>Whether such a login says who somebody is in all apps, and not only in one.</summary>
    public bool IsPersonal => Kind is Email or "FB" or "SIWA" or "GOOGLE";
}
