namespace Quenza.Core.Util;

/// <summary>Ways to go on from a result. Each of them counts as having looked at its outcome.</summary>
public static class ResultExtensions
{
    /// <summary>Changes the value of a success; a failure keeps its error information.</summary>
    public static Result<TSuccessOut, TError> Map<TSuccessIn, TSuccessOut, TError>(
        this Result<TSuccessIn, TError> result, Func<TSuccessIn, TSuccessOut> mapper) =>
        result.IsSuccessful
            ? Result<TSuccessOut, TError>.Success(mapper(result.SuccessValue))
            : Result<TSuccessOut, TError>.Error(result.ErrorInfo);

    /// <summary>Changes the error value of a failure; its message, exception and inner error are dropped.</summary>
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

    public static Result<TSuccess, TError> And<TSuccess, TError>(this Result<TSuccess, TError> result, Result<TSuccess, TError> other) =>
        result.IsSuccessful ? other : result;

    public static Result<TSuccess, TError> Or<TSuccess, TError>(this Result<TSuccess, TError> result, Result<TSuccess, TError> other) =>
        result.IsSuccessful ? result : other;
}

/// <summary>Helps with results that nobody needs to look at.</summary>
public static class ResultHelper
{
    public static T? DropErrors<T>(T? result)
        where T : Result
    {
        result?.PreventUncheckedError();
        return result;
    }
}
