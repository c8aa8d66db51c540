using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>
/// The URL of a web page where the player signs in or manages their account, and the credentials for requesting the outcome.
/// </summary>
public sealed class WebAuthDetails
{
    private static readonly JsonMapping<WebAuthDetails> Mapping = new JsonMapping<WebAuthDetails>("WebAuthDetails")
        .OptionalText("url", static record => record.Url, static (record, url) => record.Url = url)
        .OptionalText("session_id", static record => record.SessionId, static (record, id) => record.SessionId = id)
        .OptionalText("auth_code", static record => record.AuthCode, static (record, code) => record.AuthCode = code);

    public WebAuthDetails()
    {
    }

    public WebAuthDetails(string? url, string? sessionId, string? authCode)
    {
        Url = url;
        SessionId = sessionId;
        AuthCode = authCode;
    }

    public string? Url { get; set; }

    public string? SessionId { get; set; }

    public string? AuthCode { get; set; }

    public static WebAuthDetails? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
