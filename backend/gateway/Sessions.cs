namespace Backend;

/// <summary>
/// Issues and verifies session tokens. Each token contains signed claims and refers to a stored session, which can be ended.
/// </summary>
public sealed class Sessions
{
    private const string TokenPrefix = "JWT.";

    private readonly BackendState _state;
    private readonly Records<Session> _sessions;
    private readonly TokenSigner _tokenSigner;

    internal Sessions(BackendState state)
    {
        _state = state;
        _sessions = state.Records<Session>("sessions");
        _tokenSigner = new TokenSigner(state, "sessions");
    }

    /// <summary>Signs a player in and returns their token, which starts with "JWT.".</summary>
    public string SignIn(long playerId, int network, TimeSpan lifetime) => _state.Database.Transact(() =>
    {
        var session = new Session(BackendState.CreateId(), playerId, network, _state.Now + lifetime);
        _sessions.Set(session.Id, session, session.Owner);
        return TokenPrefix + _tokenSigner.CreateToken(new
        {
            sub = session.Owner,
            iss = "quenza",
            jti = session.Id,
            iat = _state.Now.ToUnixTimeSeconds(),
            exp = session.Expires.ToUnixTimeSeconds(),
        });
    });

    /// <summary>Makes a player's sessions expire immediately.</summary>
    public void Expire(string owner)
    {
        foreach (var session in _sessions.FindByOwner(owner))
        {
            _sessions.Set(session.Id, session with { Expires = _state.Now }, owner);
        }
    }

    /// <summary>Ends all sessions of a player. Unlike expired sessions, they cannot be renewed.</summary>
    public void End(string owner)
    {
        foreach (var session in _sessions.FindByOwner(owner))
        {
            _sessions.Remove(session.Id);
        }
    }

    /// <summary>Returns whether a player has a session, even if it has expired.</summary>
    internal bool HasAny(string owner) => _sessions.FindByOwner(owner).Count > 0;

    /// <summary>Returns the session for a token if it is still valid.</summary>
    /// <exception cref="ServiceException">The token is invalid, or the session has expired or ended.</exception>
    public Session GetValid(string? token)
    {
        var session = GetIncludingExpired(token);
        if (session.Expires <= _state.Now)
        {
            throw ServiceException.SessionExpired();
        }

        return session;
    }

    /// <summary>Returns the session for a token, even if it has expired.</summary>
    /// <exception cref="ServiceException">The token is invalid, or the session has ended.</exception>
    public Session GetIncludingExpired(string? token)
    {
        if (token?.Split('.') is not ["JWT", _, _, _])
        {
            throw ServiceException.AccessDenied("zav.auth.malformedauth", "The request has no valid token.");
        }

        if (_tokenSigner.ReadToken<Claims>(token[TokenPrefix.Length..]) is not { } claims)
        {
            // The backend may have lost its data, including its key. Because of this category, clients sign the player in again.
            throw ServiceException.AccessDenied("zav.auth.invalidated", "The token was not issued by this backend.");
        }

        return _sessions.Find(claims.jti)
            ?? throw ServiceException.AccessDenied("zav.auth.invalidated", "The session has been ended.");
    }

    private sealed record Claims(string jti);
}
