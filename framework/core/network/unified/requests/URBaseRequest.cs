using System.Diagnostics.CodeAnalysis;
using System.Text;
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

/// <summary>One call to one endpoint. Properties with the attributes next door go into its address and its headers.</summary>
public abstract class URBaseRequest : URBaseObject
{
    [JsonIgnore]
    public URRequestOptionsFlags Options { get; protected set; }

    public byte[]? Body { get; protected set; }

    /// <summary>Sent as "Authorization".</summary>
    public JwtTokenAbstract? Token { get; protected set; }

    public string? ContentType { get; protected set; }

    /// <summary>In seconds; without a value that of the adapter holds.</summary>
    public float? Timeout { get; protected set; }

    /// <summary>Headers besides those of properties.</summary>
    [AllowNull]
    public Dictionary<string, string> Headers { get; set; } = [];

    /// <summary>Whatever the client wants to find again when the answer comes.</summary>
    public Dictionary<string, object?> Meta { get; set; } = [];

    /// <summary>The endpoint; "${name}" stands for a value.</summary>
    [JsonIgnore]
    public abstract string UrlPath { get; }

    [JsonIgnore]
    public abstract string? BaseUrl { get; }

    [JsonIgnore]
    public string Url => BaseUrl + UrlPath;

    /// <summary>Whether the request can be sent; logs what is wrong with it.</summary>
    public override bool Validate()
    {
        var isValid = Validate(out var errorMessage);
        if (!isValid)
        {
            Logger.Factory.Create(GetType()).Warn(
                $"Request could not be validated with error message: {errorMessage ?? "N/A"}, API End point: {Url}");
        }

        return isValid;
    }

    public override bool Validate(out string? errorMessage)
    {
        errorMessage = Token?.IsExpired == true ? "JWT Token has expired. Cannot make any request." : null;
        return errorMessage == null;
    }

    public virtual void SetBody(byte[] data) => Body = data ?? throw new URApiException("Data cannot be null.");

    public virtual void SetBody<T>(IJsonSerializable<T> data)
    {
        SetBody(Encoding.UTF8.GetBytes((data ?? throw new URApiException("Provided cannot be null.")).ToJson()!));
        SetContentType(URContentType.Json);
    }

    public virtual void SetOptions(URRequestOptionsFlags options) => Options = options;

    public virtual void SetJwtToken(JwtTokenAbstract? token) => Token = token;

    public virtual void SetContentType(string? contentType) => ContentType = contentType;

    public virtual void SetTimeout(float? timeout) => Timeout = timeout;

    /// <summary>Whether an answer counts as success: only status 200 does.</summary>
    public virtual bool AcceptResponse(ResponseData responseData, out HttpError httpError, out string? message)
    {
        var isAccepted = responseData.StatusCode == 200;
        (httpError, message) = isAccepted ? (HttpError.None, null) : (HttpError.InvalidStatusCode, Describe(responseData));
        return isAccepted;
    }

    public bool AcceptResponse(ResponseData responseData) => AcceptResponse(responseData, out _, out _);

    private static string Describe(ResponseData responseData) =>
        $"Server invalid status code returned from server. StatusCode={responseData.StatusCode}, Data={RestUtils.Masked(responseData.Body)}";
}
