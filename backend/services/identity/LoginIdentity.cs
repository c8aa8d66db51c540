namespace Backend;

/// <summary>Identifies a player by one of their logins.</summary>
/// <param name="Kind">One of the values of <see cref="LoginKind"/>.</param>
/// <param name="Id">The player's ID for this kind of login, for example their e-mail address.</param>
internal sealed record LoginIdentity(string Kind, string Id, string? Name = null)
{
    /// <summary>Whether the login may give access to an account. False for an e-mail address that has not been verified.</summary>
    public bool IsVerified { get; init; } = true;

    /// <summary>Whether the login is valid in all apps, like an e-mail address, instead of only in one.</summary>
    public bool IsPersonal => Kind is LoginKind.Email or LoginKind.Facebook or LoginKind.Apple or LoginKind.Google;
}
