using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Names the player by his publisher-wide id, on the network on which he signed in.</summary>
public class Draft4StandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo) : StandardPropsStrategyBase
{
    public override bool Write(JsonFragment request)
    {
        if (!Preconditions.NotNull(serviceClient.Session, "serviceClient.Session"))
        {
            return false;
        }

        var session = serviceClient.Session!;
        request.Put("overrideSnid", StringUtil.ToStringInvariant((int)session.Snid));
        request.Put("qid", session.Qid.ToString());
        request.Put("clientId", StringUtil.ToStringInvariant((int)deviceInfo.ClientId));
        return true;
    }

    public override bool Write(JsonFragment request, bool writeOverrideSnid = true, bool writeQid = true) => Write(request);
}

/// <summary>Names the player by his id in this application.</summary>
public class Draft5StandardPropsStrategy(ServiceClientBase serviceClient, DeviceInfoBase deviceInfo) : StandardPropsStrategyBase
{
    protected virtual Snid Network => Snid.Quenza;

    public override bool Write(JsonFragment request)
    {
        if (!Preconditions.True(serviceClient.Session?.HasPlayerId == true, "serviceClient.Session"))
        {
            return false;
        }

        request.Put("overrideSnid", StringUtil.ToStringInvariant((int)Network));
        request.Put("playerId", serviceClient.Session!.PlayerId.ToString());
        request.Put("clientId", StringUtil.ToStringInvariant((int)deviceInfo.ClientId));
        return true;
    }

    public override bool Write(JsonFragment request, bool writeOverrideSnid = true, bool writeQid = true) => Write(request);
}
