using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Names the player by his id in this application, which the identity service gave him.</summary>
public class QisStandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo)
    : Draft5StandardPropsStrategy(serviceClient, deviceInfo)
{
    protected override Snid Network => Snid.QisGameAccount;
}
