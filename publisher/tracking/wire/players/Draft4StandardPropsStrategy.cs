/*
 * Writes the network and publisher-wide ID from the client's current session, and the client ID
 * from the device information, to a request. Without a session, it reports failure before the
 * first Put, so the request is never left with only some of these properties.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Identifies the player in requests by their publisher-wide ID and the network through which they signed in.</summary>
public class Draft4StandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo) : StandardPropsStrategyBase
{
    public override bool Write(JsonFragment request)
    {
        // A single read ensures that the check and the values below use the same session object.
        var session = serviceClient.Session;
        if (!Preconditions.NotNull(session, "serviceClient.Session"))
        {
            return false;
        }

        request.Put(TrackServiceConstants.OverrideSnid, StringUtil.ToStringInvariant((int)session!.Snid));
        request.Put(TrackServiceConstants.Qid, session.Qid.ToString());
        request.Put(TrackServiceConstants.ClientId, StringUtil.ToStringInvariant((int)deviceInfo.ClientId));
        return true;
    }
}
