using Quenza.Qdk.Services.Pallix;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>What the game may set for signing in.</summary>
public static class QIdentityServiceConsts
{
    /// <summary>Where the experiment about bringing players over is asked, unless the game says otherwise.</summary>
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
