/*
 * Each method here binds one operation to its request type, response type and HTTP verb, and
 * leaves the sending to the base class. Requests that need no constructor arguments are named only
 * as type arguments of Get or Post. The e-mail requests carry an app ID and a player ID, so the
 * caller builds them and SetupRequest adds the token and body.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>HTTP client for the publisher's web services.</summary>
internal sealed class QApiServiceInternal : URApiInternalAbstract
{
    /// <summary>
    /// The request is named only by type, so its Address and Field stay unset and the server
    /// locates the player's own address. CacheInMemory lets a later call reuse the location, and
    /// the timeout argument lets both public variants share this method.
    /// </summary>
    public void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail, float timeout) =>
        Get<QGetLocationRequest, QGetLocationResponse>(onSuccess, onFail, URRequestOptionsFlags.CacheInMemory, timeout: timeout);

    public void PostQidsMap(QidsMapRequestData requestData, Action<QPostQidsMapResponse>? onSuccess, Action<URApiError>? onFail) =>
        Post<QPostQidsMapRequest, QPostQidsMapResponse, QidsMapRequestData>(requestData, onSuccess, onFail);

    public void PostTrackEvents(
        QLogEventsRequestData requestData, QJwtToken token, Action<QPostTrackEventsResponse>? onSuccess, Action<URApiError>? onFail) =>
        Post<QPostTrackEventsRequest, QPostTrackEventsResponse, QLogEventsRequestData>(requestData, onSuccess, onFail, token: token);

    /// <summary>
    /// The type arguments run in the order request, response, body. The body type is the abstract
    /// base class, so one method serves both the phone number data and the consent data.
    /// </summary>
    public void PostLogEncryptAssociate(
        QLogEncryptAssociateRequestData requestData,
        QJwtToken token,
        Action<QPostTrackLogEncryptAssociateResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        Post<QPostTrackLogEncryptAssociateRequest, QPostTrackLogEncryptAssociateResponse, QLogEncryptAssociateRequestData>(
            requestData, onSuccess, onFail, token: token);

    /// <summary>
    /// The only operation here that uses PUT; the other two e-mail requests use POST, although all
    /// three are set up alike.
    /// </summary>
    public void PutMessagingChannelEmail(
        QPutMessagingChannelEmailRequest request,
        QMessagingChannelEmailRequestData requestData,
        QJwtToken token,
        Action<QPutMessagingChannelEmailResponse>? onSuccess,
        Action<URApiError>? onFail) => Put(SetupRequest(request, token: token, body: requestData), onSuccess, onFail);

    public void PostMessagingChannelEmailConsentV2(
        QPostMessagingChannelEmailConsentV2Request request,
        QMessagingChannelEmailConsentV2RequestData requestData,
        QJwtToken token,
        Action<QPostMessagingChannelEmailConsentV2Response>? onSuccess,
        Action<URApiError>? onFail) => Post(SetupRequest(request, token: token, body: requestData), onSuccess, onFail);

    public void PostMessagingChannelEmailOptOuts(
        QPostMessagingChannelEmailOptOutsRequest request,
        QMessagingChannelEmailOptOutsRequestData requestData,
        QJwtToken token,
        Action<QPostMessagingChannelEmailOptOutsResponse>? onSuccess,
        Action<URApiError>? onFail) => Post(SetupRequest(request, token: token, body: requestData), onSuccess, onFail);
}
