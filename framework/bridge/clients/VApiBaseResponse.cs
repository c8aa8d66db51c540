using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of responses from the studio's proxy.</summary>
public abstract class VApiBaseResponse : URBaseResponse
{
    protected VApiBaseResponse()
    {
    }

    protected VApiBaseResponse(URBaseRequest request, byte[]? rawResponse = null)
        : base(request, rawResponse)
    {
    }

    [JsonProperty("status")]
    public string? Status { get; protected set; }

    /// <summary>
    /// Whether the response may be cached. Depends on the status in the response, because the proxy reports its own errors with a
    /// successful HTTP status.
    /// </summary>
    internal override bool IsCacheable => Status is null or "ok";
}
