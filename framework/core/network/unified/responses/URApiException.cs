namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

/// <summary>A failed call as tasks are told of it, or a request that cannot be built.</summary>
public class URApiException : Exception
{
    public URApiException(string message)
        : base(message)
    {
    }

    public URApiException(URApiError apiError, string? message = null)
        : base(message ?? $"{apiError.ErrorType} - {apiError.ErrorMessage}") => ApiError = apiError;

    public URApiError? ApiError { get; }
}
