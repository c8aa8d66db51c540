using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>What every signed answer carries.</summary>
public abstract class RestBaseResponse : VXObj
{
    /// <summary>The backend's time in Unix seconds, which most answers sign.</summary>
    public long responseTimestamp;

    /// <summary>The signature.</summary>
    public string? header;

    /// <summary>"ok" or "error".</summary>
    public string? status;
    public int? responseCode;
    public string? resolvedResponseCode;

    /// <summary>The answer as it came.</summary>
    [JsonIgnore]
    public string? rawResponse;

    protected RestBaseResponse()
    {
    }

    protected RestBaseResponse(string? header, string? status, string? rawResponse) =>
        (this.header, this.status, this.rawResponse) = (header, status, rawResponse);

    public override bool Validate() => !string.IsNullOrEmpty(status);

    /// <summary>
    /// The text that the backend has signed: some values of the answer, each with "-" behind it, and the secret. Null means that
    /// the answer is never signed.
    /// </summary>
    public abstract string? CreateValidationString(string sharedSecret);
}
