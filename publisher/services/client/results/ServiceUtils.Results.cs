using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <content>Converts service client results to service results.</content>
public static partial class ServiceUtils
{
    /// <summary>Converts a response to a service result.</summary>
    /// <param name="content">The response.</param>
    /// <param name="successResult">Creates the result after a successful request.</param>
    /// <param name="errorResult">Creates the result after an error. The second argument is whether the request can be retried.</param>
    public static T ExtractResponse<TValue, T>(
        ServiceClientResult<TValue> content, Func<TValue, T> successResult, Func<ErrorInfo?, bool, T> errorResult)
    {
        if (!content.IsSuccessful)
        {
            return errorResult(content.ErrorInfo, content.IsRetryable);
        }

        try
        {
            return successResult(content.ResponseValue!);
        }
        catch (Exception e)
        {
            const bool IsRetryable = false;
            return errorResult(new ErrorInfo(error: null, "Unexpected response.", exception: e), IsRetryable);
        }
    }

    /// <inheritdoc cref="ExtractResponse{TValue, T}(ServiceClientResult{TValue}, Func{TValue, T}, Func{ErrorInfo, bool, T})"/>
    public static T ExtractResponse<TValue, T>(
        ServiceClientResult<TValue> content, Func<TValue, T> successResult, Func<ErrorInfo?, T> errorResult) =>
        ExtractResponse(content, successResult, (error, _) => errorResult(error));

    /// <summary>
    /// Converts a response to a service result, and identifies any error from the gateway's response headers.
    /// </summary>
    /// <param name="content">The response.</param>
    /// <param name="errors">The errors, keyed by the text that identifies them in the headers. The first match is used.</param>
    /// <param name="successResult">Creates the result after a successful request.</param>
    /// <param name="errorResult">Creates the result after an error.</param>
    public static T ExtractResponse<TValue, TError, T>(
        ServiceClientResult<TValue> content,
        IDictionary<string, object>? errors,
        TError unknownError,
        TError internalError,
        Func<TValue, T> successResult,
        Func<ErrorInfo<TError>, T> errorResult)
    {
        try
        {
            if (content.IsSuccessful)
            {
                Log<ServiceUtilsLog>.Trace("Returning successResult object");
                return successResult(content.ResponseValue!);
            }

            Log<ServiceUtilsLog>.Trace("content is not successful for some reason.");
            return errorResult(DetermineAndLogError(content, errors, unknownError, internalError));
        }
        catch (Exception e)
        {
            Log<ServiceUtilsLog>.Error(e, "Could not create successResult object.  Result: {0}", content);
            return errorResult(new ErrorInfo<TError>(unknownError, "Unexpected response.", exception: e));
        }
    }

