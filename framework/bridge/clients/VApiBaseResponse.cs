using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>An answer of the studio's proxy.</summary>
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

    /// <summary>The proxy also reports its own failures with the HTTP status of a success.</summary>
    internal override bool IsCacheable => Status is null or "ok";
}
