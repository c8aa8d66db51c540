using Quenza.Qdk.Services.Pallix;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The keys of the settings for signing in, and their defaults.</summary>
public static class QIdentityServiceConsts
{
    /// <summary>The default environment of the experiment that decides which players are migrated to the identity service.</summary>
    public static PallixEnvironment DefaultPallixEnvironment => QdkServiceConsts.DefaultPallixEnvironment;

    public static class Context
    {
        public const string Name = "QIdentityService";
        public const string KeyVApiAppSecret = "QIdentityVApiAppSecret";
        public const string KeyPallixEnvironment = "QIdentityPallixEnvironment";
        public const string KeyBridgeAuthInfo = "QIdentityBridgeAuthInfo";
        public const string KeyAuthenticationFlowCallback = "QIdentityAuthenticationFlowCallback";
    }
}
