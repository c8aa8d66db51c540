using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.KVStore;

public static class Utils
{
    /// <summary>Players have one secret, all trial environments share another.</summary>
    public static string GetSharedSecretKey() =>
        Secrets.Get(ApplicationInfo.Environment == Environment.Production ? "lookup-secret" : "lookup-trial-secret");
}
