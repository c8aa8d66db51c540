/*
 * Turns what the engine reports about a finished attempt, an HTTP status and an error text, into a
 * WebResult. The sending code first asks IsRetryableLowLevelNetworkError whether to repeat the
 * attempt. If not, and the attempt ran to its end, GetResult determines the status, builds the
 * response, maps the error text with GetWebError and lets ClassifyResult weigh the two. An error
 * text is read either as a numeric code before a comma or as a plain message, and ClassifyError
 * has an overload for each.
 */
using System.Text.RegularExpressions;
using Quenza.Core.Net.Profiling;
using Quenza.Core.Util;

namespace Quenza.Core.Net.NexoWebRequestImplementation;

/// <content>Classifies the errors of a finished attempt. The engine's messages and codes differ between operating systems.</content>
public partial class NexoWebRequest
{
    /// <summary>
    /// Most of these messages must match the whole error text, including case and final
    /// punctuation. The Java exception names and the constants ending in Pre are compared as
    /// prefixes instead, because details such as the host name follow them. They must stay
    /// constants to be usable in the patterns below.
    /// </summary>
    public const string ClientTimeout = "timeout exceeded";
    public const string ClientTimeoutWindows = "Request timeout";
    public const string ClientTimeoutAndroid = "java.net.SocketTimeoutException:";
    public const string NoInternet = "No internet connection found.";
    public const string NoInternet2 = "The Internet connection appears to be offline.";
    public const string NoInternet3 = "Network is unreachable";
    public const string NoInternet4 = "Cannot resolve destination host";
    public const string NoInternetAndroid = "java.net.NoRouteToHostException:";
    public const string NoDnsPre = "Could not resolve host:";
    public const string NoDns = "A server with the specified hostname could not be found.";
    public const string DnsTimeoutPre = "Resolving host timed out:";
    public const string DnsAndroidPre = "java.net.UnknownHostException:";
    public const string ConnectionLost = "The network connection was lost.";
    public const string SslHandshakeErrorIos = "An SSL error has occurred and a secure connection to the server cannot be made.";
    public const string SslHandshakeErrorAndroid1 = "javax.net.ssl.SSLHandshakeException:";
    public const string SslHandshakeErrorAndroid2 = "javax.net.ssl.SSLException: SSL handshake";
    public const string CannotConnectDestinationHost = "Cannot connect to destination host.";

    private const int FirstErrorStatus = 400;

    /// <summary>
    /// The space before the group keeps the protocol version out of the match: "HTTP/1.1 404 Not
    /// Found" yields 404.
    /// </summary>
    [GeneratedRegex("HTTP.* ([0-9]+)")]
    private static partial Regex StatusRegex { get; }

    /// <summary>Returns the error code before the first comma of an error message, or -1 if there is none.</summary>
    public static NSURLError ParseiOSErrorCodeFromErrorString(string error) =>
        error.Split(',', 2) is [var code, _] && StringUtil.TryParseInvariant(code, out int number)
            ? (NSURLError)number
            : NSURLError.NSURLErrorUnknown;

    /// <summary>
    /// Looks only at the error text; ClassifyResult takes the HTTP status into account later. A
    /// code wins over the message, so a text that begins with "-1001," becomes Timeout without any
    /// comparison of its wording.
    /// </summary>
    public static WebError GetWebError(NexoWebRequestWrapper request)
    {
        if (request.Error is not { Length: > 0 } error)
        {
            return WebError.None;
        }

        var errorCode = ParseiOSErrorCodeFromErrorString(error);

        // All known codes are negative. Any other number belongs to the message itself.
        return errorCode < 0 && errorCode != NSURLError.NSURLErrorUnknown ? ClassifyError(errorCode) : ClassifyError(error);
    }

