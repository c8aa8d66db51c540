using Quenza.Core.Net;

namespace Quenza.Qdk.Services.Common;

/// <summary>The reason why the publisher's API gateway rejected a request.</summary>
public enum ZavError
{
    AppConfigError = 0,
    AuthError = 1,
    AuthExpired = 2,
    AuthInvalidated = 3,
    AuthException = 4,
    InvalidAuthCode = 5,
    JwtConfigError = 6,
    Malformed = 7,
    NetworkTokenInvalid = 8,
    ServiceUnavailable = 9,
    Timeout = 10,

    /// <summary>The gateway's response contains an unknown error category.</summary>
    Undefined = 11,

    /// <summary>The gateway's response contains no error category.</summary>
    None = 12,
}

/// <summary>Reads the error categories in the responses of the publisher's API gateway.</summary>
public static class ZavErrorUtils
{
    public const string ZavPrefix = "zav";

    public static readonly IReadOnlyDictionary<string, ZavError> ZavErrors = new Dictionary<string, ZavError>
    {
        ["zav.auth.appnotfound"] = ZavError.AppConfigError,
        ["zav.auth.appmisconfigured"] = ZavError.AppConfigError,
        ["zav.auth.appnotverified"] = ZavError.AppConfigError,
        ["zav.auth.networkappidnotfound"] = ZavError.AppConfigError,
        ["zav.auth.networkappidnotmapped"] = ZavError.AppConfigError,
        ["zav.auth.unavailable"] = ZavError.AppConfigError,
        ["zav.auth.externalappauthdisabled"] = ZavError.AppConfigError,
        ["zav.auth.multiplenetworkappidsnotsupported"] = ZavError.AppConfigError,
        ["zav.auth.missingnetworkinfo"] = ZavError.AppConfigError,
        ["zav.auth.jwknotfound"] = ZavError.JwtConfigError,
        ["zav.auth.jwkproviderinvalidresponse"] = ZavError.JwtConfigError,
        ["zav.auth.authcodenotfound"] = ZavError.InvalidAuthCode,
        ["zav.auth.authcodeinvalid"] = ZavError.InvalidAuthCode,
        ["zav.cancelled"] = ZavError.Timeout,
        ["zav.timeout"] = ZavError.Timeout,
        ["zav.upstream.unavailable"] = ZavError.ServiceUnavailable,
        ["zav.overloaded"] = ZavError.ServiceUnavailable,
        ["zav.request.malformed"] = ZavError.Malformed,
        ["zav.requestdecodingexception"] = ZavError.Malformed,
        ["zav.decompression.exception"] = ZavError.Malformed,
        ["zav.response.malformed"] = ZavError.Malformed,
        ["zav.malformedpath"] = ZavError.Malformed,
        ["zav.auth.malformedauth"] = ZavError.Malformed,
        ["zav.auth.userunknown"] = ZavError.AuthError,
        ["zav.auth.expired"] = ZavError.AuthExpired,
        ["zav.auth.invalidated"] = ZavError.AuthInvalidated,
        ["zav.auth.signatureinvalid"] = ZavError.AuthError,
        ["zav.auth.networktokeninvalid"] = ZavError.NetworkTokenInvalid,
        ["zav.auth.refreshtokennotfound"] = ZavError.AuthError,
        ["zav.auth.networknotsupported"] = ZavError.AuthError,
        ["zav.auth.complianceauthdisabled"] = ZavError.AuthError,
        ["zav.auth.exception"] = ZavError.AuthException,
    }.AsReadOnly();

    /// <summary>Returns the error category from the headers of a response. The category can be in upper or lower case.</summary>
    public static ZavError GetZavError(IWebResponse? response) =>
        GetZavError(response?.GetHeader("ERROR-CATEGORY")?.ToLowerInvariant());

    /// <param name="errorCategory">The error category in lower case.</param>
    public static ZavError GetZavError(string? errorCategory) =>
        errorCategory?.StartsWith(ZavPrefix, StringComparison.Ordinal) == true
            ? ZavErrors.GetValueOrDefault(errorCategory, ZavError.Undefined)
            : ZavError.None;

    public static bool IsRetryable(ZavError error) => error is ZavError.ServiceUnavailable or ZavError.Timeout;
}
