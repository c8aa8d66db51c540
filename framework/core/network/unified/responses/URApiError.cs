using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

/// <summary>A failed call as clients are told of it.</summary>
public readonly struct URApiError(HttpError errorType, string? errorMessage, long? statusCode)
{
    public HttpError ErrorType => errorType;

    public string? ErrorMessage => errorMessage;

    /// <summary>The HTTP status, if there was an answer.</summary>
    public long? StatusCode => statusCode;

    public override string ToString() => $"{nameof(URApiError)}(Type={ErrorType}, Message={ErrorMessage}, StatusCode={StatusCode})";
}
