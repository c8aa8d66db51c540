using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

public class WebResult : Result<WebErrorInfo<WebError>>
{
    /// <summary>Creates a successful result.</summary>
    public WebResult(WebRequestBase request, IWebResponse? response)
    {
        Request = request;
        Response = response;
    }

    /// <summary>Creates a failed result.</summary>
    public WebResult(
        WebRequestBase request,
        IWebResponse? response,
        bool isRetryable,
        WebError error,
        string? message,
        ErrorInfo? innerError = null,
        Exception? exception = null)
        : base(new ErrorInfo<WebErrorInfo<WebError>>(
            new WebErrorInfo<WebError>(error, request, response), message, innerError, exception))
    {
        Request = request;
        Response = response;
        IsRetryable = isRetryable;
    }

    public WebRequestBase Request { get; }

    /// <summary>The response, or null if none was received.</summary>
    public IWebResponse? Response { get; }

    /// <summary>Whether the same request may succeed if it is retried.</summary>
    public bool IsRetryable { get; }

    public override string ToString() => PeekSuccessful
        ? string.Create(CultureInfo.InvariantCulture, $"Success - Request: {Request}\nResponse: {Response}")
        : string.Create(
            CultureInfo.InvariantCulture,
            $"Error - Error Info: {PeekErrorInfo}, Retryable: {IsRetryable}, Request: {Request}\nResponse: {Response}");
}

/// <summary>Event data for the start or end of a web request.</summary>
public class WebRequestEventArgs(WebResult? result, WebRequestBase request) : EventArgs
{
    public WebRequestBase Request { get; } = request;

    /// <summary>The result, or null when the event is raised at the start of the request.</summary>
    public WebResult? Result { get; } = result;
}
