using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The token that signs the same user in to the publisher's other applications on this device.</summary>
public sealed class SsoToken : IEquatable<SsoToken>
{
    private static readonly JsonMapping<SsoToken> Mapping = new JsonMapping<SsoToken>("SsoToken")
        .Text("token", static record => record.Token, static (record, token) => record.Token = token)
        .Time("issued_at", static record => record.IssuedAt, static (record, time) => record.IssuedAt = time)
        .LoginMethods(
            "auth_context",
            static record => record.AuthenticationContexts,
            static (record, methods) => record.AuthenticationContexts = methods);

    public SsoToken()
    {
    }

    /// <summary>Creates a token. If its text is null, logs an error and leaves the object empty.</summary>
    public SsoToken(string? token, DateTime issuedAt, IReadOnlySet<AuthenticationMethod>? authenticationContexts)
    {
        if (Preconditions.NotNull(token, "SsoToken"))
        {
            Token = token;
            IssuedAt = issuedAt;
            AuthenticationContexts = authenticationContexts;
        }
    }

    public string? Token { get; set; }

    public DateTime IssuedAt { get; set; }

    /// <summary>The methods that the player used to sign in. Null is treated like an empty set.</summary>
    public IReadOnlySet<AuthenticationMethod>? AuthenticationContexts { get; set; }

    public static SsoToken? Parse(string? text) => Mapping.Read(text);

    public static SsoToken? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    /// <summary>Compares two tokens. Times may differ by one second, because they are transmitted in whole seconds.</summary>
    public bool Equals(SsoToken? other) =>
        other != null
        && Token == other.Token
        && TokenComparer.AreEqual(IssuedAt, other.IssuedAt)
        && TokenComparer.AreEqual(AuthenticationContexts, other.AuthenticationContexts);

    public override bool Equals(object? obj) => Equals(obj as SsoToken);

    public override int GetHashCode() => Token?.GetHashCode(StringComparison.Ordinal) ?? 0;
}
