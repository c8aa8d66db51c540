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

/// <summary>A request to one endpoint. Properties with a parameter attribute are sent in its URL or headers.</summary>
public abstract class URBaseRequest : URBaseObject
{
    [JsonIgnore]
    public URRequestOptionsFlags Options { get; protected set; }

    public byte[]? Body { get; protected set; }

    /// <summary>The token that is sent in the "Authorization" header.</summary>
    public JwtTokenAbstract? Token { get; protected set; }

    public string? ContentType { get; protected set; }

    /// <summary>The timeout in seconds, or null to use the timeout of the HTTP adapter.</summary>
    public float? Timeout { get; protected set; }

    /// <summary>Additional headers that are not defined by properties.</summary>
    [AllowNull]
    public Dictionary<string, string> Headers { get; set; } = [];

    /// <summary>Data that the client attaches to the request so that it is available when the response arrives.</summary>
    public Dictionary<string, object?> Meta { get; set; } = [];

    /// <summary>The path of the endpoint. It can contain placeholders such as "${name}".</summary>
    [JsonIgnore]
    public abstract string UrlPath { get; }

    [JsonIgnore]
    public abstract string? BaseUrl { get; }

    [JsonIgnore]
    public string Url => BaseUrl + UrlPath;

    /// <summary>Returns whether the request can be sent. If it cannot, the reason is logged.</summary>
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
        if (data == null)
        {
            throw new URApiException("Provided cannot be null.");
        }

        SetBody(Encoding.UTF8.GetBytes(data.ToJson()!));
        SetContentType(URContentType.Json);
    }

    public virtual void SetOptions(URRequestOptionsFlags options) => Options = options;

    public virtual void SetJwtToken(JwtTokenAbstract? token) => Token = token;

    public virtual void SetContentType(string? contentType) => ContentType = contentType;

    public virtual void SetTimeout(float? timeout) => Timeout = timeout;

    /// <summary>Returns whether a response counts as successful. By default, only status 200 does.</summary>
    public virtual bool AcceptResponse(ResponseData responseData, out HttpError httpError, out string? message)
    {
        const int StatusOk = 200;
        if (responseData.StatusCode == StatusOk)
        {
            httpError = HttpError.None;
            message = null;
            return true;
        }

        httpError = HttpError.InvalidStatusCode;
        message = DescribeStatusError(responseData);
        return false;
    }

    public bool AcceptResponse(ResponseData responseData) => AcceptResponse(responseData, out _, out _);

    private static string DescribeStatusError(ResponseData responseData) =>
        $"Server invalid status code returned from server. StatusCode={responseData.StatusCode}, Data={RestUtils.MaskSecrets(responseData.Body)}";
}
