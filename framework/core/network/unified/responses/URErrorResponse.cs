using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

/// <summary>Describes why a request failed.</summary>
public class URErrorResponse(URBaseRequest request, HttpError errorType, string? errorMessage, byte[]? rawResponse = null)
    : URBaseResponse(request, rawResponse)
{
    [JsonProperty("errorMessage")]
    public string? ErrorMessage { get; private set; } = errorMessage;

    [JsonIgnore]
    public HttpError ErrorType => errorType;

    /// <summary>Returns whether this object describes an error rather than a successful response.</summary>
    public override bool Validate(out string? errorMessage) =>
        base.Validate(out errorMessage) && ResponseCode != 200 && ErrorType != HttpError.None;
}
