using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

public static class URApiHandlers
{
    public delegate void OnSuccess<in TRes>(TRes response, string responseText);

    /// <param name="responseText">The text of the response, or the reason why no request was sent.</param>
    public delegate void OnError(URErrorResponse response, string? responseText, long? statusCode);
}
