using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Identifies the player in requests by their ID in this application.</summary>
public class Draft5StandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo) : StandardPropsStrategyBase
{
    /// <summary>The social network that the player's ID belongs to.</summary>
    protected virtual Snid Network => Snid.Quenza;

    public override bool Write(JsonFragment request)
    {
        var session = serviceClient.Session;
        if (!Preconditions.True(session?.HasPlayerId == true, "serviceClient.Session"))
        {
            return false;
        }

        request.Put(TrackServiceConstants.OverrideSnid, StringUtil.ToStringInvariant((int)Network));
        request.Put(TrackServiceConstants.PlayerId, session!.PlayerId.ToString());
        request.Put(TrackServiceConstants.ClientId, StringUtil.ToStringInvariant((int)deviceInfo.ClientId));
        return true;
    }
}
