namespace Backend;

/// <summary>Issues and checks the tokens of players: signed claims, and a record here that can be ended.</summary>
public sealed class Sessions
{
    private const string Prefix = "JWT.";

    private readonly BackendState _world;
    private readonly Records<Session> _sessions;
    private readonly SignedClaims _claims;

    internal Sessions(BackendState world) => (_world, _sessions, _claims) = (world, world.Records<Session>("sessions"), new SignedClaims(world, "sessions"));

    /// <summary>Signs a player in and gives his token, which begins with "JWT.".</summary>
    public string Open(long player, int network, TimeSpan lifetime) => _world.Database.Transact(() =>
    {
        var session = new Session(BackendState.NewId(), player, network, _world.Now + lifetime);
        _sessions.Set(session.Id, session, session.Owner);
        return Prefix + _claims.Write(new
        {
            sub = session.Owner,
            iss = "quenza",
            jti = session.Id,
            iat = _world.Now.ToUnixTimeSeconds(),
            exp = session.Expires.ToUnixTimeSeconds(),
        });
    });

    /// <summary>Lets the sessions of a player expire now.</summary>
    public void Expire(string owner)
    {
        foreach (var session in _sessions.FindByOwner(owner))
        {
            _sessions.Set(session.Id, session with { Expires = _world.Now }, owner);
        }
    }

    /// <summary>Ends all sessions of a player; unlike expired ones they cannot be renewed.</summary>
    public void End(string owner)
    {
        foreach (var session in _sessions.FindByOwner(owner))
        {
            _sessions.Remove(session.Id);
        }
    }

    /// <summary>The session of a token.</summary>
    /// <exception cref="ServiceException">There is none, or it has ended.</exception>
    public Session Find(string? token) => Read(token) is var session && session.Expires > _world.Now ? session : throw ServiceException.Expired();

    /// <summary>The session of a token, also when it has expired.</summary>
    /// <exception cref="ServiceException">There is none.</exception>
    public Session Read(string? token)
    {
        if (token?.Split('.') is not ["JWT", var head, var claims, var signature])
        {
            throw new ServiceException(403, "zav.auth.malformedauth", 10006, "The request has no token.");
        }

        var known = _claims.Read<Claims>(head, claims, signature)
            ?? throw new ServiceException(403, "zav.auth.signatureinvalid", 10006, "The token was not issued here.");
        return _sessions.Find(known.jti) ?? throw new ServiceException(403, "zav.auth.invalidated", 10006, "The session has been ended.");
    }

    private sealed record Claims(string jti);
}
