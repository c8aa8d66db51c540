using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Issues and checks the tokens of players: signed claims, and a record here that can be ended.</summary>
public sealed class Sessions
{
    private const string Prefix = "JWT.";
    private static readonly string Head = Base64Url.EncodeToString("""{"alg":"HS256","typ":"JWT"}"""u8);

    private readonly World _world;
    private readonly Records<Session> _sessions;
    private readonly Records<byte[]> _keys;

    internal Sessions(World world) => (_world, _sessions, _keys) = (world, world.Records<Session>("sessions"), world.Records<byte[]>("keys"));

    /// <summary>Signs a player in and gives his token, which begins with "JWT.".</summary>
    public string Open(long player, int network, TimeSpan lifetime) => _world.Database.Transact(() =>
    {
        var session = new Session(_world.NewId(), player, network, _world.Now + lifetime);
        _sessions.Set(session.Id, session, session.Owner);
        var claims = JsonSerializer.SerializeToUtf8Bytes(new
        {
            sub = session.Owner,
            iss = "quenza",
            jti = session.Id,
            iat = _world.Now.ToUnixTimeSeconds(),
            exp = session.Expires.ToUnixTimeSeconds(),
        });
        var text = $"{Head}.{Base64Url.EncodeToString(claims)}";
        return $"{Prefix}{text}.{Sign(text)}";
    });

    /// <summary>Lets the sessions of a player expire now.</summary>
    public void Expire(string owner)
    {
        foreach (var session in _sessions.Of(owner))
        {
            _sessions.Set(session.Id, session with { Expires = _world.Now }, owner);
        }
    }

    /// <summary>Ends all sessions of a player; unlike expired ones they cannot be renewed.</summary>
    public void End(string owner)
    {
        foreach (var session in _sessions.Of(owner))
        {
            _sessions.Remove(session.Id);
        }
    }

    /// <summary>The session of a token.</summary>
    /// <exception cref="Refusal">There is none, or it has ended.</exception>
    public Session Find(string? token) => Read(token) is var session && session.Expires > _world.Now ? session : throw Refusal.Expired();

    /// <summary>The session of a token, also when it has expired.</summary>
    /// <exception cref="Refusal">There is none.</exception>
    public Session Read(string? token)
    {
        if (token?.Split('.') is not ["JWT", var head, var claims, var signature])
        {
            throw new Refusal(403, "zav.auth.malformedauth", 10006, "The request has no token.");
        }

        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign($"{head}.{claims}"))))
        {
            throw new Refusal(403, "zav.auth.signatureinvalid", 10006, "The token was not issued here.");
        }

        using var parsed = JsonDocument.Parse(Base64Url.DecodeFromChars(claims));
        return _sessions.Find(parsed.RootElement.GetProperty("jti").GetString()!)
            ?? throw new Refusal(403, "zav.auth.invalidated", 10006, "The session has been ended.");
    }

    private string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(Key(), Encoding.UTF8.GetBytes(text)));

    /// <summary>Each world has its own, so that the tokens of another are foreign.</summary>
    private byte[] Key()
    {
        if (_keys.Find("sessions") is not { } key)
        {
            _keys.Set("sessions", key = RandomNumberGenerator.GetBytes(32));
        }

        return key;
    }
}
