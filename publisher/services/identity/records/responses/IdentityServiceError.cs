using Quenza.Core.JsonUtil;
using Quenza.Core.Net;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The reason why a request to the identity service failed.</summary>
public sealed record IdentityServiceError
{
    private static readonly JsonMapping<IdentityServiceError> Mapping = new JsonMapping<IdentityServiceError>()
        .Number("code", static record => record.Code, static (record, code) => record.Code = code)
        .Custom(
            "category",
            static record => IdentityServiceUtils.NullableText(IdentityServiceUtils.GetErrorCode(record.Category)),
            static (record, reader) => record.Category = IdentityServiceUtils.ParseErrorCode(reader.ReadString()?.ToString()))
        .Text("message", static record => record.Message, static (record, message) => record.Message = message)
        .Custom(
            "detail",
            static record => IdentityServiceUtils.NullableText(record.Detail),
            static (record, reader) => record.Detail = ReadDetail(reader));

    public IdentityServiceError()
    {
    }

    public IdentityServiceError(int code, IdentityServiceErrorCategory category, string? message, string? detail)
    {
        Code = code;
        Category = category;
        Message = message;
        Detail = detail;
    }

    public int Code { get; set; }

    public IdentityServiceErrorCategory Category { get; set; }

    public string? Message { get; set; }

    /// <summary>Details about the error, as text or JSON. If the response could not be read, this can be the whole response.</summary>
    public string? Detail { get; set; }

    public static IdentityServiceError? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    /// <summary>Returns the error for the log, with secrets masked.</summary>
    public override string ToString() => (this with { Detail = BodyMasker.MaskSecrets(Detail) }).ToJson().ToString();

    private static string ReadDetail(JsonReader reader) =>
        reader.Peek() == JsonToken.Text ? reader.ReadString()!.Value.ToString() : new JsonFragment(reader.ReadSerialized()).ToString();
}
