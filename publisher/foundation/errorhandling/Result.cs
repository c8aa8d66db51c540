using System.Diagnostics;
using Nexo;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>The outcome of an operation that answers with success or failure instead of throwing.</summary>
public class Result
{
    private static readonly Lock LockObj = new();
    private static List<Result> _createdResults = [];

    private readonly bool _isSuccessful;

    static Result() => ProcessState.OnReset(static () =>
    {
        AnyError = null;
        TrackAllResults = false;
    });

    protected Result() => _isSuccessful = true;

    protected Result(ErrorInfo? errorInfo)
    {
        PeekedErrorInfo = errorInfo;
        AnyError?.Invoke(this, new ResultEventArgs(this));
    }

    /// <summary>
    /// Raised on the thread of the failing operation for every error result. An exception of a handler reaches that operation.
    /// </summary>
    public static event EventHandler<ResultEventArgs>? AnyError;

    /// <summary>Accepts handlers but never calls them: nothing watches for failures that nobody looked at.</summary>
    public static event EventHandler<UncheckedErrorEventArgs>? UncheckedError
    {
        add { }
        remove { }
    }

    public static bool TrackAllResults { get; set; }

    public bool IsSuccessful
    {
        get
        {
            ErrorChecked = true;
            return _isSuccessful;
        }
    }

    /// <summary>Whether the operation succeeded, without counting as having looked.</summary>
    public bool PeekSuccessful => _isSuccessful;

    /// <summary>What went wrong; none for a success.</summary>
    public ErrorInfo? ErrorInfo
    {
        get
        {
            ErrorChecked = true;
            return PeekedErrorInfo;
        }
    }

    /// <summary>The error value; reading it from a success is reported and gives none.</summary>
    public object? ErrorValue => CanReadError() ? PeekedErrorInfo?.Error : null;

    /// <summary>Whether somebody has looked at the outcome.</summary>
    public bool IsErrorChecked => ErrorChecked;

    protected bool ErrorChecked { get; set; }

    /// <summary>What went wrong, without counting as having looked.</summary>
    protected ErrorInfo? PeekedErrorInfo { get; }

    public static Result Success() => new();

    public static Result Error(object? error, string? message = null, ErrorInfo? innerError = null, Exception? e = null) =>
        new(new ErrorInfo(error, message, innerError, e));

    public static Result Error(ErrorInfo? errorInfo, bool useErrorInfo = true) => new(errorInfo);

    /// <summary>Takes the list of tracked results and starts a new one.</summary>
    public static IList<Result> DrainTrackedResults()
    {
        lock (LockObj)
        {
            var taken = _createdResults;
            _createdResults = [];
            return taken;
        }
    }

    /// <summary>Counts as having looked at the outcome.</summary>
    public void PreventUncheckedError() => ErrorChecked = true;

    public Result ResetErrorCheck()
    {
        ErrorChecked = false;
        return this;
    }

    public override string ToString() => _isSuccessful ? "Success" : $"Error: {PeekedErrorInfo}";

    protected bool CanReadError()
    {
        if (!Preconditions.False(_isSuccessful))
        {
            return false;
        }

        ErrorChecked = true;
        return true;
    }
}

/// <summary>Announces a result.</summary>
public class ResultEventArgs(Result result) : EventArgs
{
    public Result Result { get; } = result;
}

/// <summary>Announces a failure that nobody looked at.</summary>
public class UncheckedErrorEventArgs(Result result, StackTrace trace) : EventArgs
{
    public Result Result { get; } = result;

    /// <summary>Where the result was made.</summary>
    public StackTrace StackTrace { get; } = trace;

    public override string ToString() => $"[Result: {Result}, Stack trace on creation: \n{StackTrace}]";
}
