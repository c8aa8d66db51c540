using Newtonsoft.Json;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

/// <summary>Why a request has no answer that its caller could use.</summary>
public class URErrorResponse(URBaseRequest request, HttpError errorType, string? errorMessage, byte[]? rawResponse = null)
    : URBaseResponse(request, rawResponse)
{
    [JsonProperty("errorMessage")]
    public string? ErrorMessage { get; private set; } = errorMessage;

    [JsonIgnore]
    public HttpError ErrorType => errorType;

    /// <summary>Whether this is an error indeed.</summary>
    public override bool Validate(out string? errorMessage) => base.Validate(out errorMessage) && ResponseCode != 200 && ErrorType != HttpError.None;
}
