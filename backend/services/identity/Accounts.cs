namespace Backend;

/// <summary>
/// A login that is attached to an account. <see cref="IsVerified"/>, <see cref="IsOptedIn"/> and <see cref="IsAttributed"/> are only used
/// for e-mail addresses.
/// </summary>
internal sealed record AttachedLogin(string Id, string? Name = null)
{
    public bool IsVerified { get; init; } = true;

    public bool IsOptedIn { get; init; }

    public bool IsAttributed { get; init; }
}

/// <summary>A player's account in one app, with the logins that are only valid there.</summary>
internal sealed record GameAccount(long Id, string App)
{
    public long? User { get; set; }

    public Dictionary<string, AttachedLogin> Logins { get; init; } = [];

    public string Owner => $"{Id}";
}

/// <summary>A person's account across all apps, with the logins that identify the person.</summary>
internal sealed record UserAccount(long Id, string Owner, string SsoToken, DateTimeOffset Since)
{
    public Dictionary<string, AttachedLogin> Logins { get; init; } = [];

    /// <summary>The e-mail address that will replace the current one, once the player has confirmed it.</summary>
    public string? NextEmail { get; init; }
}

/// <summary>An installation of the game on a device, with access to an account.</summary>
internal sealed record Installation(string Id, string Secret, long Account);

/// <summary>Stores accounts and installations. Callers must save an account after they have changed it.</summary>
internal sealed class Accounts(BackendState state)
{
    private readonly Records<GameAccount> _gameAccounts = state.Records<GameAccount>("game accounts");
    private readonly Records<UserAccount> _userAccounts = state.Records<UserAccount>("user accounts");
    private readonly Records<Installation> _installations = state.Records<Installation>("installations");

    public GameAccount CreateGameAccount(string appId, long? id = null) => new(id ?? BackendState.CreateNumericId(), appId);

    public UserAccount CreateUserAccount(GameAccount gameAccount) =>
        new(BackendState.CreateNumericId(), gameAccount.Owner, BackendState.CreateId(), state.Now);

    public Installation CreateInstallation(GameAccount gameAccount)
    {
        var installation = new Installation($"{BackendState.CreateNumericId()}", BackendState.CreateId(), gameAccount.Id);
        _installations.Set(installation.Id, installation, gameAccount.Owner);
        return installation;
    }

    public void Save(GameAccount gameAccount) => _gameAccounts.Set(gameAccount.Owner, gameAccount, owner: gameAccount.Owner);

    public void Save(UserAccount userAccount)
    {
        _userAccounts.Set($"{userAccount.Id}", userAccount, userAccount.Owner);

        // An unverified address may belong to someone else, so its records must not be assigned to this player.
        if (userAccount.Logins.GetValueOrDefault(LoginKind.Email) is { IsVerified: true } email)
        {
            state.AssignRecords(email.Id, userAccount.Owner);
        }
    }

    public void Remove(UserAccount userAccount) => _userAccounts.Remove($"{userAccount.Id}");

    /// <summary>Deletes an account, its installations, and its user account unless another game account uses it.</summary>
    public void Remove(GameAccount gameAccount)
    {
        _gameAccounts.Remove(gameAccount.Owner);
        if (FindUserAccount(gameAccount) is { } userAccount && !_gameAccounts.All().Exists(other => other.User == userAccount.Id))
        {
            // Otherwise, its logins could not be attached to another account.
            Remove(userAccount);
        }

        foreach (var installation in _installations.FindByOwner(gameAccount.Owner))
        {
            _installations.Remove(installation.Id);
        }
    }

    public GameAccount? FindGameAccount(long id) => _gameAccounts.Find($"{id}");

    public UserAccount? FindUserAccount(GameAccount? gameAccount) => gameAccount?.User is { } id ? _userAccounts.Find($"{id}") : null;

    public UserAccount? FindUserAccount(string ssoToken) => _userAccounts.All().Find(userAccount => userAccount.SsoToken == ssoToken);

    /// <summary>Returns the account of an installation, or null if its ID or secret is wrong.</summary>
    public GameAccount? FindGameAccount(Install install)
    {
        var installation = _installations.Find(install.Id);
        return installation != null && installation.Secret == install.Secret ? FindGameAccount(installation.Account) : null;
    }

    /// <summary>
    /// Returns the user account that a login belongs to, and the player's game account in the given app. Either can be null.
    /// </summary>
    public (UserAccount? UserAccount, GameAccount? GameAccount) FindByIdentity(string appId, LoginIdentity identity)
    {
        if (identity.IsPersonal || identity.Kind == LoginKind.UserAccount)
        {
            var userAccount = identity.Kind == LoginKind.UserAccount
                ? _userAccounts.Find(identity.Id)
                : _userAccounts.All().Find(account => HasLogin(account.Logins, identity));
            return (userAccount, userAccount == null ? null : FindGameAccount(appId, userAccount));
        }

        var gameAccount = identity.Kind == LoginKind.GameAccount
            ? _gameAccounts.Find(identity.Id)
            : _gameAccounts.All().Find(account => account.App == appId && HasLogin(account.Logins, identity));
        return (FindUserAccount(gameAccount), gameAccount);
    }

    private GameAccount? FindGameAccount(string appId, UserAccount userAccount) =>
        _gameAccounts.All().Find(account => account.App == appId && account.User == userAccount.Id);

    private static bool HasLogin(Dictionary<string, AttachedLogin> logins, LoginIdentity identity) =>
        logins.GetValueOrDefault(identity.Kind)?.Id == identity.Id;
}
