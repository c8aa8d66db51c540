using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>What Apple tells of a player who has signed in. Name and address come with his first sign-in only.</summary>
public sealed record SiwaLoginInfo
{
    private static readonly JsonMapping<SiwaLoginInfo> Form = new JsonMapping<SiwaLoginInfo>("SiwaLoginInfo", isWrittenByProgramOnly: true)
        .OptionalText("name", static record => Present(record.Name), static (record, name) => record.Name = Present(name))
        .OptionalText("mail", static record => Present(record.Email), static (record, email) => record.Email = Present(email))
        .OptionalText("userId", static record => Present(record.UserId), static (record, id) => record.UserId = Present(id))
        .OptionalText("authCode", static record => Present(record.AuthCode), static (record, code) => record.AuthCode = Present(code))
        .OptionalText("idToken", static record => Present(record.IdToken), static (record, token) => record.IdToken = Present(token));

    public SiwaLoginInfo()
    {
    }

    public SiwaLoginInfo(string? name, string? email, string? userId, string? authCode, string? idToken) =>
        (Name, Email, UserId, AuthCode, IdToken) = (name, email, userId, authCode, idToken);

    public string? Name { get; set; }

    public string? Email { get; set; }

    public string? UserId { get; set; }

    public string? AuthCode { get; set; }

    public string? IdToken { get; set; }

    public static SiwaLoginInfo? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    /// <summary>The record for a log, without what it proves.</summary>
    public override string ToString() => (this with { AuthCode = null, IdToken = null }).ToJson().ToString();

    private static string? Present(string? text) => string.IsNullOrEmpty(text) ? null : text;
}
