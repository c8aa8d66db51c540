using System.Buffers;
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>Signatures, error records and log texts of the studio's backends.</summary>
public static class RestUtils
{
    private const int LongestWord = 20;
    private static readonly SearchValues<char> RecordSigns = SearchValues.Create("{}[]\"=&");

    /// <summary>The signature over those values, in their order; null without any.</summary>
    public static string? CreateHeaderHash(string sharedSecret, params string?[]? args) =>
        args is { Length: > 0 } ? Sign(string.Concat(args.Select(static value => $"{value}-")) + sharedSecret) : null;

    /// <summary>The record of a failed exchange: the backend's own where it sent one. Null when nothing failed.</summary>
    public static RestErrorResponse? ParseErrorResponse(string? errorMessage, HttpError httpError, string? responseBody)
    {
        if (httpError == HttpError.None)
        {
            return null;
        }

        RestErrorResponse error;
        try
        {
            if (string.IsNullOrEmpty(responseBody))
            {
                return CreateGenericResponseParseError(errorMessage);
            }

            error = RecordJson.Read<RestErrorResponse>(responseBody) ?? CreateGenericResponseParseError(errorMessage);
        }
        catch (JsonFormatException)
        {
            return CreateGenericResponseParseError(errorMessage);
        }

        (error.rawResponse, error.errorType) = (responseBody, httpError);
        return error;
    }

    public static RestErrorResponse CreateGenericResponseParseError(string? errorMessage) => new(
        RestConsts.RemoteCoreErrorCodes.Unknown,
        string.IsNullOrEmpty(errorMessage) ? "Cannot parse error response" : errorMessage,
        null,
        HttpError.Unknown,
        null,
        null);

    /// <summary>A request for the log, without its secrets.</summary>
    public static string CreateCallLogString(
        string serviceName, string httpMethod, string apiEndpoint, string endpointUrl, string? requestData, string sdkVersion) =>
        $"Calling service {serviceName} endpoint path \"{apiEndpoint}\""
        + $"\n\t-- URL Path     : {apiEndpoint}"
        + $"\n\t-- URL          : {SecretMask.MaskUrl(endpointUrl)}"
        + $"\n\t-- HTTP Method  :  {httpMethod}"
        + $"\n\t-- RequestData  : {Masked(requestData)}"
        + $"\n\t-- SDKVersion   : {sdkVersion}";

    /// <summary>An answer for the log, without its secrets.</summary>
    public static string CreateResponseLogString(
        string serviceName, string apiEndpoint, string endpointUrl, string? responseData, HttpError httpError, string? errorPayload) =>
        $"Response to service {serviceName} endpoint path \"{apiEndpoint}\""
        + $"\n\t-- URL Path     : {apiEndpoint}"
        + $"\n\t-- URL          : {SecretMask.MaskUrl(endpointUrl)}"
        + $"\n\t-- ResponseData : {Masked(responseData)}"
        + $"\n\t-- HTTPError    : {httpError}"
        + $"\n\t-- ErrorPayload : {errorPayload}";

    internal static string Sign(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text.ToMD5()));

    /// <summary>A body as it may be logged.</summary>
    internal static string Masked(string? body) => string.IsNullOrEmpty(body) ? "" : IsPlain(body) ? body : SecretMask.MaskJson(body);

    /// <summary>Whether a body is a sentence, such as a gateway's, rather than a record, a form or a token.</summary>
    private static bool IsPlain(string body) =>
        !body.AsSpan().ContainsAny(RecordSigns) && body.Split(' ').All(static word => word.Length <= LongestWord);
}
