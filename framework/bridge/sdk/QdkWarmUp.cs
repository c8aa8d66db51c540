using Quenza.Core.QLogger;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Has code made ready that the start of the publisher's services needs, while another thread still opens the window. It changes nothing, and
/// must not lead to a line in the publisher's log: whoever logs first decides on which thread that log lives.
/// </summary>
public static class QdkWarmUp
{
    public static void Run()
    {
        // The types of the module are loaded, and listed for the first search by name.
        _ = typeof(Config).Assembly.GetTypes();
        _ = Config.Load(["/enable/warn/.*/console"]);

        _ = TrackApi.TrackApis;

        // Maps by the values of an enumeration are compiled for each one.
        _ = ServicesSettings.QuenzaServicesUrls[QuenzaServicesEnvironment.GlobalAccelerator];
        _ = IdentityService.IdentityServiceEndpointPaths[ServiceEnvironment.Production];
        SpeakToProxy();
    }

    /// <summary>Makes a request such as the first one, and reads an answer. Nothing is sent.</summary>
    private static void SpeakToProxy()
    {
        var request = new VPostGetAuthTokenRequest();
        request.SetBody(new VApiBaseRequestData("", "", "", "", "", null) { Header = "".ToMD5().ToHMACSHA1("") });
        _ = URApiUtils.InjectParametersToUrl(request, "https://proxy.example/token");
        _ = new VPostGetAuthTokenResponse().PopulateFromJson("{}");
    }
}