    /// <summary>Returns whether a connection failed for a potentially temporary reason.</summary>
    public static bool IsRetryableLowLevelNetworkError(string? error, NexoWebRequestError webRequestError)
    {
        if (string.IsNullOrEmpty(error))
        {
            return false;
        }

        // If the text contains a code, the code alone decides, and neither the wording nor
        // webRequestError is consulted.
        var errorCode = ParseiOSErrorCodeFromErrorString(error);
        if (errorCode != NSURLError.NSURLErrorUnknown)
        {
            return IsRetryableCode(errorCode);
        }

        // Without a code, either a known message or the engine's own error category is enough for
        // a retry.
        return error is ConnectionLost or SslHandshakeErrorIos or CannotConnectDestinationHost
            || webRequestError is NexoWebRequestError.CannotConnectToHost or NexoWebRequestError.SSLCannotConnect
            || StartsWith(error, SslHandshakeErrorAndroid1)
            || StartsWith(error, SslHandshakeErrorAndroid2);
    }

    /// <summary>Returns the result of a finished attempt.</summary>
    public WebResult GetResult(NexoWebRequestWrapper response)
    {
        // The engine's status is preferred, and the headers and the message are searched only if
        // it is zero or negative.
        var status = response.ResponseCode > 0 ? response.ResponseCode : FindStatus(response);

        // An error status has a response body. Any other error means that no complete response has been received.
        var hasBody = status >= FirstErrorStatus || response.Error == null;
        // A 404 keeps its body even though the engine reports an error, whereas a 200 whose
        // connection broke gets a null body, so that callers do not mistake partial data for a
        // full response.
        var webResponse = new BasicWebResponse(
            Math.Max(0, status),
            hasBody ? response.DownloadedText : null,
            hasBody ? response.DownloadedBytes : null,
            response.ResponseHeaders);
        NetworkProfiler.RegisterNetworkIncomingTransfer(response.Url, (ulong)(webResponse.Bytes?.Length ?? 0));

        // An error status counts as a failure even if the engine reported no error. The message of
        // the result is null in that case.
        var (error, isRetryable) = ClassifyResult(GetWebError(response), webResponse);
        return error == WebError.None
            ? new WebResult(this, webResponse)
            : new WebResult(this, webResponse, isRetryable, error, response.Error);
    }

    /// <summary>
    /// A timeout code is missing here on purpose of the flow: the attempt is not repeated
    /// internally, but its result is still marked as retryable for the caller.
    /// </summary>
    private static bool IsRetryableCode(NSURLError code) => code
        is NSURLError.NSURLErrorUserAuthenticationRequired
        or NSURLError.NSURLErrorUserCancelledAuthentication
        or NSURLError.NSURLErrorNotConnectedToInternet
        or NSURLError.NSURLErrorResourceUnavailable
        or NSURLError.NSURLErrorDNSLookupFailed
        or NSURLError.NSURLErrorNetworkConnectionLost
        or NSURLError.NSURLErrorCannotConnectToHost
        or NSURLError.NSURLErrorCannotFindHost
        || IsSslError(code);

    /// <summary>
    /// The codes are negative, so the rejected certificate (-1205) is the lower bound and the
    /// failed secure connection (-1200) the upper one.
    /// </summary>
    private static bool IsSslError(NSURLError code) =>
        code is >= NSURLError.NSURLErrorClientCertificateRejected and <= NSURLError.NSURLErrorSecureConnectionFailed;

    /// <summary>
    /// Unlisted codes become UnknownError, which ClassifyResult may still replace with Status or
    /// Timeout.
    /// </summary>
    private static WebError ClassifyError(NSURLError code) => code switch
    {
        NSURLError.NSURLErrorNotConnectedToInternet
            or NSURLError.NSURLErrorNetworkConnectionLost
            or NSURLError.NSURLErrorCannotConnectToHost => WebError.NoInternet,
        NSURLError.NSURLErrorDNSLookupFailed or NSURLError.NSURLErrorCannotFindHost => WebError.NoDns,
        NSURLError.NSURLErrorUnsupportedURL or NSURLError.NSURLErrorBadURL => WebError.BadRequest,
        NSURLError.NSURLErrorTimedOut => WebError.Timeout,
        _ when IsSslError(code) => WebError.SslError,
        _ => WebError.UnknownError,
    };

