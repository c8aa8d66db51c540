using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Creates requests for the identity service, and converts the responses to results.</summary>
public static partial class IdentityServiceUtils
{
    private static readonly Func<JsonReader?, Unit> IgnoreData = static reader =>
    {
        reader?.ReadNull();
        return default;
    };

    /// <summary>Converts a response to the result of an operation. If the request has failed, the result contains an error.</summary>
    /// <param name="parseData">Reads the data. Receives null if the response contains no data.</param>
    public static Task<Result<T, IdentityServiceError>> ParseIdentityServiceResponse<T>(
        Task<TextResult>? task, Func<JsonReader?, T> parseData)
    {
        if (!Preconditions.NotNull(task, "Server Response"))
        {
            return Task.FromResult(Fail<T>(Category.PreconditionFailure, "Preconditions failure, Response null"));
        }

        return task!.Callback((Task<TextResult> endedTask) => CreateResult(endedTask, parseData));
    }

    /// <summary>Converts a response without data to the result of an operation.</summary>
    public static Task<Result<IdentityServiceError>> ParseIdentityServiceResponse(Task<TextResult>? task) =>
        ParseIdentityServiceResponse(task, IgnoreData)
            .Callback(static (Task<Result<Unit, IdentityServiceError>> endedTask) => (Result<IdentityServiceError>)endedTask.Result);

    internal static Result<T, IdentityServiceError> Fail<T>(
        Category category, string? message, string? detail = null, Exception? exception = null)
    {
        var code = category == Category.PreconditionFailure ? 1 : 0;
        return Result<T, IdentityServiceError>.Error(new IdentityServiceError(code, category, message, detail), exception: exception);
    }

    private static Result<T, IdentityServiceError> CreateResult<T>(Task<TextResult> endedTask, Func<JsonReader?, T> parseData)
    {
        if (endedTask.IsCanceled)
        {
            var cancellation = new TaskCanceledException(endedTask);
            Log<IdentityService>.Error(cancellation, "Identity Service call canceled");
            return Fail<T>(Category.Unknown, "Task was canceled.", detail: null, cancellation);
        }

        if (endedTask.IsFaulted)
        {
            var exception = endedTask.GetFirstException();
            Log<IdentityService>.Error(exception, "Identity Service call exceptioned");
            return Fail<T>(Category.Unknown, "Task was faulted.", detail: null, exception);
        }

        if (endedTask.Result.IsSuccessful)
        {
            return ReadResponse(endedTask.Result, failureMessage: null, parseData);
        }

        var (category, message) = DetermineFailure(endedTask.Result);
        if (category != null)
        {
            return Fail<T>(category.Value, message);
        }

        // Without a category, the response contains the service's error.
        return ReadResponse(endedTask.Result, message, parseData);
    }

    /// <summary>Returns why a request failed. The category is null if it must be read from the response.</summary>
    private static (Category? Category, string? Message) DetermineFailure(TextResult failedResult)
    {
        var errorInfo = failedResult.ErrorInfo!;
        var message = errorInfo.ExplicitMessage ?? "";
        if (errorInfo.InnerError is { Error: WebErrorInfo<WebError> { ErrorType: var webError } } innerError)
        {
            message = GetFirstNonEmpty(innerError.ExplicitMessage, GetDefaultMessage(webError));
            if (IsConnectionError(webError, innerError.ExplicitMessage))
            {
                return (Category.NoConnection, message);
            }
        }

        return errorInfo.Error.ErrorType switch
        {
            TransportError.Timeout => (Category.NoConnection, message),
            TransportError.CouldNotDeserializeResponse => (
                Category.RequestParseException,
                GetFirstNonEmpty(errorInfo.ExplicitMessage, $"Could not deserialize response {DescribeRequest(failedResult)}")),
            TransportError.CouldNotSerializeRequest => (
                Category.MalformedRequest,
                GetFirstNonEmpty(errorInfo.ExplicitMessage, $"Could not serialize request {DescribeRequest(failedResult)}")),
            _ => (null, message),
        };
    }

    private static bool IsConnectionError(WebError error, string? message) => error switch
    {
        WebError.NoInternet or WebError.NoDns or WebError.SslError or WebError.NetworkingError => true,
        WebError.Timeout or WebError.ProgressTimeout => true,
        WebError.Status or WebError.BadRequest or WebError.None => false,
        _ => error.IsServerUnreachable(message),
    };

    private static string? GetDefaultMessage(WebError error) => error switch
    {
        WebError.NoInternet or WebError.NoDns or WebError.SslError or WebError.NetworkingError => "No Internet connection.",
        WebError.Timeout or WebError.ProgressTimeout => "Request timed out.",
        WebError.Status or WebError.BadRequest or WebError.None => null,
        _ => $"Got QIS Response error: {error}",
    };

    private static Result<T, IdentityServiceError> ReadResponse<T>(
        TextResult result, string? failureMessage, Func<JsonReader?, T> parseData)
    {
        var text = result.Response?.Text;
        if (string.IsNullOrEmpty(text))
        {
            return Fail<T>(Category.RequestParseException, "Null response got.", GetFirstNonEmpty(failureMessage, DescribeRequest(result)));
        }

        try
        {
            var response = ServiceUtils.ParseQsr(result, parseData, ReadError);
            if (response == null)
            {
                return Fail<T>(Category.RequestParseException, "The response is not a JSON object.", text);
            }

            return response.Result.Match(
                Result<T, IdentityServiceError>.Success, static error => Result<T, IdentityServiceError>.Error(error));
        }
        catch (ParseException e)
        {
            return Fail<T>(Category.RequestParseException, e.Message, e.Location.Text, e);
        }
        catch (Exception e) when (e.Message.Contains(text, StringComparison.Ordinal))
        {
            // The exception message quotes the whole response with its tokens, so the exception must not be logged.
            return Fail<T>(Category.RequestParseException, "The response contains invalid text.", text);
        }
        catch (Exception e)
        {
            return Fail<T>(Category.RequestParseException, e.Message, e.Source, e);
        }
    }

    private static IdentityServiceError ReadError(JsonReader? reader) => IdentityServiceError.Parse(reader)
        ?? new IdentityServiceError(0, Category.Unknown, "The response contains no error.", null);

    private static string? GetFirstNonEmpty(string? text, string? alternative) => string.IsNullOrEmpty(text) ? alternative : text;

    private static string DescribeRequest(TextResult result) =>
        result.Request == null ? " " : $"{result.Request.Method} {result.Request.Url}";
}
