using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.App;

/// <summary>The names of the context and the keys that store the framework's own settings.</summary>
public static class CoreAppConsts
{
    public static class Context
    {
        public const string Name = "ctx/coreapp";
        public const string KeyVXAppId = "vxappid";
        public const string KeyAppRunMode = "apprunmode";
    }
}

/// <summary>Creates the framework's own contexts. Existing values are not overwritten.</summary>
public static class CoreAppContextInitializer
{
    public static void Run(VXAppConfig appConfig) => ContextBuilder.Create()
        .BeginContext(CoreConsts.Context.Name)
        .PutData(CoreConsts.Context.KeyAppId, appConfig.VXAppId)
        .EndContext()
        .BeginContext(CoreAppConsts.Context.Name)
        .PutData(CoreAppConsts.Context.KeyVXAppId, appConfig.VXAppId)
        .PutData(CoreAppConsts.Context.KeyAppRunMode, ApplicationInfo.RunMode)
        .EndContext();
}
