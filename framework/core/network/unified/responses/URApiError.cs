using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

/// <summary>The error of a failed request, as passed to the caller's error handler.</summary>
public readonly struct URApiError(HttpError errorType, string? errorMessage, long? statusCode)
{
    public HttpError ErrorType => errorType;

    public string? ErrorMessage => errorMessage;

    /// <summary>
    /// The HTTP status code, 0 if there was no response, or null if this is unknown, for example because no request was sent.
    /// </summary>
    public long? StatusCode => statusCode;

    public override string ToString() => $"{nameof(URApiError)}(Type={ErrorType}, Message={ErrorMessage}, StatusCode={StatusCode})";
}
