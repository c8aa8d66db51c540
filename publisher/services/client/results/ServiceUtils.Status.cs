/*
 * Checks whether a request succeeded when the caller needs no data from it. One overload reads the
 * status in the JSON body through ReadStatus, which calls GetErrorInfo for a nonzero status. The
 * other relies on the transport result and reads errors from the gateway's headers. Both first
 * call FindTaskError, because reading Result of a canceled or faulted task would throw.
 */
using System.Globalization;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <content>Reads responses that contain their own status code.</content>
public static partial class ServiceUtils
{
    /// <summary>Returns success, or the error contained in a JSON response.</summary>
    public static Task<Result<TError>> CheckIfResponseSuccessful<TError>(
        Task<ServiceClientResult<Dictionary<string, object?>>> task, TError unknownError, TError internalError) =>
        task.Callback((Task<ServiceClientResult<Dictionary<string, object?>>> endedTask) =>
        {
            var taskError = FindTaskError(endedTask, nameof(CheckIfResponseSuccessful), internalError);
            if (taskError != null)
            {
                return Result<TError>.Error(taskError);
            }

            // A successful transport is not enough here, since the body can still report an error.
            return endedTask.Result.IsSuccessful
                ? ReadStatus(endedTask.Result.ResponseValue!, unknownError, internalError)
                : Result<TError>.Error(internalError, innerError: endedTask.Result.ErrorInfo);
        });

    /// <summary>Returns success, or the error contained in the gateway's response headers.</summary>
    public static Task<Result<TError>> CheckIfResponseSuccessful<TValue, TError>(
        Task<ServiceClientResult<TValue>> task, IDictionary<string, TError> errors, TError unknownError, TError internalError) =>
        task.Callback((Task<ServiceClientResult<TValue>> endedTask) =>
        {
            var taskError = FindTaskError(endedTask, nameof(CheckIfResponseSuccessful), internalError);
            if (taskError != null)
            {
                return Result<TError>.Error(taskError);
            }

            // The body is not examined, so a successful transport result counts as success
            // whatever status it contains.
            return endedTask.Result.IsSuccessful
                ? Result<TError>.Success()
                : Result<TError>.Error(ReadErrorFromHeaders(endedTask.Result, errors, unknownError, internalError));
        });

    /// <summary>
    /// Returns the error for the code in a response. Codes are positive in responses and negative in the enum.
    /// </summary>
    public static ErrorInfo<TError> GetErrorInfo<TError>(IDictionary<string, object?> dict, TError unknownError)
    {
        // The generic parameter has no enum constraint, so the type is checked at run time.
        if (!typeof(TError).IsEnum)
        {
            throw new ArgumentException("TError must be an enum");
        }

        // "error" takes precedence, and "error_data" is read only if the first lookup gives null.
        var error = CollectionsUtil.GetDictionary(dict, "error", defaultValue: null)
            ?? CollectionsUtil.GetDictionary(dict, "error_data", defaultValue: null)
            ?? throw new InvalidOperationException(
                "The given dictionary does not have valid values for neither key \"error\" nor \"error_data\"");
        // Normalises the sign to match the enum: both 42 and -42 become -42, and 0 stays 0. The
        // minimum int has no positive counterpart, so Math.Abs throws for it.
        var errorCode = -Math.Abs(CollectionsUtil.GetIntOrThrow(error, "code"));
        var message = CollectionsUtil.GetStringOrThrow(error, "message");
        // IsDefined throws if the enum's underlying type is not int, because errorCode is an int.
        if (Enum.IsDefined(typeof(TError), errorCode))
        {
            return new ErrorInfo<TError>((TError)Enum.ToObject(typeof(TError), errorCode), message);
        }

        Log<ServiceUtilsLog>.Warn("Received error with unknown code: {0}. Defaulting to GraphServiceError.Unknown.", errorCode);
        // The message preserves the code that the enum lacks: 42 with "Busy" gives "[Unknown Error
        // Code: -42] Busy".
        return new ErrorInfo<TError>(
            unknownError, string.Create(CultureInfo.InvariantCulture, $"[Unknown Error Code: {errorCode}] {message}"));
    }

    private static Result<TError> ReadStatus<TError>(Dictionary<string, object?> json, TError unknownError, TError internalError)
    {
        try
        {
            var status = CollectionsUtil.GetNullableInt(json, "status", defaultValue: null)
                ?? CollectionsUtil.GetNullableInt(json, "status_code", defaultValue: null);
            // The status only decides between success and failure. For a status of 7, the reported
            // error comes from "code" inside the error object, not from the 7.
            return status switch
            {
                null => Result<TError>.Error(internalError, "Unable to parse status/status_code from response data."),
                0 => Result<TError>.Success(),
                _ => Result<TError>.Error(GetErrorInfo(json, unknownError)),
            };
        }
        catch (Exception e)
        {
            // Also reached when a nonzero status comes without an error object, or when its code
            // or message cannot be read, so the caller gets internalError rather than an
            // exception.
            return Result<TError>.Error(internalError, "Unable to parse error info", exception: e);
        }
    }
}
