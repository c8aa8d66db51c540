using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Api = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Api;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of requests to the compliance backend. The environment of the game determines the backend's URL.</summary>
public abstract class ComplianceRequestBase(string path) : URBaseRequest
{
    public override string UrlPath => path;

    public override string? BaseUrl => ApplicationInfo.Environment switch
    {
        Environment.Staging or Environment.Production => Api.UrlProduction,
        Environment.Development or Environment.Test => Api.UrlSandbox,
        _ => null,
    };

    /// <summary>
    /// Returns the same result as the base class, but removes the response's content from <paramref name="message"/>. The message is
    /// logged, and the content may be about the player.
    /// </summary>
    public override bool AcceptResponse(ResponseData responseData, out HttpError httpError, out string? message)
    {
        var isAccepted = base.AcceptResponse(responseData, out httpError, out message);
        message = isAccepted ? null : $"Server invalid status code returned from server. StatusCode={responseData.StatusCode}";
        return isAccepted;
    }
}

public sealed class PostGetLastAmendedLegalRequest() : ComplianceRequestBase(Api.EndpointGetLastAmendedLegal);

public sealed class PostGetUserDataRequest() : ComplianceRequestBase(Api.EndpointGetUserData);

public sealed class PostAcceptTOSRequest() : ComplianceRequestBase(Api.EndpointTOSAccept);

public sealed class PostGDPRAcceptConsentRequest() : ComplianceRequestBase(Api.EndpointGDPRConsentAccept);

public sealed class PostGDPRDenyConsentRequest() : ComplianceRequestBase(Api.EndpointGDPRConsentDeny);

public sealed class PostAgeGateDataRequest() : ComplianceRequestBase(Api.EndpointAgeGateData);

public sealed class PostCCPAAcceptConsentRequest() : ComplianceRequestBase(Api.EndpointCCPAAcceptConsent);

public sealed class PostCCPADenyConsentRequest() : ComplianceRequestBase(Api.EndpointCCPADenyConsent);

public sealed class PostShowPersonalDataRequest() : ComplianceRequestBase(Api.EndpointPersonalDataShowRequest);

public sealed class PostVerifyMailRequest() : ComplianceRequestBase(Api.EndpointPersonalDataVerifyEmail);

public sealed class PostDeletePersonalDataRequest() : ComplianceRequestBase(Api.EndpointPersonalDataDeleteRequest);
