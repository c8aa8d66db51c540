using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Turns the client's results into those of a service.</summary>
public static partial class ServiceUtils
{
    /// <summary>The service's result for a success, or for a failure and whether it may be retried.</summary>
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
            return errorResult(new ErrorInfo(null, "Unexpected response.", null, e), false);
        }
    }

    /// <inheritdoc cref="ExtractResponse{TValue, T}(ServiceClientResult{TValue}, Func{TValue, T}, Func{ErrorInfo, bool, T})"/>
    public static T ExtractResponse<TValue, T>(
        ServiceClientResult<TValue> content, Func<TValue, T> successResult, Func<ErrorInfo?, T> errorResult) =>
        ExtractResponse(content, successResult, (error, _) => errorResult(error));

    /// <summary>The service's result, where the gateway's headers name the failure.</summary>
    /// <param name="errors">Error values by the text that tells them; the first text that fits counts.</param>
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
            return errorResult(ExplainFailure(content, errors, unknownError, internalError));
        }
        catch (Exception e)
        {
            Log<ServiceUtilsLog>.Error(e, "Could not create successResult object.  Result: {0}", content);
            return errorResult(new ErrorInfo<TError>(unknownError, "Unexpected response.", null, e));
        }
    }

    /// <summary>The value of a success, or the internal error around whatever went wrong.</summary>
    public static Task<Result<TSuccess, TError>> ExtractResponse<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> task, TError unknownError, TError internalError, Func<TValue, TSuccess> successResult) =>
        task.Callback((Task<ServiceClientResult<TValue>> ended) => Conclude(
            ended,
            "ExtractResponse",
            unknownError,
            internalError,
            successResult,
            failed => new ErrorInfo<TError>(internalError, "ExtractResponse antecedent was not successful.", failed.ErrorInfo)));

    /// <inheritdoc cref="ExtractResponse{TValue, TSuccess, TError}(Task{ServiceClientResult{TValue}}, TError, TError, Func{TValue, TSuccess})"/>
    /// <param name="errors">Error values by the text in the gateway's headers that tells them.</param>
    public static Task<Result<TSuccess, TError>> ExtractResponse<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> task,
        IDictionary<string, TError> errors,
        TError unknownError,
        TError internalError,
        Func<TValue, TSuccess> successResult) =>
        task.Callback((Task<ServiceClientResult<TValue>> ended) => Conclude(
            ended,
            "ExtractResponse",
            unknownError,
            internalError,
            successResult,
            failed => ReadHeaders(failed, errors, unknownError, internalError)));

    /// <summary>Reads an envelope, also that of a failed request; none when there is no answer.</summary>
    public static QuenzaServiceResponse<TData, TErr>? ParseQsr<TData, TErr>(
        ServiceClientResult<string> result, Func<JsonReader?, TData> parseData, Func<JsonReader?, TErr> parseErrorData) =>
        result.Response?.Text is { } text
            ? QuenzaServiceResponse<TData, TErr>.Parse(new JsonReader(text), parseData, parseErrorData)
            : null;

    /// <inheritdoc cref="ParseQsr{TData, TErr}(ServiceClientResult{string}, Func{JsonReader, TData}, Func{JsonReader, TErr})"/>
    public static Task<QuenzaServiceResponse<TData, TErr>?> ParseQsr<TData, TErr>(
        Task<ServiceClientResult<string>> task, Func<JsonReader?, TData> parseData, Func<JsonReader?, TErr> parseErrorData) =>
        task.CallbackOrForwardErrors(ended => ParseQsr(ended.Result, parseData, parseErrorData));

    /// <summary>None for null.</summary>
    public static IReadOnlyList<T>? ParseReadOnlyCollection<T>(JsonReader reader, Func<JsonReader, T> parser) =>
        JsonReaderUtils.ParseList(reader, parser)?.AsReadOnly();

    /// <summary>None for null.</summary>
    public static IReadOnlyDictionary<string, T>? ParseReadOnlyDictionary<T>(JsonReader reader, Func<JsonReader, T> parser) =>
        JsonReaderUtils.ParseDictionary(reader, parser)?.AsReadOnly();

    /// <summary>Disposes the web request of a success; that of a failure may still be read.</summary>
    public static Task<ServiceClientResult<TValue>> CallbackDisposeRequestOnSuccess<TValue>(this Task<ServiceClientResult<TValue>> task) =>
        task.CallbackOrForwardErrors(static ended =>
        {
            if (ended.Result.IsSuccessful)
            {
                ended.Result.Request?.Dispose();
            }

            return ended.Result;
        });

    /// <summary>Says that nobody needs to look at the outcome.</summary>
    public static void IgnoreErrors<TResult>(this Task<TResult> task)
        where TResult : Result => task.CallbackOrForwardErrors(static ended => ended.Result?.PreventUncheckedError());

    private static Result<TSuccess, TError> Conclude<TValue, TSuccess, TError>(
        Task<ServiceClientResult<TValue>> ended,
        string operation,
        TError unknownError,
        TError internalError,
        Func<TValue, TSuccess> successResult,
        Func<ServiceClientResult<TValue>, ErrorInfo<TError>> explain)
    {
        if (FindInterruption(ended, operation, internalError) is { } interruption)
        {
            return Result<TSuccess, TError>.Error(interruption);
        }

        try
        {
            return ended.Result.IsSuccessful
                ? Result<TSuccess, TError>.Success(successResult(ended.Result.ResponseValue!))
                : Result<TSuccess, TError>.Error(explain(ended.Result));
        }
        catch (Exception e)
        {
            return Result<TSuccess, TError>.Error(unknownError, "An exception occurred while parsing the response.", null, e);
        }
    }

    private static ErrorInfo<TError>? FindInterruption<TError>(Task ended, string operation, TError internalError)
    {
        if (ended.IsCanceled)
        {
            return new ErrorInfo<TError>(internalError, $"{operation} antecedent was canceled.");
        }

        return ended.IsFaulted
            ? new ErrorInfo<TError>(internalError, $"{operation} antecedent was faulted.", null, ended.Exception)
            : null;
    }
}
