using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>A request to the compliance backend: that of the players, or the one for trials.</summary>
public sealed class ComplianceRequest(string path) : URBaseRequest
{
    public override string UrlPath => path;

    public override string? BaseUrl => ApplicationInfo.Environment switch
    {
        Environment.Staging or Environment.Production => ComplianceServiceConsts.Api.UrlProduction,
        Environment.Development or Environment.Test => ComplianceServiceConsts.Api.UrlSandbox,
        _ => null,
    };

    /// <summary>The message quotes nothing of the answer, which may tell about the player and will be logged.</summary>
    public override bool AcceptResponse(ResponseData responseData, out HttpError httpError, out string? message)
    {
        var isAccepted = base.AcceptResponse(responseData, out httpError, out message);
        message = isAccepted ? null : $"Server invalid status code returned from server. StatusCode={responseData.StatusCode}";
        return isAccepted;
    }
}
