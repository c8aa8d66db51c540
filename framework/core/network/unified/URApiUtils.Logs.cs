using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

/// <content>Log messages for clients that log their requests. Secrets are masked.</content>
public static partial class URApiUtils
{
    public static string CreateCallLogString(
        string serviceName,
        string httpMethod,
        string apiEndpoint,
        string endpointUrl,
        string? requestData,
        string sdkVersion,
        bool isCached,
        IReadOnlyDictionary<string, string>? headers,
        float? timeout) =>
        RestUtils.CreateCallLogString(serviceName, httpMethod, apiEndpoint, endpointUrl, requestData, sdkVersion)
        + $"\n\t-- Cached Request   : {isCached}"
        + $"\n\t-- Timeout   : {timeout?.ToString(CultureInfo.InvariantCulture) ?? "Default"}"
        + string.Concat(headers?.Select(static header => $"\n\t-- Header: {header.Key}={SecretMask.MaskValue(header.Key, header.Value)}") ?? []);

    public static string CreateResponseLogString(
        string serviceName,
        string apiEndpoint,
        string endpointUrl,
        string? responseData,
        HttpError httpError,
        string? errorMessage,
        bool isCached) =>
        $"Response to service {serviceName} endpoint path \"{apiEndpoint}\""
        + $"\n\t-- URL Path     : {apiEndpoint}"
        + $"\n\t-- URL          : {SecretMask.MaskUrl(endpointUrl)}"
        + $"\n\t-- ResponseData : {RestUtils.MaskSecrets(responseData)}"
        + $"\n\t-- HTTPError    : {httpError}"
        + $"\n\t-- ErrorMessage : {errorMessage}"
        + $"\n\t-- Cached Request : {isCached}";
}
