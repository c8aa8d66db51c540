using System.Globalization;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>The result of an operation, with a typed error value if the operation failed.</summary>
public class Result<TError> : Result
{
    protected Result()
    {
    }

    protected Result(ErrorInfo<TError>? errorInfo)
        : base(errorInfo)
    {
    }

    public new ErrorInfo<TError>? ErrorInfo
    {
        get
        {
            ErrorChecked = true;
            return (ErrorInfo<TError>?)PeekErrorInfo;
        }
    }

    /// <summary>The error value. Reading the error value of a successful result logs an error and returns the default value.</summary>
    public new TError ErrorValue => TryAccessError() && PeekErrorInfo is ErrorInfo<TError> info ? info.Error : default!;

    public static new Result<TError> Success() => new();

    public static Result<TError> Error(
        TError error, string? errorMessage = null, ErrorInfo? innerError = null, Exception? exception = null) =>
        new(new ErrorInfo<TError>(error, errorMessage, innerError, exception));

    public static Result<TError> Error(ErrorInfo<TError>? errorInfo) => new(errorInfo);

    public new Result<TError> ResetErrorCheck()
    {
        ErrorChecked = false;
        return this;
    }
}

/// <summary>The result of an operation: a value if the operation succeeded, or a typed error value if it failed.</summary>
public class Result<TSuccess, TError> : Result<TError>
{
    private readonly TSuccess _value;

    protected Result(TSuccess value) => _value = value;

    protected Result(ErrorInfo<TError>? errorInfo)
        : base(errorInfo) => _value = default!;

    /// <summary>
    /// The value of a successful result. Reading the value of a failed result logs an error and returns the default value.
    /// </summary>
    public TSuccess SuccessValue => Preconditions.True(PeekSuccessful) ? _value : default!;

    public static Result<TSuccess, TError> Success(TSuccess value) => new(value);

    public static new Result<TSuccess, TError> Error(
        TError error, string? errorMessage = null, ErrorInfo? innerError = null, Exception? exception = null) =>
        new(new ErrorInfo<TError>(error, errorMessage, innerError, exception));

    public static new Result<TSuccess, TError> Error(ErrorInfo<TError>? errorInfo) => new(errorInfo);

    public TSuccess? GetValueOrDefaultOnError() => IsSuccessful ? _value : default;

    public new Result<TSuccess, TError> ResetErrorCheck()
    {
        ErrorChecked = false;
        return this;
    }

    public override string ToString() =>
        PeekSuccessful ? string.Create(CultureInfo.InvariantCulture, $"Success: {_value}") : base.ToString();
}
