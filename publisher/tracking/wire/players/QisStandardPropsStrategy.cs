using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Identifies the player in requests by their ID in this application, which was assigned by the identity service.</summary>
public class QisStandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo)
    : Draft5StandardPropsStrategy(serviceClient, deviceInfo)
{
    protected override Snid Network => Snid.QisGameAccount;
}
