using Quenza.Core.JsonUtil;
using Quenza.Core.Net;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Why a request to the identity service failed.</summary>
public sealed record IdentityServiceError
{
    private static readonly RecordForm<IdentityServiceError> Form = new RecordForm<IdentityServiceError>()
        .Number("code", static record => record.Code, static (record, code) => record.Code = code)
        .Part(
            "category",
            static record => IdentityServiceUtils.Always(IdentityServiceUtils.WriteCategory(record.Category)),
            static (record, reader) => record.Category = IdentityServiceUtils.ReadCategory(reader.ReadString()?.ToString()))
        .Text("message", static record => record.Message, static (record, message) => record.Message = message)
        .Part(
            "detail",
            static record => IdentityServiceUtils.Always(record.Detail),
            static (record, reader) => record.Detail = ReadDetail(reader));

    public IdentityServiceError()
    {
    }

    public IdentityServiceError(int code, IdentityServiceErrorCategory category, string? message, string? detail) =>
        (Code, Category, Message, Detail) = (code, category, message, detail);

    public int Code { get; set; }

    public IdentityServiceErrorCategory Category { get; set; }

    public string? Message { get; set; }

    /// <summary>A text, or JSON; after an unreadable answer the whole answer.</summary>
    public string? Detail { get; set; }

    public static IdentityServiceError? Parse(JsonReader? reader) => Form.Read(reader);

    public JsonFragment ToJson() => Form.Write(this);

    /// <summary>The error for a log, the secrets in its detail hidden.</summary>
    public override string ToString() => (this with { Detail = LoggedBody.MaskSecrets(Detail) }).ToJson().ToString();

    private static string ReadDetail(JsonReader reader) =>
        reader.Peek() == JsonToken.Text ? reader.ReadString()!.Value.ToString() : new JsonFragment(reader.ReadSerialized()).ToString();
}
