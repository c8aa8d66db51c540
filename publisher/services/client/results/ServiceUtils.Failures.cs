using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Finds out why a request failed: the gateway's headers name the reason, or the connection was missing.</summary>
public static partial class ServiceUtils
{
    private const string ErrorCategory = "ERROR-CATEGORY";
    private const string ErrorMessage = "ERROR-MESSAGE";

    /// <summary>Whether the web request under a failure found no way to the server.</summary>
    public static bool IsNetworkConnectionProblemOrInternetIsUnreachable(ErrorInfo? errorInfo) =>
        errorInfo?.InnerError is { Error: WebErrorInfo<WebError> { ErrorType: var error }, Message: var message }
        && (error is WebError.NoInternet or WebError.NoDns or WebError.Timeout or WebError.NetworkingError
            || error.IsServerUnreachable(message));

    private static ErrorInfo<TError> ExplainFailure<TValue, TError>(
        ServiceClientResult<TValue> content, IDictionary<string, object>? errors, TError unknownError, TError internalError)
    {
        var info = content.ErrorInfo;
        if (content.Response == null)
        {
            if (info?.Error?.ErrorType == TransportError.Timeout)
            {
                Log<ServiceUtilsLog>.Trace("Timeout: null response. Result: {0}", content);
            }
            else
            {
                Log<ServiceUtilsLog>.Error("Null response.  Result: {0}", content);
            }

            return new ErrorInfo<TError>(internalError, "No response.", info);
        }

        var (category, message) = (content.Response.GetHeader(ErrorCategory), content.Response.GetHeader(ErrorMessage));
        var combined = $"{category}|{message}";
        if (FindError(errors, combined, out var known))
        {
            Log<ServiceUtilsLog>.Error("error {0} contains error.  Result: {1}", combined, content);
            return new ErrorInfo<TError>((TError)known!, message);
        }

        if (IsNetworkConnectionProblemOrInternetIsUnreachable(info))
        {
            Log<ServiceUtilsLog>.Info("Network connection problem or Internet is unreachable.  Result: {0}", content);
            return new ErrorInfo<TError>(internalError, info?.Message, info);
        }

        if (string.IsNullOrEmpty(category) && string.IsNullOrEmpty(message))
        {
            Log<ServiceUtilsLog>.Error("Some other transport error occurred.  Forwarding along original error.  Result: {0}", content);
            return new ErrorInfo<TError>(internalError, info?.Message, info);
        }

        Log<ServiceUtilsLog>.Error(
            "Service reported some kind of error, but we don't know what it is.  Reporting as unknown error.  Result: {0}", content);
        return new ErrorInfo<TError>(unknownError, message);
    }

    /// <summary>The first entry whose key stands in the text.</summary>
    private static bool FindError<T>(IDictionary<string, T>? errors, string text, out T? error)
    {
        var key = errors?.Keys.FirstOrDefault(key => text.Contains(key, StringComparison.Ordinal));
        error = key == null ? default : errors![key];
        return key != null;
    }

    private static ErrorInfo<TError> ReadHeaders<TValue, TError>(
        ServiceClientResult<TValue> failed, IDictionary<string, TError> errors, TError unknownError, TError internalError)
    {
        if (failed.Response == null)
        {
            return new ErrorInfo<TError>(internalError, "No response.", failed.ErrorInfo);
        }

        var (category, message) = (failed.Response.GetHeader(ErrorCategory), failed.Response.GetHeader(ErrorMessage));
        var combined = $"{category}|{message}";
        if (FindError(errors, combined, out var known))
        {
            return new ErrorInfo<TError>(known!, message);
        }

        return string.IsNullOrEmpty(category) && string.IsNullOrEmpty(message)
            ? new ErrorInfo<TError>(internalError, "Error occurred, but no error headers were provided.", failed.ErrorInfo)
            : new ErrorInfo<TError>(unknownError, $"Error unrecognized: {combined}", failed.ErrorInfo);
    }
}
