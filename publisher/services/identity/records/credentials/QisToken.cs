using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The token that authenticates the requests of a game account.</summary>
public sealed class QisToken : IEquatable<QisToken>
{
    private static readonly JsonMapping<QisToken> Mapping = new JsonMapping<QisToken>("QisToken")
        .Text("token", static record => record.Token, static (record, token) => record.Token = token)
        .Time("issued_at", static record => record.IssuedAt, static (record, time) => record.IssuedAt = time)
        .Time("expires_at", static record => record.ExpiresAt, static (record, time) => record.ExpiresAt = time)
        .LoginMethods(
            "auth_context",
            static record => record.AuthenticationContexts,
            static (record, methods) => record.AuthenticationContexts = methods);

    public QisToken()
    {
    }

    /// <summary>Creates a token. If its text is null, logs an error and leaves the object empty.</summary>
    public QisToken(string? token, DateTime issuedAt, DateTime expiresAt, IReadOnlySet<AuthenticationMethod>? authenticationContexts)
    {
        if (Preconditions.NotNull(token, "Token"))
        {
            Token = token;
            IssuedAt = issuedAt;
            ExpiresAt = expiresAt;
            AuthenticationContexts = authenticationContexts;
        }
    }

    public string? Token { get; set; }

    public DateTime IssuedAt { get; set; }

    public DateTime ExpiresAt { get; set; }

    /// <summary>The methods that the player used to sign in. Null is treated like an empty set.</summary>
    public IReadOnlySet<AuthenticationMethod>? AuthenticationContexts { get; set; }

    public static QisToken? Parse(string? text) => Mapping.Read(text);

    public static QisToken? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    /// <summary>Compares two tokens. Times may differ by one second, because they are transmitted in whole seconds.</summary>
    public bool Equals(QisToken? other) =>
        other != null
        && Token == other.Token
        && TokenComparer.AreEqual(IssuedAt, other.IssuedAt)
        && TokenComparer.AreEqual(ExpiresAt, other.ExpiresAt)
        && TokenComparer.AreEqual(AuthenticationContexts, other.AuthenticationContexts);

    public override bool Equals(object? obj) => Equals(obj as QisToken);

    public override int GetHashCode() => Token?.GetHashCode(StringComparison.Ordinal) ?? 0;
}
