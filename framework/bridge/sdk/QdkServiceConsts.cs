using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Qdk;

public static class QdkServiceConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QdkService";
    public const string ControllerName = "_QdkController";

    /// <summary>The environment of the experiment service that this build of the game uses.</summary>
    public static PallixEnvironment DefaultPallixEnvironment =>
        ApplicationInfo.Environment is Environment.Staging or Environment.Production
            ? PallixEnvironment.Production
            : PallixEnvironment.Development;

    public static class Context
    {
        public const string Name = "QdkService";
        public const string KeyQdkConfigureCallback = "QdkServiceQdkConfigureCallback";
    }
}
