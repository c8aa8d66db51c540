namespace Quenza.Core.Net;

/// <summary>HTTP status codes.</summary>
public enum HtmlStatus
{
    Undefined = -1,
    Empty = 0,

    Continue = 100,
    SwitchingProtocols = 101,
    Processing = 102,
    EarlyHints = 103,

    Ok = 200,
    Created = 201,
    Accepted = 202,
    NonAuthoritativeInfo = 203,
    NoContent = 204,
    ResetContent = 205,
    PartialContent = 206,
    MultiStatus = 207,
    AlreadyReported = 208,
    ImUsed = 226,

    MultipleChoices = 300,
    MovedPermanently = 301,
    Found = 302,
    SeeOther = 303,
    NotModified = 304,
    UseProxy = 305,
    SwitchProxy = 306,
    TemporaryRedirect = 307,
    PermanentRedirect = 308,

    BadRequest = 400,
    Unauthorized = 401,
    PaymentRequired = 402,
    Forbidden = 403,
    NotFound = 404,
    MethodNotAllowed = 405,
    NotAcceptible = 406,
    ProxyAuthoriztionRequired = 407,
    RequestTimeout = 408,
    Conflict = 409,
    Gone = 410,
    LengthRequired = 411,
    PreconditionFailed = 412,
    PayloadTooLarge = 413,
    UriTooLong = 414,
    UnsupportedMediaType = 415,
    RangeNotSatisfiable = 416,
    ExpectationFailed = 417,
    ImATeapot = 418,
    MisdirectionReport = 421,
    UnprocessaableEntity = 422,
    Locked = 423,
    FailedDependency = 424,
    TooEarly = 425,
    UpgradeRequired = 426,
    PreconditionRequired = 428,
    TooManyRequests = 429,
    RequestHeaderFieldsTooLarge = 431,
    UnavailableForLegalReasons = 451,

    InternalServiceError = 500,
    NotImplemented = 501,
    BadGateway = 502,
    ServiceUnavailable = 503,
    GatewayTimeout = 504,
    HttpVersionNotSupported = 505,
    VariantAlsoNegotiates = 506,
    InsufficientStorage = 507,
    LoopDetected = 508,
    NotExtended = 510,
    NetworkAuthenticationRequired = 511,
}

/// <summary>Classes of HTTP status codes, such as 200 for all codes from 200 to 299.</summary>
public enum HtmlStatusCategory
{
    Undefined = -1,
    Empty = 0,
    Info = 100,
    Success = 200,
    Redirect = 300,
    ClientError = 400,
    ServerError = 500,
}

/// <summary>Classifies HTTP status codes.</summary>
public static class HtmlStatusUtils
{
    public static HtmlStatus ToHtmlStatus(int code) => Enum.IsDefined((HtmlStatus)code) ? (HtmlStatus)code : HtmlStatus.Undefined;

    public static HtmlStatusCategory ToHtmlStatusCategory(int code) => code switch
    {
        0 => HtmlStatusCategory.Empty,
        >= 100 when Enum.IsDefined((HtmlStatusCategory)(code / 100 * 100)) => (HtmlStatusCategory)(code / 100 * 100),
        _ => HtmlStatusCategory.Undefined,
    };

    public static HtmlStatusCategory ToHtmlStatusCategory(HtmlStatus status) => ToHtmlStatusCategory((int)status);

    /// <summary>Returns whether the same request may succeed if it is retried.</summary>
    public static bool IsRetryable(HtmlStatus status) =>
        status is HtmlStatus.BadGateway or HtmlStatus.ServiceUnavailable or HtmlStatus.GatewayTimeout;
}
