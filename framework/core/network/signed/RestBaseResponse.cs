using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>The data that all responses to an <see cref="AbstractApiAdapter"/> contain. Most responses are signed.</summary>
public abstract class RestBaseResponse : VXObj
{
    /// <summary>The backend's time in Unix seconds. Most responses include it in their signature.</summary>
    public long responseTimestamp;

    /// <summary>The signature of the response.</summary>
    public string? header;

    /// <summary>The result of the request, "ok" or "error".</summary>
    public string? status;
    public int? responseCode;
    public string? resolvedResponseCode;

    /// <summary>The original text of the response.</summary>
    [JsonIgnore]
    public string? rawResponse;

    protected RestBaseResponse()
    {
    }

    protected RestBaseResponse(string? header, string? status, string? rawResponse)
    {
        this.header = header;
        this.status = status;
        this.rawResponse = rawResponse;
    }

    public override bool Validate() => !string.IsNullOrEmpty(status);

    /// <summary>Returns the text that the backend has signed, or null if the response is never signed.</summary>
    /// <remarks>The text consists of some values of the response, each followed by "-", and the shared secret.</remarks>
    public abstract string? CreateValidationString(string sharedSecret);
}
