using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The envelope of a service's answer: data after a success, else error data.</summary>
public class QuenzaServiceResponse<TData, TError>
{
    private const JsonToken OtherValues =
        JsonToken.ArrayBegin | JsonToken.Text | JsonToken.Number | JsonToken.True | JsonToken.False;

    public int HttpCode { get; set; }

    public int StatusCode { get; set; }

    public Either<TData, TError> Result { get; set; } = null!;

    /// <summary>
    /// Reads an envelope; none when the text is no JSON object. The parser that fits its code gets a reader that stands at the value,
    /// or none when the value is missing.
    /// </summary>
    public static QuenzaServiceResponse<TData, TError>? Parse(
        JsonReader reader, Func<JsonReader?, TData> parseData, Func<JsonReader?, TError> parseErrorData)
    {
        if ((reader.Peek() & OtherValues) != 0 || !reader.ReadObjectStart())
        {
            return null;
        }

        var response = new QuenzaServiceResponse<TData, TError>();
        JsonReader? data = null;
        JsonReader? errorData = null;
        while (reader.ReadKey()?.ToString() is { } key)
        {
            switch (key)
            {
                case "success":
                    reader.IgnoreObject();
                    break;
                case "http_code":
                    response.HttpCode = ReadCode(reader, response.HttpCode);
                    break;
                case "status_code":
                    response.StatusCode = ReadCode(reader, response.StatusCode);
                    break;
                case "data":
                    data = Keep(reader);
                    break;
                case "error_data":
                    errorData = Keep(reader);
                    break;
                default:
                    var value = reader.ReadObject();
                    Log<ServiceUtilsLog>.Info(
                        "Unknown key '{0}' in parsing QuenzaServiceResponse with value '{1}'",
                        key,
                        LoggedBody.MaskMember(key, value));
                    break;
            }
        }

        response.Result = response.HttpCode is >= 200 and <= 299
            ? Either<TData, TError>.Left(parseData(data))
            : Either<TData, TError>.Right(parseErrorData(errorData));
        return response;
    }

    private static int ReadCode(JsonReader reader, int before) =>
        reader.ReadObject() is double code && (int)code == code ? (int)code : before;

    private static JsonReader Keep(JsonReader reader)
    {
        var kept = new JsonReader(reader);
        reader.IgnoreObject();
        return kept;
    }
}