    /// <summary>Converts a response to a service result.</summary>
    /// <param name="unknownError">The error if <paramref name="successResult"/> throws an exception.</param>
    /// <param name="internalError">The error if the request has failed.</param>
    /// <param name="successResult">Converts the response of a successful request.</param>
    public static Task<Result<TSuccess, TError>> ExtractResponse<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> task, TError unknownError, TError internalError, Func<TValue, TSuccess> successResult) =>
        task.Callback((Task<ServiceClientResult<TValue>> endedTask) => ConvertResult(
            endedTask,
            "ExtractResponse",
            unknownError,
            internalError,
            successResult,
            failed => new ErrorInfo<TError>(internalError, "ExtractResponse antecedent was not successful.", failed.ErrorInfo)));

    /// <summary>Converts a response to a service result, and identifies any error from the gateway's response headers.</summary>
    /// <param name="errors">The errors, keyed by the text that identifies them in the headers. The first match is used.</param>
    /// <param name="unknownError">
    /// The error if the headers match none of the errors, or if <paramref name="successResult"/> throws an exception.
    /// </param>
    /// <param name="internalError">The error if there is no response, or if its headers contain no error.</param>
    /// <param name="successResult">Converts the response of a successful request.</param>
    public static Task<Result<TSuccess, TError>> ExtractResponse<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> task,
        IDictionary<string, TError> errors,
        TError unknownError,
        TError internalError,
        Func<TValue, TSuccess> successResult) =>
        task.Callback((Task<ServiceClientResult<TValue>> endedTask) => ConvertResult(
            endedTask,
            "ExtractResponse",
            unknownError,
            internalError,
            successResult,
            failed => ReadErrorFromHeaders(failed, errors, unknownError, internalError)));

    /// <summary>
    /// Reads a response in the format that all services share, even if the request failed. Returns null if there is no response, or if it
    /// is not a JSON object.
    /// </summary>
    public static QuenzaServiceResponse<TData, TErr>? ParseQsr<TData, TErr>(
        ServiceClientResult<string> result, Func<JsonReader?, TData> parseData, Func<JsonReader?, TErr> parseErrorData) =>
        result.Response?.Text is { } text
            ? QuenzaServiceResponse<TData, TErr>.Parse(new JsonReader(text), parseData, parseErrorData)
            : null;

    /// <inheritdoc cref="ParseQsr{TData, TErr}(ServiceClientResult{string}, Func{JsonReader, TData}, Func{JsonReader, TErr})"/>
    public static Task<QuenzaServiceResponse<TData, TErr>?> ParseQsr<TData, TErr>(
        Task<ServiceClientResult<string>> task, Func<JsonReader?, TData> parseData, Func<JsonReader?, TErr> parseErrorData) =>
        task.CallbackOrForwardErrors(endedTask => ParseQsr(endedTask.Result, parseData, parseErrorData));

    /// <summary>Reads a list. Returns null if the JSON value is null.</summary>
    public static IReadOnlyList<T>? ParseReadOnlyCollection<T>(JsonReader reader, Func<JsonReader, T> parser) =>
        JsonReaderUtils.ParseList(reader, parser)?.AsReadOnly();

    /// <summary>Reads a dictionary. Returns null if the JSON value is null.</summary>
    public static IReadOnlyDictionary<string, T>? ParseReadOnlyDictionary<T>(JsonReader reader, Func<JsonReader, T> parser) =>
        JsonReaderUtils.ParseDictionary(reader, parser)?.AsReadOnly();

    /// <summary>Disposes the web request after success. After a failure, the web request remains readable.</summary>
    public static Task<ServiceClientResult<TValue>> CallbackDisposeRequestOnSuccess<TValue>(this Task<ServiceClientResult<TValue>> task) =>
        task.CallbackOrForwardErrors(static endedTask =>
        {
            if (endedTask.Result.IsSuccessful)
            {
                endedTask.Result.Request?.Dispose();
            }

            return endedTask.Result;
        });

    /// <summary>Declares that the result does not need to be checked for errors.</summary>
    public static void IgnoreErrors<TResult>(this Task<TResult> task)
        where TResult : Result => task.CallbackOrForwardErrors(static endedTask => endedTask.Result?.PreventUncheckedError());

    private static Result<TSuccess, TError> ConvertResult<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> endedTask,
        string operationName,
        TError unknownError,
        TError internalError,
        Func<TValue, TSuccess> convertResponse,
        Func<ServiceClientResult<TValue>, ErrorInfo<TError>> createError)
    {
        var taskError = FindTaskError(endedTask, operationName, internalError);
        if (taskError != null)
        {
            return Result<TSuccess, TError>.Error(taskError);
        }

        try
        {
            return endedTask.Result.IsSuccessful
                ? Result<TSuccess, TError>.Success(convertResponse(endedTask.Result.ResponseValue!))
                : Result<TSuccess, TError>.Error(createError(endedTask.Result));
        }
        catch (Exception e)
        {
            return Result<TSuccess, TError>.Error(unknownError, "An exception occurred while parsing the response.", exception: e);
        }
    }

    private static ErrorInfo<TError>? FindTaskError<TError>(Task endedTask, string operationName, TError internalError)
    {
        if (endedTask.IsCanceled)
        {
            return new ErrorInfo<TError>(internalError, $"{operationName} antecedent was canceled.");
        }

        return endedTask.IsFaulted
            ? new ErrorInfo<TError>(internalError, $"{operationName} antecedent was faulted.", exception: endedTask.Exception)
            : null;
    }
}
