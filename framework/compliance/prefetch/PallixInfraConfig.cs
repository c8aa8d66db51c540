using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The remote configuration that determines how the game uses the studio's servers.</summary>
public class PallixInfraConfig : PallixDataAbstract
{
    public const string VariantOptimized = "Optimized";
    public const string KeyUseLocalPallixCacheWhenOffline = "use_local_pallix_cache_when_offline";

    public virtual bool IsOptimized => Variant == VariantOptimized;

    public virtual bool UseLocalPallixCacheWhenOffline => GetBool(KeyUseLocalPallixCacheWhenOffline, false);
}
