using System.Globalization;
using Quenza.Core.Net;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Why a request to a service gave no usable answer.</summary>
public enum TransportError
{
    None = 1,
    Unknown = -1,

    /// <summary>The web request failed, or its answer had no text.</summary>
    InternalError = -2,
    CouldNotSerializeRequest = -3,

    /// <summary>The answer is no JSON object.</summary>
    CouldNotDeserializeResponse = -4,
    Timeout = -5,

    /// <summary>The client is disposed, or there is no path.</summary>
    PreconditionFailed = -6,
}

/// <summary>How a request to a service ended.</summary>
/// <typeparam name="T">The answer: its text, or its JSON object.</typeparam>
public class ServiceClientResult<T> : Result<WebErrorInfo<TransportError>>
{
    /// <summary>A success.</summary>
    public ServiceClientResult(T? responseValue, WebRequestBase? request, IWebResponse? response) =>
        (ResponseValue, Request, Response) = (responseValue, request, response);

    /// <summary>A failure.</summary>
    public ServiceClientResult(
        TransportError error,
        WebRequestBase? request,
        IWebResponse? response,
        string? errorMessage = "",
        ErrorInfo? innerError = null,
        bool isRetryable = false)
        : this(
            new ErrorInfo<WebErrorInfo<TransportError>>(
                new WebErrorInfo<TransportError>(error, request, response), errorMessage, innerError),
            request,
            response,
            isRetryable)
    {
    }

    /// <summary>A failure that is known already.</summary>
    public ServiceClientResult(
        ErrorInfo<WebErrorInfo<TransportError>>? error, WebRequestBase? request, IWebResponse? response, bool isRetryable = false)
        : base(error) => (Request, Response, IsRetryable) = (request, response, isRetryable);

    public T? ResponseValue { get; }

    /// <summary>None when nothing was sent.</summary>
    public WebRequestBase? Request { get; }

    /// <summary>None when no answer arrived.</summary>
    public IWebResponse? Response { get; }

    /// <summary>Whether the same request may succeed when it is sent again.</summary>
    public bool IsRetryable { get; }

    /// <summary>The result for a log, secrets hidden.</summary>
    public override string ToString()
    {
        var outcome = PeekSuccessful
            ? $"Success: ResponseValue={(ResponseValue is string text ? LoggedBody.MaskSecrets(text) : ResponseValue)}"
            : $"Error: Info={PeekErrorInfo}";
        return string.Create(CultureInfo.InvariantCulture, $"{outcome}, Request={Request}, Response={Response}, IsRetryable={IsRetryable}");
    }
}
