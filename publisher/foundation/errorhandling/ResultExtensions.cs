namespace Quenza.Core.Util;

/// <summary>Converts and combines results. Every method marks the result on which it is called as checked.</summary>
public static class ResultExtensions
{
    /// <summary>Converts the value of a successful result. A failed result keeps its error information.</summary>
    public static Result<TSuccessOut, TError> Map<TSuccessIn, TSuccessOut, TError>(
        this Result<TSuccessIn, TError> result, Func<TSuccessIn, TSuccessOut> mapper) =>
        result.IsSuccessful
            ? Result<TSuccessOut, TError>.Success(mapper(result.SuccessValue))
            : Result<TSuccessOut, TError>.Error(result.ErrorInfo);

    /// <summary>Converts the error value of a failed result. The message, exception and inner error are not copied.</summary>
    public static Result<TSuccess, TErrorOut> MapError<TSuccess, TErrorIn, TErrorOut>(
        this Result<TSuccess, TErrorIn> result, Func<TErrorIn, TErrorOut> mapper) =>
        result.IsSuccessful
            ? Result<TSuccess, TErrorOut>.Success(result.SuccessValue)
            : Result<TSuccess, TErrorOut>.Error(mapper(result.ErrorValue));

    public static TOut Match<TSuccess, TError, TOut>(
        this Result<TSuccess, TError> result, Func<TSuccess, TOut> funcSuccess, Func<TError, TOut> funcError) =>
        result.IsSuccessful ? funcSuccess(result.SuccessValue) : funcError(result.ErrorValue);

    public static void Match<TSuccess, TError>(
        this Result<TSuccess, TError> result, Action<TSuccess> actionSuccess, Action<TError> actionError)
    {
        if (result.IsSuccessful)
        {
            actionSuccess(result.SuccessValue);
        }
        else
        {
            actionError(result.ErrorValue);
        }
    }

    public static TSuccess? SuccessOrDefault<TSuccess, TError>(this Result<TSuccess, TError> result) =>
        result.IsSuccessful ? result.SuccessValue : default;

    public static TSuccess SuccessOrElse<TSuccess, TError>(this Result<TSuccess, TError> result, TSuccess other) =>
        result.IsSuccessful ? result.SuccessValue : other;

    public static TSuccess SuccessOrThrow<TSuccess, TError>(this Result<TSuccess, TError> result) =>
        result.IsSuccessful ? result.SuccessValue : throw new InvalidOperationException("Result was not successful.");

    /// <summary>Returns this result if it is a failure. Otherwise, returns the other result.</summary>
    public static Result<TSuccess, TError> And<TSuccess, TError>(this Result<TSuccess, TError> result, Result<TSuccess, TError> other) =>
        result.IsSuccessful ? other : result;

    /// <summary>Returns this result if it is successful. Otherwise, returns the other result.</summary>
    public static Result<TSuccess, TError> Or<TSuccess, TError>(this Result<TSuccess, TError> result, Result<TSuccess, TError> other) =>
        result.IsSuccessful ? result : other;
}

/// <summary>Provides a method that marks results whose errors can be ignored.</summary>
public static class ResultHelper
{
    /// <summary>Marks a result as checked, as if the caller had read its error. Returns the same result.</summary>
    public static T? DropErrors<T>(T? result)
        where T : Result
    {
        result?.PreventUncheckedError();
        return result;
    }
}
