using Quenza.Core.QLogger;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Loads and compiles code that the publisher's SDK needs at startup, while another thread opens the window.</summary>
/// <remarks>
/// Has no other effect. Must not cause an entry in the publisher's log, because the first entry decides which thread the log runs on.
/// </remarks>
public static class QdkWarmUp
{
    /// <summary>Runs code whose first execution is slow, so that later calls are fast.</summary>
    public static void Run()
    {
        // Loads all types in the assembly, and builds the list that is needed for lookups by name.
        _ = typeof(Config).Assembly.GetTypes();
        _ = Config.Load(["/enable/warn/.*/console"]);

        // Builds the list of track call types.
        _ = TrackApi.TrackApis;

        // Dictionaries with enum keys are compiled separately for each enum.
        _ = ServicesSettings.QuenzaServicesUrls[QuenzaServicesEnvironment.GlobalAccelerator];
        _ = IdentityService.IdentityServiceEndpointPaths[ServiceEnvironment.Production];
        PrepareProxyRequests();
    }

    /// <summary>
    /// Builds a typical request and parses a response without sending anything, so that the code is compiled before its first use.
    /// </summary>
    private static void PrepareProxyRequests()
    {
        var request = new VPostGetAuthTokenRequest();
        request.SetBody(new VApiBaseRequestData("", "", "", "", "", null) { Header = "".ToMD5().ToHMACSHA1("") });
        _ = URApiUtils.InjectParametersToUrl(request, "https://proxy.example/token");
        _ = new VPostGetAuthTokenResponse().PopulateFromJson("{}");
    }
}
