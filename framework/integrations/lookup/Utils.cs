using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.KVStore;

public static class Utils
{
    /// <summary>
    /// Returns the secret for the current environment. Production has its own secret, and all other environments share one.
    /// </summary>
    public static string GetSharedSecretKey() =>
        Secrets.Get(ApplicationInfo.Environment == Environment.Production ? "lookup-secret" : "lookup-trial-secret");
}
