using Vrelworks.Framework.Core.Network.Http;

namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>A failure, told by the backend or found here.</summary>
public class RestErrorResponse : RestBaseResponse
{
    /// <summary>One of <see cref="RestConsts.RemoteCoreErrorCodes"/> or of the service's own codes.</summary>
    public int errorCode;
    public string? errorMessage;
    public string? additionalPayload;
    public HttpError errorType = HttpError.Unknown;

    public RestErrorResponse()
    {
    }

    public RestErrorResponse(
        int errorCode, string? errorMessage, string? additionalPayload, HttpError errorType, string? header, string? rawResponse)
        : base(header, RestConsts.PayloadKeyResponseStatusError, rawResponse) =>
        (this.errorCode, this.errorMessage, this.additionalPayload, this.errorType) = (errorCode, errorMessage, additionalPayload, errorType);

    public override bool Validate() => base.Validate() && errorCode >= 0 && !string.IsNullOrEmpty(errorMessage);

    public override string? CreateValidationString(string sharedSecret) => null;
}
