using System.Globalization;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>How a web request ended.</summary>
public class WebResult : Result<WebErrorInfo<WebError>>
{
    /// <summary>A success.</summary>
    public WebResult(WebRequestBase request, IWebResponse? response) => (Request, Response) = (request, response);

    /// <summary>A failure.</summary>
    public WebResult(
        WebRequestBase request,
        IWebResponse? response,
        bool isRetryable,
        WebError error,
        string? message,
        ErrorInfo? innerError = null,
        Exception? exception = null)
        : base(new ErrorInfo<WebErrorInfo<WebError>>(
            new WebErrorInfo<WebError>(error, request, response), message, innerError, exception)) =>
        (Request, Response, IsRetryable) = (request, response, isRetryable);

    public WebRequestBase Request { get; }

    /// <summary>None when no answer arrived.</summary>
    public IWebResponse? Response { get; }

    /// <summary>Whether the same request may succeed when it is sent again.</summary>
    public bool IsRetryable { get; }

    public override string ToString() => PeekSuccessful
        ? string.Create(CultureInfo.InvariantCulture, $"Success - Request: {Request}\nResponse: {Response}")
        : string.Create(
            CultureInfo.InvariantCulture,
            $"Error - Error Info: {PeekErrorInfo}, Retryable: {IsRetryable}, Request: {Request}\nResponse: {Response}");
}

/// <summary>Tells of the start or the end of a request.</summary>
public class WebRequestEventArgs(WebResult? result, WebRequestBase request) : EventArgs
{
    public WebRequestBase Request { get; } = request;

    /// <summary>None while the request only begins.</summary>
    public WebResult? Result { get; } = result;
}
