using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

public static class URApiHandlers
{
    /// <summary>Called with the deserialized response and its original text.</summary>
    public delegate void OnSuccess<in TRes>(TRes response, string responseText);

    /// <summary>Called with the error of a failed request.</summary>
    /// <param name="responseText">The text of the response, or an error message if the request or its response is invalid.</param>
    public delegate void OnError(URErrorResponse response, string? responseText, long? statusCode);
}
