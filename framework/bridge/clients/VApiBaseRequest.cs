using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A request to the studio's proxy: that of the players, or the one for trials.</summary>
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
