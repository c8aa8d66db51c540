using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Category = Quenza.Qdk.Services.Identity.IdentityServiceErrorCategory;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Identity;

/// <summary>How an answer becomes the result of an operation: its data or an error, whatever went wrong on the way.</summary>
public static partial class IdentityServiceUtils
{
    private static readonly Func<JsonReader?, Unit> NoData = static reader =>
    {
        reader?.ReadNull();
        return default;
    };

    /// <param name="parseData">Gets a reader that stands at the data, or none when the answer has none.</param>
    public static Task<Result<T, IdentityServiceError>> ParseIdentityServiceResponse<T>(Task<TextResult>? task, Func<JsonReader?, T> parseData) =>
        Preconditions.NotNull(task, "Server Response")
            ? task!.Callback((Task<TextResult> ended) => Conclude(ended, parseData))
            : Task.FromResult(Fail<T>(Category.PreconditionFailure, "Preconditions failure, Response null"));

    /// <summary>For operations that only succeed or fail.</summary>
    public static Task<Result<IdentityServiceError>> ParseIdentityServiceResponse(Task<TextResult>? task) =>
        ParseIdentityServiceResponse(task, NoData)
            .Callback(static (Task<Result<Unit, IdentityServiceError>> ended) => (Result<IdentityServiceError>)ended.Result);

    internal static Result<T, IdentityServiceError> Fail<T>(
        Category category, string? message, string? detail = null, Exception? exception = null)
    {
        var code = category == Category.PreconditionFailure ? 1 : 0;
        return Result<T, IdentityServiceError>.Error(new IdentityServiceError(code, category, message, detail), null, null, exception);
    }

    private static Result<T, IdentityServiceError> Conclude<T>(Task<TextResult> ended, Func<JsonReader?, T> parseData)
    {
        if (ended.IsCanceled)
        {
            var cancellation = new TaskCanceledException(ended);
            Log.Error(cancellation, "Identity Service call canceled");
            return Fail<T>(Category.Unknown, "Task was canceled.", null, cancellation);
        }

        if (ended.IsFaulted)
        {
            Log.Error(ended.FirstError(), "Identity Service call exceptioned");
            return Fail<T>(Category.Unknown, "Task was faulted.", null, ended.FirstError());
        }

        var (category, message) = ended.Result.IsSuccessful ? default : ReadFailure(ended.Result);
        return category is { } known ? Fail<T>(known, message) : ReadAnswer(ended.Result, message, parseData);
    }

    /// <summary>Why a request failed. Without a category its answer may tell more.</summary>
    private static (Category? Category, string? Message) ReadFailure(TextResult failed)
    {
        var info = failed.ErrorInfo!;
        var (isUnconnected, message) = (false, info.ExplicitMessage ?? "");
        if (info.InnerError is { Error: WebErrorInfo<WebError> { ErrorType: var error } } cause)
        {
            (isUnconnected, var meaning) = error switch
            {
                WebError.NoInternet or WebError.NoDns or WebError.SslError or WebError.NetworkingError => (true, "No Internet connection."),
                WebError.Timeout or WebError.ProgressTimeout => (true, "Request timed out."),
                WebError.Status or WebError.BadRequest or WebError.None => (false, null),
                _ => (error.IsServerUnreachable(cause.ExplicitMessage), $"Got QIS Response error: {error}"),
            };
            message = Or(cause.ExplicitMessage, meaning);
        }

        return info.Error.ErrorType switch
        {
            _ when isUnconnected => (Category.NoConnection, message),
            TransportError.Timeout => (Category.NoConnection, message),
            TransportError.CouldNotDeserializeResponse => (
                Category.RequestParseException, Or(info.ExplicitMessage, $"Could not deserialize response {Describe(failed)}")),
            TransportError.CouldNotSerializeRequest => (
                Category.MalformedRequest, Or(info.ExplicitMessage, $"Could not serialize request {Describe(failed)}")),
            _ => (null, message),
        };
    }

    private static Result<T, IdentityServiceError> ReadAnswer<T>(TextResult result, string? failure, Func<JsonReader?, T> parseData)
    {
        var text = result.Response?.Text;
        if (string.IsNullOrEmpty(text))
        {
            return Fail<T>(Category.RequestParseException, "Null response got.", Or(failure, Describe(result)));
        }

        try
        {
            return ServiceUtils.ParseQsr(result, parseData, ReadError) is { } envelope
                ? envelope.Result.Match(Result<T, IdentityServiceError>.Success, static error => Result<T, IdentityServiceError>.Error(error))
                : Fail<T>(Category.RequestParseException, "The answer is no JSON object.", text);
        }
        catch (ParseException e)
        {
            return Fail<T>(Category.RequestParseException, e.Message, e.Location.Text, e);
        }
        catch (Exception e) when (e.Message.Contains(text, StringComparison.Ordinal))
        {
            // It quotes the whole answer with its tokens, so neither it nor its words may reach a log.
            return Fail<T>(Category.RequestParseException, "The answer holds an invalid text.", text);
        }
        catch (Exception e)
        {
            return Fail<T>(Category.RequestParseException, e.Message, e.Source, e);
        }
    }

    private static IdentityServiceError ReadError(JsonReader? reader) => IdentityServiceError.Parse(reader)
        ?? new IdentityServiceError(0, Category.Unknown, "The answer names no error.", null);

    private static string? Or(string? text, string? other) => string.IsNullOrEmpty(text) ? other : text;

    private static string Describe(TextResult result) => result.Request == null ? " " : $"{result.Request.Method} {result.Request.Url}";
}
