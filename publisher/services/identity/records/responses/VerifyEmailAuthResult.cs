using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The result of verifying an e-mail address: a token that proves that the address belongs to the player.</summary>
public sealed class VerifyEmailAuthResult
{
    private static readonly JsonMapping<VerifyEmailAuthResult> Mapping = new JsonMapping<VerifyEmailAuthResult>("VerifyEmailAuthResult")
        .Text("email_token", static record => record.Token, static (record, token) => record.Token = token);

    public VerifyEmailAuthResult()
    {
    }

    public VerifyEmailAuthResult(string? token) => Token = token;

    public string? Token { get; set; }

    public static VerifyEmailAuthResult? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
