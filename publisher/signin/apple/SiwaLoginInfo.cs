using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>
/// The data that Apple returns for a player who has signed in. The name and e-mail address are sent only on the first sign-in.
/// </summary>
public sealed record SiwaLoginInfo
{
    private static readonly JsonMapping<SiwaLoginInfo> Serializer = new JsonMapping<SiwaLoginInfo>(
        "SiwaLoginInfo", isWrittenByProgramOnly: true)
        .OptionalText("name", static record => NullIfEmpty(record.Name), static (record, name) => record.Name = NullIfEmpty(name))
        .OptionalText("mail", static record => NullIfEmpty(record.Email), static (record, email) => record.Email = NullIfEmpty(email))
        .OptionalText("userId", static record => NullIfEmpty(record.UserId), static (record, id) => record.UserId = NullIfEmpty(id))
        .OptionalText(
            "authCode", static record => NullIfEmpty(record.AuthCode), static (record, code) => record.AuthCode = NullIfEmpty(code))
        .OptionalText(
            "idToken", static record => NullIfEmpty(record.IdToken), static (record, token) => record.IdToken = NullIfEmpty(token));

    public SiwaLoginInfo()
    {
    }

    public SiwaLoginInfo(string? name, string? email, string? userId, string? authCode, string? idToken)
    {
        Name = name;
        Email = email;
        UserId = userId;
        AuthCode = authCode;
        IdToken = idToken;
    }

    public string? Name { get; set; }

    public string? Email { get; set; }

    public string? UserId { get; set; }

    public string? AuthCode { get; set; }

    public string? IdToken { get; set; }

    public static SiwaLoginInfo? Parse(JsonReader? reader) => Serializer.Read(reader);

    public JsonFragment ToJson() => Serializer.Write(this);

    /// <summary>Returns the record as JSON for logs, without the secrets.</summary>
    public override string ToString() => (this with { AuthCode = null, IdToken = null }).ToJson().ToString();

    private static string? NullIfEmpty(string? text) => string.IsNullOrEmpty(text) ? null : text;
}
