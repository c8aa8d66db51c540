using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// The remote configuration of the requests to the studio's servers, for example whether cached experiment variants are used offline.
/// </summary>
public class PallixInfraConfig : PallixDataAbstract
{
    public const string VariantOptimized = "Optimized";
    public const string KeyUseLocalPallixCacheWhenOffline = "use_local_pallix_cache_when_offline";

    public virtual bool IsOptimized => Variant == VariantOptimized;

    public virtual bool UseLocalPallixCacheWhenOffline => GetBool(KeyUseLocalPallixCacheWhenOffline, false);
}
