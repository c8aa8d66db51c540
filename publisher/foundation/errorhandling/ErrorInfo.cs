using System.Globalization;

namespace Quenza.Core.Util;

/// <summary>Describes why an operation failed. Immutable.</summary>
public class ErrorInfo
{
    /// <param name="message">
    /// The error message. If null, the first available of these texts is used: the error value as text, the message of
    /// <paramref name="innerError"/>, or the message of <paramref name="exception"/>.
    /// </param>
    /// <param name="innerError">The error that caused this one.</param>
    public ErrorInfo(object? error, string? message, ErrorInfo? innerError = null, Exception? exception = null)
    {
        Error = error;
        ExplicitMessage = message;
        Message = GetErrorMessage(error, message, innerError, exception);
        InnerError = innerError;
        Exception = exception;
    }

    public object? Error { get; }

    public string Message { get; }

    /// <summary>
    /// The message that was passed to the constructor, or null. Unlike <see cref="Message"/>, this is never the text of the error
    /// value, which may contain a whole request.
    /// </summary>
    internal string? ExplicitMessage { get; }

    public Exception? Exception { get; }

    public ErrorInfo? InnerError { get; }

    public override string ToString()
    {
        if (Exception != null)
        {
            return string.Create(
                CultureInfo.InvariantCulture,
                $"Error={Error}, Message={Message}, Exception Type={Exception.GetType().FullName}, "
                + $"Exception Message={Exception.Message}, Stack Trace: {Exception.StackTrace}");
        }

        var inner = InnerError == null ? "" : $"  Inner Error: \n{InnerError}";
        return string.Create(CultureInfo.InvariantCulture, $"Error={Error}, Message={Message}.{inner}");
    }

    private static string GetErrorMessage(object? error, string? errorMessage, ErrorInfo? innerError, Exception? exception)
    {
        if (errorMessage != null)
        {
            return errorMessage;
        }

        if (error != null)
        {
            return Convert.ToString(error, CultureInfo.InvariantCulture) ?? "";
        }

        return innerError?.Message ?? exception?.Message ?? "";
    }
}

/// <summary>Describes why an operation failed, with a typed error value.</summary>
public class ErrorInfo<TError>(TError error, string? message = null, ErrorInfo? innerError = null, Exception? exception = null)
    : ErrorInfo(error, message, innerError, exception)
{
    public new TError Error { get; } = error;
}
