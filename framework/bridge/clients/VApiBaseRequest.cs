using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of requests to the studio's proxy, in production or in the sandbox.</summary>
public abstract class VApiBaseRequest : URBaseRequest
{
    protected VApiBaseRequest() => SetTimeout(VQH4CommonConsts.VApi.HttpTimeout);

    public override string? BaseUrl => ApplicationInfo.Environment switch
    {
        Environment.Staging or Environment.Production => VQH4CommonConsts.VApi.BaseUrlProduction,
        Environment.Development or Environment.Test => VQH4CommonConsts.VApi.BaseUrlSandbox,
        _ => null,
    };
}
