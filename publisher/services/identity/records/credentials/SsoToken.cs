using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The token with which other apps of the publisher on the same device sign in as the same user.</summary>
public sealed class SsoToken : IEquatable<SsoToken>
{
    private static readonly RecordForm<SsoToken> Form = new RecordForm<SsoToken>("SsoToken")
        .Text("token", static record => record.Token, static (record, token) => record.Token = token)
        .Time("issued_at", static record => record.IssuedAt, static (record, time) => record.IssuedAt = time)
        .Methods(
            "auth_context",
            static record => record.AuthenticationContexts,
            static (record, methods) => record.AuthenticationContexts = methods);

    public SsoToken()
    {
    }

    /// <summary>One without a text is reported and stays empty.</summary>
    public SsoToken(string? token, DateTime issuedAt, IReadOnlySet<AuthenticationMethod>? authenticationContexts)
    {
        if (Preconditions.NotNull(token, "SsoToken"))
        {
            (Token, IssuedAt, AuthenticationContexts) = (token, issuedAt, authenticationContexts);
        }
    }

    public string? Token { get; set; }

    public DateTime IssuedAt { get; set; }

    /// <summary>How its holder showed who he is. None counts as an empty set.</summary>
    public IReadOnlySet<AuthenticationMethod>? AuthenticationContexts { get; set; }

    public static SsoToken? Parse(string? text) => Form.Read(text);

    public static SsoToken? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => ToJson().ToString();

    /// <summary>Times are the same within a second, the smallest step in which they travel.</summary>
    public bool Equals(SsoToken? other) =>
        other != null
        && Token == other.Token
        && TokenParts.AreSame(IssuedAt, other.IssuedAt)
        && TokenParts.AreSame(AuthenticationContexts, other.AuthenticationContexts);

    public override bool Equals(object? obj) => Equals(obj as SsoToken);

    public override int GetHashCode() => Token?.GetHashCode(StringComparison.Ordinal) ?? 0;
}
