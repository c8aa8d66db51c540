using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;
using Names = Vrelworks.Framework.Services.QuenzaPallix.QuenzaPallixAdapterConsts.EnvironmentName;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Selects the environment from which experiments are requested. Production builds use only the production environment.</summary>
public static class QuenzaPallixUtils
{
    public static string GetDefaultEnvironment() => ApplicationInfo.Environment switch
    {
        Environment.Staging => Names.Staging,
        Environment.Production => Names.Production,
        _ => Names.Development,
    };

    public static bool IsValidEnvironmentName(string? environment) =>
        environment == Names.Production
        || (ApplicationInfo.Environment != Environment.Production && environment is (Names.Development or Names.Staging));

    /// <summary>Returns the requested environment if this build may use it, or the default environment.</summary>
    internal static string SelectEnvironment(string? requestedName) =>
        IsValidEnvironmentName(requestedName) ? requestedName! : GetDefaultEnvironment();
}
