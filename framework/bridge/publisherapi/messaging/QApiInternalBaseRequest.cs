/*
 * The e-mail requests share their IDs, authentication header and validation through this base
 * class, and each subclass adds only its URL path. The IDs come in through the constructor and
 * cannot be changed afterwards.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of requests that concern one player and are authenticated with the game's app ID.</summary>
public abstract class QApiInternalBaseRequest(string? qAppId, string? qid) : QApiBaseRequest
{
    [URIncompleteUrlParameter("app-id", true)]
    public string? QAppId => qAppId;

    [URIncompleteUrlParameter("qid")]
    public string? Qid => qid;

    [URHeaderParameter("auth-type")]
    public string AuthType => "app";

    /// <summary>
    /// Checks the app ID before the player ID, so if both are missing, only the app ID is reported.
    /// </summary>
    public override bool Validate(out string? errorMessage)
    {
        if (!base.Validate(out errorMessage))
        {
            // Returns early so that the checks below do not overwrite the base class's message.
            return false;
        }

        if (string.IsNullOrEmpty(QAppId))
        {
            errorMessage = "QApp Id is missing.";
        }
        else if (string.IsNullOrEmpty(Qid))
        {
            errorMessage = "Qid is missing.";
        }

        // The message doubles as the result: it is still null only if no check has set it.
        return errorMessage == null;
    }
}

public class QPutMessagingChannelEmailRequest(string? qAppId, string? qid) : QApiInternalBaseRequest(qAppId, qid)
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathMessagingChannelMessage;
}

public class QPostMessagingChannelEmailConsentV2Request(string? qAppId, string? qid) : QApiInternalBaseRequest(qAppId, qid)
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathMessagingChannelConsentV2;
}

public class QPostMessagingChannelEmailOptOutsRequest(string? qAppId, string? qid) : QApiInternalBaseRequest(qAppId, qid)
{
    public override string UrlPath => VQH4CommonConsts.QApi.PathMessagingChannelOptOuts;
}