    /// <summary>
    /// SSL messages and CannotConnectDestinationHost have no case here. They are retried, but once
    /// no retry is left they are reported as UnknownError.
    /// </summary>
    private static WebError ClassifyError(string error) => error switch
    {
        NoDns => WebError.NoDns,
        _ when StartsWith(error, NoDnsPre) || StartsWith(error, DnsTimeoutPre) || StartsWith(error, DnsAndroidPre) => WebError.NoDns,
        NoInternet or NoInternet2 or NoInternet3 or NoInternet4 => WebError.NoInternet,
        _ when StartsWith(error, NoInternetAndroid) => WebError.NoInternet,
        ClientTimeout or ClientTimeoutWindows => WebError.Timeout,
        _ when StartsWith(error, ClientTimeoutAndroid) => WebError.Timeout,
        ConnectionLost => WebError.NetworkingError,
        _ => WebError.UnknownError,
    };

    /// <summary>
    /// The invariant culture makes the result independent of the language set on the device.
    /// </summary>
    private static bool StartsWith(string text, string start) => text.StartsWith(start, StringComparison.InvariantCulture);

    /// <summary>Finds the HTTP status in the headers or the error message, for engines that do not report it otherwise.</summary>
    private static int FindStatus(NexoWebRequestWrapper response)
    {
        // If this header exists, the error message is not searched. A header that holds only a
        // number, such as "404", does not match the pattern and is parsed as a whole.
        if (response.ResponseHeaders?.GetValueOrDefault("STATUS") is { } statusLine)
        {
            var match = StatusRegex.Match(statusLine);
            var text = match.Success ? match.Groups[1].Value : statusLine;
            return StringUtil.TryParseInvariant(text, out int headerStatus) ? headerStatus : response.ResponseCode;
        }

        // Some engines begin their error messages with the status, such as "404: Not Found".
        if (response.Error is { Length: >= 5 } error && error[3] == ':' && StringUtil.TryParseInvariant(error[..3], out int errorStatus))
        {
            return errorStatus;
        }

        // This value is zero or negative, because GetResult calls this method only then, and
        // GetResult raises it to at least 0.
        return response.ResponseCode;
    }

    /// <summary>
    /// Returns the final error of an attempt, and whether the caller can send the request again. The HTTP status of a response takes
    /// precedence over the engine's error.
    /// </summary>
    private (WebError Error, bool IsRetryable) ClassifyResult(WebError error, BasicWebResponse response)
    {
        var hasErrorStatus = response.HtmlStatusCategory is HtmlStatusCategory.ClientError or HtmlStatusCategory.ServerError;
        var isOkOrEmpty = response.HtmlStatus is HtmlStatus.Ok or HtmlStatus.Empty;
        // An error that was not recognized also counts as a status error unless the status is Ok
        // or Empty. Whether the caller may retry then depends on the status alone.
        if (hasErrorStatus || (error == WebError.UnknownError && !isOkOrEmpty))
        {
            return (WebError.Status, HtmlStatusUtils.IsRetryable(response.HtmlStatus));
        }

        // An unrecognized error that arrives after the time limit is attributed to the limit. With
        // a limit of 10 seconds, an unknown error after 11 seconds becomes Timeout, but after 5
        // seconds it stays UnknownError.
        if (error == WebError.UnknownError && IsTimeoutReached(out _))
        {
            return (WebError.Timeout, IsRetryable: true);
        }

        // SslError, BadRequest and UnknownError are therefore final for the caller.
        var isRetryable = error
            is WebError.NoInternet or WebError.NoDns or WebError.Timeout or WebError.ProgressTimeout or WebError.NetworkingError;
        return (error, isRetryable);
    }
}
