using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>A code that the player enters on another device to link their account.</summary>
public sealed class LinkingCodeDetails
{
    private static readonly JsonMapping<LinkingCodeDetails> Mapping = new JsonMapping<LinkingCodeDetails>("LinkingCodeDetails")
        .ReadOnlyText("linking_code", static (record, code) => record.Code = code)
        .ReadOnlyText("session_id", static (record, id) => record.SessionId = id);

    public LinkingCodeDetails()
    {
    }

    public LinkingCodeDetails(string? code, string? sessionId)
    {
        Code = code;
        SessionId = sessionId;
    }

    public string? Code { get; set; }

    public string? SessionId { get; set; }

    public static LinkingCodeDetails? Parse(JsonReader? reader) => Mapping.Read(reader);
}
