using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

/// <summary>An answer, read from its JSON, with the request that led to it.</summary>
public abstract class URBaseResponse : URBaseObject
{
    protected URBaseResponse()
    {
    }

    protected URBaseResponse(URBaseRequest request, byte[]? rawResponse = null) => (Request, RawResponse) = (request, rawResponse);

    [JsonIgnore]
    public URBaseRequest? Request { get; private set; }

    /// <summary>What the backend writes into its answer; the HTTP status is <see cref="StatusCode"/>.</summary>
    [JsonProperty("responseCode")]
    public int? ResponseCode { get; protected set; }

    [JsonIgnore]
    public long? StatusCode { get; internal set; }

    [JsonIgnore]
    public byte[]? RawResponse { get; private set; }

    /// <summary>Null unless the request asked for them.</summary>
    [JsonIgnore]
    public IReadOnlyDictionary<string, string>? Headers { get; internal set; }

    /// <summary>Whether the answer may be kept for whoever asks the same again.</summary>
    internal virtual bool IsLasting => true;

    public virtual void SetRequest(URBaseRequest request) => Request = request;

    public virtual void SetRawResponse(byte[]? rawResponse) => RawResponse = rawResponse;
}
