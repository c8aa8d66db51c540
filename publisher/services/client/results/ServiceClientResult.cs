using System.Globalization;
using Quenza.Core.Net;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>The reason why a service request returned no usable response.</summary>
public enum TransportError
{
    None = 1,
    Unknown = -1,

    /// <summary>The web request failed, or its response contained no text.</summary>
    InternalError = -2,
    CouldNotSerializeRequest = -3,

    /// <summary>The response is not a JSON object.</summary>
    CouldNotDeserializeResponse = -4,
    Timeout = -5,

    /// <summary>The client has been disposed, or the path is missing.</summary>
    PreconditionFailed = -6,
}

/// <summary>The result of a service request.</summary>
/// <typeparam name="T">The type of the response: either text or a JSON object.</typeparam>
public class ServiceClientResult<T> : Result<WebErrorInfo<TransportError>>
{
    /// <summary>Creates the result of a successful request.</summary>
    public ServiceClientResult(T? responseValue, WebRequestBase? request, IWebResponse? response)
    {
        ResponseValue = responseValue;
        Request = request;
        Response = response;
    }

    /// <summary>Creates the result of a failed request.</summary>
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

    /// <summary>Creates the result of a failed request from an existing error.</summary>
    public ServiceClientResult(
        ErrorInfo<WebErrorInfo<TransportError>>? error, WebRequestBase? request, IWebResponse? response, bool isRetryable = false)
        : base(error)
    {
        Request = request;
        Response = response;
        IsRetryable = isRetryable;
    }

    public T? ResponseValue { get; }

    /// <summary>The web request, or null if no request was sent.</summary>
    public WebRequestBase? Request { get; }

    /// <summary>The response, or null if no response was received.</summary>
    public IWebResponse? Response { get; }

    /// <summary>Whether the same request may succeed if it is retried.</summary>
    public bool IsRetryable { get; }

    /// <summary>Returns a description for the log, with secrets masked.</summary>
    public override string ToString()
    {
        string outcome;
        if (PeekSuccessful)
        {
            object? loggedValue = ResponseValue is string text ? BodyMasker.MaskSecrets(text) : ResponseValue;
            outcome = $"Success: ResponseValue={loggedValue}";
        }
        else
        {
            outcome = $"Error: Info={PeekErrorInfo}";
        }

        return string.Create(CultureInfo.InvariantCulture, $"{outcome}, Request={Request}, Response={Response}, IsRetryable={IsRetryable}");
    }
}
