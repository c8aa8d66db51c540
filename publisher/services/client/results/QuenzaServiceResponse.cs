using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The common format of all service responses. Contains data if the request succeeded, and error data otherwise.</summary>
public class QuenzaServiceResponse<TData, TError>
{
    private const JsonToken NonObjectTokens =
        JsonToken.ArrayBegin | JsonToken.Text | JsonToken.Number | JsonToken.True | JsonToken.False;

    public int HttpCode { get; set; }

    public int StatusCode { get; set; }

    public Either<TData, TError> Result { get; set; } = null!;

    /// <summary>Reads a response. Returns null if the text is not a JSON object.</summary>
    /// <remarks>
    /// Calls <paramref name="parseData"/> if the HTTP status code indicates success, otherwise <paramref name="parseErrorData"/>. The
    /// function receives a reader positioned at the data, or null if the response contains none.
    /// </remarks>
    public static QuenzaServiceResponse<TData, TError>? Parse(
        JsonReader reader, Func<JsonReader?, TData> parseData, Func<JsonReader?, TError> parseErrorData)
    {
        if ((reader.Peek() & NonObjectTokens) != 0 || !reader.ReadObjectStart())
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
                    // Ignored, because the HTTP status code shows whether the request was successful.
                    reader.IgnoreObject();
                    break;
                case "http_code":
                    response.HttpCode = ReadCode(reader, response.HttpCode);
                    break;
                case "status_code":
                    response.StatusCode = ReadCode(reader, response.StatusCode);
                    break;
                case "data":
                    data = TakeValueReader(reader);
                    break;
                case "error_data":
                    errorData = TakeValueReader(reader);
                    break;
                default:
                    var value = reader.ReadObject();
                    Log<ServiceUtilsLog>.Info(
                        "Unknown key '{0}' in parsing QuenzaServiceResponse with value '{1}'",
                        key,
                        BodyMasker.MaskMember(key, value));
                    break;
            }
        }

        response.Result = response.HttpCode is >= 200 and <= 299
            ? Either<TData, TError>.Left(parseData(data))
            : Either<TData, TError>.Right(parseErrorData(errorData));
        return response;
    }

    private static int ReadCode(JsonReader reader, int defaultCode) =>
        reader.ReadObject() is double code && (int)code == code ? (int)code : defaultCode;

    /// <summary>Returns a new reader for the next value, and moves the given reader past this value.</summary>
    private static JsonReader TakeValueReader(JsonReader reader)
    {
        var valueReader = new JsonReader(reader);
        reader.IgnoreObject();
        return valueReader;
    }
}
