namespace Backend;

/// <summary>A login that an account has: who its owner is there, and what is known about an e-mail address.</summary>
internal sealed record Attached(string Id, string? Name = null)
{
    public bool IsVerified { get; init; } = true;

    public bool IsOptedIn { get; init; }

    public bool IsAttributed { get; init; }
}

/// <summary>What a player plays as in one app, with the logins that count there alone.</summary>
internal sealed record GameAccount(long Id, string App)
{
    public long? User { get; set; }

    public Dictionary<string, Attached> Logins { get; init; } = [];

    public string Owner => $"{Id}";
}

/// <summary>A person across all apps, with the logins that say who he is.</summary>
internal sealed record UserAccount(long Id, string Owner, string SsoToken, DateTimeOffset Since)
{
    public Dictionary<string, Attached> Logins { get; init; } = [];

    /// <summary>The address that shall replace the present one.</summary>
    public string? NextEmail { get; init; }
}

/// <summary>A device on which an account is played.</summary>
internal sealed record Installation(string Id, string Secret, long Account);

/// <summary>What the identity service remembers. An account that was changed is kept once it is saved.</summary>
internal sealed class Accounts(World world)
{
    private readonly Records<GameAccount> _games = world.Records<GameAccount>("game accounts");
    private readonly Records<UserAccount> _users = world.Records<UserAccount>("user accounts");
    private readonly Records<Installation> _installations = world.Records<Installation>("installations");

    public GameAccount CreateGame(string app, long? id = null) => new(id ?? World.NewNumber(), app);

    public UserAccount CreateUser(GameAccount game) => new(World.NewNumber(), game.Owner, World.NewId(), world.Now);

    public Installation Install(GameAccount game)
    {
        var installation = new Installation($"{World.NewNumber()}", World.NewId(), game.Id);
        _installations.Set(installation.Id, installation, game.Owner);
        return installation;
    }

    public void Save(GameAccount game) => _games.Set(game.Owner, game, game.Owner);

    public void Save(UserAccount user)
    {
        _users.Set($"{user.Id}", user, user.Owner);

        // Who has only named an address gets nothing of what is there for its owner.
        if (user.Logins.GetValueOrDefault(Proof.Email) is { IsVerified: true } email)
        {
            world.HandOver(email.Id, user.Owner);
        }
    }

    public void Remove(UserAccount user) => _users.Remove($"{user.Id}");

    /// <summary>Takes an account out of the service, with its devices.</summary>
    public void Remove(GameAccount game)
    {
        _games.Remove(game.Owner);
        foreach (var installation in _installations.Of(game.Owner))
        {
            _installations.Remove(installation.Id);
        }
    }

    public GameAccount? FindGame(long id) => _games.Find($"{id}");

    public UserAccount? FindUser(GameAccount? game) => game?.User is { } id ? _users.Find($"{id}") : null;

    public UserAccount? FindUser(string ssoToken) => _users.All().Find(user => user.SsoToken == ssoToken);

    /// <summary>The account of a device that knows its secret.</summary>
    public GameAccount? FindGame(Install install) =>
        _installations.Find(install.Id) is { } known && known.Secret == install.Secret ? FindGame(known.Account) : null;

    /// <summary>Whose login that is: a person, his account in that app, both or neither.</summary>
    public (UserAccount? User, GameAccount? Game) Find(string app, Proof proof)
    {
        if (proof.IsPersonal || proof.Kind == Proof.User)
        {
            var user = proof.Kind == Proof.User
                ? _users.Find(proof.Id)
                : _users.All().Find(user => user.Logins.GetValueOrDefault(proof.Kind)?.Id == proof.Id);
            return (user, user == null ? null : _games.All().Find(game => game.App == app && game.User == user.Id));
        }

        var game = proof.Kind == Proof.Game
            ? _games.Find(proof.Id)
            : _games.All().Find(game => game.App == app && game.Logins.GetValueOrDefault(proof.Kind)?.Id == proof.Id);
        return (FindUser(game), game);
    }
}
