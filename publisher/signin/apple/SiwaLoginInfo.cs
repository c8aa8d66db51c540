using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.SignInWithApple;

/// <summary>The data that Apple returns for a player who has signed in. The name and e-mail address are sent only at the first sign-in.</summary>
public sealed record SiwaLoginInfo
{
    private static readonly RecordForm<SiwaLoginInfo> Form = new RecordForm<SiwaLoginInfo>("SiwaLoginInfo", isClosed: true)
        .OptionalText("name", static record => Present(record.Name), static (record, name) => record.Name = Present(name))
        .OptionalText("mail", static record => Present(record.Email), static (record, email) => record.Email = Present(email))
        .OptionalText("userId", static record => Present(record.UserId), static (record, id) => record.UserId = Present(id))
        .OptionalText("authCode", static record => Present(record.AuthCode), static (record, code) => record.AuthCode = Present(code))
        .OptionalText("idToken", static record => Present(record.IdToken), static (record, token) => record.IdToken = Present(token));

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

    public static SiwaLoginInfo? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    /// <summary>Returns the record as JSON for logs, without the secrets.</summary>
    public override string ToString() => (this with { AuthCode = null, IdToken = null }).ToJson().ToString();

    private static string? Present(string? text) => string.IsNullOrEmpty(text) ? null : text;
}
