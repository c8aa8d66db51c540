using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of requests to the publisher's web services.</summary>
public abstract class QApiBaseRequest : URBaseRequest
{
    protected QApiBaseRequest() => SetTimeout(VQH4CommonConsts.QApi.HttpTimeout);

    public override string? BaseUrl => VQH4CommonConsts.QApi.BaseUrl;
}

/// <summary>Requests the location of an IP address, or of the player if no address is set.</summary>
public class QGetLocationRequest : QApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathLocationIp;

    [URUrlQueryParameter("address")]
    public string? Address { get; set; }

    [URUrlQueryParameter("field")]
    public string? Field { get; set; }

    public override bool Validate(out string? errorMessage)
    {
        if (!base.Validate(out errorMessage))
        {
            return false;
        }

        if (Address == "")
        {
            errorMessage = "address cannot be an empty string.";
        }
        else if (Field == "")
        {
            errorMessage = "field cannot be an empty string.";
        }

        return errorMessage == null;
    }
}

/// <summary>Requests the publisher IDs that correspond to player IDs on another network.</summary>
public class QPostQidsMapRequest : QApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathLocationQidsMap;
}

/// <summary>Sends events about a player.</summary>
public class QPostTrackEventsRequest : QApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathTrackEvents;
}

/// <summary>Sends data about a player to the publisher, which encrypts some of the fields before storing them.</summary>
public class QPostTrackLogEncryptAssociateRequest : QApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathTrackLogEncryptAssociate;
}
