using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

/// <summary>A response that is deserialized from JSON, with its request.</summary>
public abstract class URBaseResponse : URBaseObject
{
    protected URBaseResponse()
    {
    }

    protected URBaseResponse(URBaseRequest request, byte[]? rawResponse = null)
    {
        Request = request;
        RawResponse = rawResponse;
    }

    [JsonIgnore]
    public URBaseRequest? Request { get; private set; }

    /// <summary>The code in the body of the response. The HTTP status code is in <see cref="StatusCode"/>.</summary>
    [JsonProperty("responseCode")]
    public int? ResponseCode { get; protected set; }

    [JsonIgnore]
    public long? StatusCode { get; internal set; }

    [JsonIgnore]
    public byte[]? RawResponse { get; private set; }

    /// <summary>The response headers, or null if they were not requested.</summary>
    [JsonIgnore]
    public IReadOnlyDictionary<string, string>? Headers { get; internal set; }

    /// <summary>Whether the response can be cached for identical requests.</summary>
    internal virtual bool IsCacheable => true;

    public virtual void SetRequest(URBaseRequest request) => Request = request;

    public virtual void SetRawResponse(byte[]? rawResponse) => RawResponse = rawResponse;
}
