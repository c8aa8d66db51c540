using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>An error that the backend has reported or the client has detected.</summary>
public class RestErrorResponse : RestBaseResponse
{
    /// <summary>One of <see cref="RestConsts.RemoteCoreErrorCodes"/>, or an error code specific to the service.</summary>
    public int errorCode;
    public string? errorMessage;
    public string? additionalPayload;
    public HttpError errorType = HttpError.Unknown;

    public RestErrorResponse()
    {
    }

    public RestErrorResponse(
        int errorCode, string? errorMessage, string? additionalPayload, HttpError errorType, string? header, string? rawResponse)
        : base(header, RestConsts.PayloadKeyResponseStatusError, rawResponse)
    {
        this.errorCode = errorCode;
        this.errorMessage = errorMessage;
        this.additionalPayload = additionalPayload;
        this.errorType = errorType;
    }

    public override bool Validate() => base.Validate() && errorCode >= 0 && !string.IsNullOrEmpty(errorMessage);

    public override string? CreateValidationString(string sharedSecret) => null;
}
