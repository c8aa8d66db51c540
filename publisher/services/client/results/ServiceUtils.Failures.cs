/*
 * Turns a failed service result into the caller's own error type. Both converters look for known
 * texts in the two gateway headers, and fall back to internalError when there is no response or no
 * header text, or to unknownError when the headers match nothing. DetermineAndLogError also logs
 * each outcome and recognises connection problems, while ReadErrorFromHeaders does neither. The
 * ExtractResponse and CheckIfResponseSuccessful overloads that take an error dictionary call them.
 */
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <content>Determines why a request failed, based on the gateway's response headers or a missing connection.</content>
public static partial class ServiceUtils
{
    private const string ErrorCategory = "ERROR-CATEGORY";
    private const string ErrorMessage = "ERROR-MESSAGE";

    /// <summary>Returns whether a request failed because there was no connection to the server.</summary>
    public static bool IsNetworkConnectionProblemOrInternetIsUnreachable(ErrorInfo? errorInfo)
    {
        var webError = errorInfo?.InnerError;
        // The web error is expected one level down, as the inner error of the transport error. A
        // null at any level, or another error type, fails this pattern and yields false.
        if (webError?.Error is not WebErrorInfo<WebError> { ErrorType: var errorType })
        {
            return false;
        }

        return errorType is WebError.NoInternet or WebError.NoDns or WebError.Timeout or WebError.NetworkingError
            || errorType.IsServerUnreachable(webError.Message);
    }

    private static ErrorInfo<TError> DetermineAndLogError<TValue, TError>(
        ServiceClientResult<TValue> failedResult, IDictionary<string, object>? errorsByText, TError unknownError, TError internalError)
    {
        var errorInfo = failedResult.ErrorInfo;
        if (failedResult.Response == null)
        {
            // A timeout is logged only as a trace, but the caller gets the same internalError as
            // for other missing responses.
            if (errorInfo?.Error?.ErrorType == TransportError.Timeout)
            {
                Log<ServiceUtilsLog>.Trace("Timeout: null response. Result: {0}", failedResult);
            }
            else
            {
                Log<ServiceUtilsLog>.Error("Null response.  Result: {0}", failedResult);
            }

            return new ErrorInfo<TError>(internalError, "No response.", errorInfo);
        }

        var category = failedResult.Response.GetHeader(ErrorCategory);
        var message = failedResult.Response.GetHeader(ErrorMessage);
        // Joining both headers lets one search cover them. Category "AUTH" and message "expired"
        // give "AUTH|expired", which the keys "AUTH", "expired" and "AUTH|expired" all match.
        // Without headers the text is just "|".
        var headerText = $"{category}|{message}";
        if (TryGetErrorByText(errorsByText, headerText, out var knownError))
        {
            Log<ServiceUtilsLog>.Error("error {0} contains error.  Result: {1}", headerText, failedResult);
            // The dictionary holds plain objects, so a value that is not a TError makes this cast
            // throw. ExtractResponse catches that and reports unknownError.
            return new ErrorInfo<TError>((TError)knownError!, message);
        }

        // Checked after the headers, so a known gateway error takes precedence over a connection
        // problem.
        if (IsNetworkConnectionProblemOrInternetIsUnreachable(errorInfo))
        {
            Log<ServiceUtilsLog>.Info("Network connection problem or Internet is unreachable.  Result: {0}", failedResult);
            return new ErrorInfo<TError>(internalError, errorInfo?.Message, errorInfo);
        }

        if (string.IsNullOrEmpty(category) && string.IsNullOrEmpty(message))
        {
            Log<ServiceUtilsLog>.Error("Some other transport error occurred.  Forwarding along original error.  Result: {0}", failedResult);
            return new ErrorInfo<TError>(internalError, errorInfo?.Message, errorInfo);
        }

        Log<ServiceUtilsLog>.Error(
            "Service reported some kind of error, but we don't know what it is.  Reporting as unknown error.  Result: {0}", failedResult);
        return new ErrorInfo<TError>(unknownError, message);
    }

    /// <summary>Finds the first error whose key is contained in the text.</summary>
    private static bool TryGetErrorByText<T>(IDictionary<string, T>? errorsByText, string text, out T? error)
    {
        // The match is case-sensitive and follows the dictionary's enumeration order, so with
        // overlapping keys such as "AUTH" and "AUTH|expired" the one enumerated first wins.
        var key = errorsByText?.Keys.FirstOrDefault(key => text.Contains(key, StringComparison.Ordinal));
        error = key == null ? default : errorsByText![key];
        return key != null;
    }

    private static ErrorInfo<TError> ReadErrorFromHeaders<TValue, TError>(
        ServiceClientResult<TValue> failedResult, IDictionary<string, TError> errorsByText, TError unknownError, TError internalError)
    {
        if (failedResult.Response == null)
        {
            return new ErrorInfo<TError>(internalError, "No response.", failedResult.ErrorInfo);
        }

        var category = failedResult.Response.GetHeader(ErrorCategory);
        var message = failedResult.Response.GetHeader(ErrorMessage);
        var headerText = $"{category}|{message}";
        if (TryGetErrorByText(errorsByText, headerText, out var knownError))
        {
            return new ErrorInfo<TError>(knownError!, message);
        }

        if (string.IsNullOrEmpty(category) && string.IsNullOrEmpty(message))
        {
            return new ErrorInfo<TError>(
                internalError, "Error occurred, but no error headers were provided.", failedResult.ErrorInfo);
        }

        // Keeps the header text in the message and the transport error as inner error, because
        // nothing is logged here.
        return new ErrorInfo<TError>(unknownError, $"Error unrecognized: {headerText}", failedResult.ErrorInfo);
    }
}
