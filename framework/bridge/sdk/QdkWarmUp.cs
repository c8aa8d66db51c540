using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Has code made ready that the start of the publisher's services needs, while another thread still opens the window. It changes nothing.
/// </summary>
public static class QdkWarmUp
{
    public static void Run()
    {
        // The first search by name lists all types of the module.
        _ = typeof(Config).Assembly.GetType(nameof(QdkWarmUp));
        _ = Config.Load(["/enable/warn/.*/console"]);

        // Maps by the values of an enumeration are compiled for each one.
        _ = ServicesSettings.QuenzaServicesUrls[QuenzaServicesEnvironment.GlobalAccelerator];
        _ = IdentityService.IdentityServiceEndpointPaths[ServiceEnvironment.Production];
    }
}
