using System.Diagnostics;
using Nexo;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>The result of an operation that returns success or failure instead of throwing.</summary>
public class Result
{
    private readonly bool _isSuccessful;

    static Result() => StaticState.OnReset(static () =>
    {
        AnyError = null;
        TrackAllResults = false;
    });

    protected Result() => _isSuccessful = true;

    protected Result(ErrorInfo? errorInfo)
    {
        PeekErrorInfo = errorInfo;
        AnyError?.Invoke(this, new ResultEventArgs(this));
    }

    /// <summary>Raised for every failed result, on the thread of the failing operation.</summary>
    /// <remarks>An exception thrown by a handler propagates to that operation.</remarks>
    public static event EventHandler<ResultEventArgs>? AnyError;

    /// <summary>Never raised. Intended to report failed results that were never checked, but such results are not detected.</summary>
    public static event EventHandler<UncheckedErrorEventArgs>? UncheckedError
    {
        add { }
        remove { }
    }

    /// <summary>Has no effect, because results are not tracked.</summary>
    public static bool TrackAllResults { get; set; }

    public bool IsSuccessful
    {
        get
        {
            ErrorChecked = true;
            return _isSuccessful;
        }
    }

    /// <summary>
    /// Whether the operation succeeded. Unlike <see cref="IsSuccessful"/>, reading this does not mark the result as checked.
    /// </summary>
    public bool PeekSuccessful => _isSuccessful;

    /// <summary>The details of the failure, or null if the operation succeeded.</summary>
    public ErrorInfo? ErrorInfo
    {
        get
        {
            ErrorChecked = true;
            return PeekErrorInfo;
        }
    }

    /// <summary>The error value. Reading the error value of a successful result logs an error and returns null.</summary>
    public object? ErrorValue => TryAccessError() ? PeekErrorInfo?.Error : null;

    /// <summary>Whether the caller has checked the outcome, for example by reading <see cref="IsSuccessful"/>.</summary>
    public bool IsErrorChecked => ErrorChecked;

    protected bool ErrorChecked { get; set; }

    /// <summary>
    /// The details of the failure, or null if the operation succeeded. Reading them here does not mark the result as checked.
    /// </summary>
    protected ErrorInfo? PeekErrorInfo { get; }

    public static Result Success() => new();

    public static Result Error(object? error, string? message = null, ErrorInfo? innerError = null, Exception? e = null) =>
        new(new ErrorInfo(error, message, innerError, e));

    /// <param name="useErrorInfo">Not used. Only distinguishes this method from the one that creates the error information.</param>
    public static Result Error(ErrorInfo? errorInfo, bool useErrorInfo = true) => new(errorInfo);

    /// <summary>Always returns an empty list, because results are not tracked.</summary>
    public static IList<Result> DrainTrackedResults() => [];

    /// <summary>Marks the result as checked, as if the caller had read whether the operation succeeded.</summary>
    public void PreventUncheckedError() => ErrorChecked = true;

    /// <summary>Marks the result as unchecked, as if the caller had not read it yet. Returns the same result.</summary>
    public Result ResetErrorCheck()
    {
        ErrorChecked = false;
        return this;
    }

    public override string ToString() => _isSuccessful ? "Success" : $"Error: {PeekErrorInfo}";

    /// <summary>
    /// Returns whether the result has an error value. If the operation succeeded, it has none, and this is logged as an error.
    /// </summary>
    /// <remarks>Must be called before the error value is read. Marks a failed result as checked.</remarks>
    protected bool TryAccessError()
    {
        if (!Preconditions.False(_isSuccessful))
        {
            return false;
        }

        ErrorChecked = true;
        return true;
    }
}

/// <summary>Event data that contains a failed result.</summary>
public class ResultEventArgs(Result result) : EventArgs
{
    public Result Result { get; } = result;
}

/// <summary>Event data for a failed result that was never checked.</summary>
public class UncheckedErrorEventArgs(Result result, StackTrace trace) : EventArgs
{
    public Result Result { get; } = result;

    /// <summary>The stack trace of the code that created the result.</summary>
    public StackTrace StackTrace { get; } = trace;

    public override string ToString() => $"[Result: {Result}, Stack trace on creation: \n{StackTrace}]";
}
