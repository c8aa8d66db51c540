using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>A token that proves that an e-mail address belongs to the player.</summary>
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
