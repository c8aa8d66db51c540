namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;

/// <summary>Thrown if a request fails or cannot be created.</summary>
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
