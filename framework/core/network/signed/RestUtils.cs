using System.Buffers;
using System.Text;
using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>Creates signatures, errors and log messages for the studio's backends.</summary>
public static class RestUtils
{
    private const int MaxWordLength = 20;
    private static readonly SearchValues<char> StructureCharacters = SearchValues.Create("{}[]\"=&");

    /// <summary>Returns the signature of the values in the given order, or null if there are none.</summary>
    public static string? CreateHeaderHash(string sharedSecret, params string?[]? args)
    {
        if (args is not { Length: > 0 })
        {
            return null;
        }

        var joinedArgs = string.Concat(args.Select(static value => $"{value}-"));
        return CreateSignature(joinedArgs + sharedSecret);
    }

    /// <summary>
    /// Returns the error of a failed request, or null if the request succeeded. If the response contains an error record, that record is
    /// returned.
    /// </summary>
    public static RestErrorResponse? ParseErrorResponse(string? errorMessage, HttpError httpError, string? responseBody)
    {
        if (httpError == HttpError.None)
        {
            return null;
        }

        if (string.IsNullOrEmpty(responseBody))
        {
            return CreateGenericResponseParseError(errorMessage);
        }

        RestErrorResponse error;
        try
        {
            error = RecordJson.Read<RestErrorResponse>(responseBody) ?? CreateGenericResponseParseError(errorMessage);
        }
        catch (JsonFormatException)
        {
            return CreateGenericResponseParseError(errorMessage);
        }

        error.rawResponse = responseBody;
        error.errorType = httpError;
        return error;
    }

    public static RestErrorResponse CreateGenericResponseParseError(string? errorMessage) => new(
        RestConsts.RemoteCoreErrorCodes.Unknown,
        string.IsNullOrEmpty(errorMessage) ? "Cannot parse error response" : errorMessage,
        additionalPayload: null,
        HttpError.Unknown,
        header: null,
        rawResponse: null);

    /// <summary>Returns a log message about a request, with its secrets masked.</summary>
    public static string CreateCallLogString(
        string serviceName, string httpMethod, string apiEndpoint, string endpointUrl, string? requestData, string sdkVersion) =>
        $"Calling service {serviceName} endpoint path \"{apiEndpoint}\""
        + $"\n\t-- URL Path     : {apiEndpoint}"
        + $"\n\t-- URL          : {SecretMask.MaskUrl(endpointUrl)}"
        + $"\n\t-- HTTP Method  :  {httpMethod}"
        + $"\n\t-- RequestData  : {MaskSecrets(requestData)}"
        + $"\n\t-- SDKVersion   : {sdkVersion}";

    /// <summary>Returns a log message about a response, with its secrets masked.</summary>
    public static string CreateResponseLogString(
        string serviceName, string apiEndpoint, string endpointUrl, string? responseData, HttpError httpError, string? errorPayload) =>
        $"Response to service {serviceName} endpoint path \"{apiEndpoint}\""
        + $"\n\t-- URL Path     : {apiEndpoint}"
        + $"\n\t-- URL          : {SecretMask.MaskUrl(endpointUrl)}"
        + $"\n\t-- ResponseData : {MaskSecrets(responseData)}"
        + $"\n\t-- HTTPError    : {httpError}"
        + $"\n\t-- ErrorPayload : {errorPayload}";

    internal static string CreateSignature(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text.ToMD5()));

    /// <summary>Masks the secrets in the body of a request or response, so that it can be logged.</summary>
    internal static string MaskSecrets(string? body)
    {
        if (string.IsNullOrEmpty(body))
        {
            return "";
        }

        return IsPlainText(body) ? body : SecretMask.MaskJson(body);
    }

    /// <summary>Returns whether a body is plain text, such as the error message of a gateway, and not JSON, a form or a token.</summary>
    private static bool IsPlainText(string body) =>
        !body.AsSpan().ContainsAny(StructureCharacters) && body.Split(' ').All(static word => word.Length <= MaxWordLength);
}
