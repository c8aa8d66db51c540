/*
 * These methods send requests about one player's e-mail address, consent and opt-out choice, each
 * to an endpoint of its own. Each callback method wraps the app ID and player ID in a request
 * object and hands it, with the body and token, to the shared _internal client. Each Async method
 * calls its callback counterpart through ToTask, so both forms run the same request. Missing IDs
 * are accepted here, because the check for them is in QApiInternalBaseRequest.Validate.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using static Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal.URApiInternalAbstract;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Requests about the player's e-mail address and consent.</content>
public partial class QApiService
{
    /// <summary>Sends a player's e-mail address to the publisher, which stores it.</summary>
    public void PutMessagingChannelEmail(
        string? qAppId,
        string? qid,
        QMessagingChannelEmailRequestData requestData,
        QJwtToken token,
        Action<QPutMessagingChannelEmailResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        _internal.PutMessagingChannelEmail(new QPutMessagingChannelEmailRequest(qAppId, qid), requestData, token, onSuccess, onFail);

    /// <summary>
    /// ToTask supplies the two callbacks and turns whichever one is called into the task's outcome.
    /// The lambda is needed because the callback method takes four more arguments than ToTask can
    /// pass. A change to the callback method therefore reaches this one too.
    /// </summary>
    public Task<QPutMessagingChannelEmailResponse> PutMessagingChannelEmailAsync(
        string? qAppId, string? qid, QMessagingChannelEmailRequestData requestData, QJwtToken token) =>
        ToTask<QPutMessagingChannelEmailResponse>(
            (onSuccess, onFail) => PutMessagingChannelEmail(qAppId, qid, requestData, token, onSuccess, onFail));

    /// <summary>Asks the server whether a player's consent is needed before e-mails are sent to them.</summary>
    public void PostMessagingChannelEmailConsentV2(
        string? qAppId,
        string? qid,
        QMessagingChannelEmailConsentV2RequestData requestData,
        QJwtToken token,
        Action<QPostMessagingChannelEmailConsentV2Response>? onSuccess,
        Action<URApiError>? onFail) =>
        _internal.PostMessagingChannelEmailConsentV2(
            new QPostMessagingChannelEmailConsentV2Request(qAppId, qid), requestData, token, onSuccess, onFail);

    /// <summary>
    /// The response data says whether to ask for consent, so a completed task alone does not mean
    /// that e-mails may be sent.
    /// </summary>
    public Task<QPostMessagingChannelEmailConsentV2Response> PostMessagingChannelEmailConsentV2Async(
        string? qAppId, string? qid, QMessagingChannelEmailConsentV2RequestData requestData, QJwtToken token) =>
        ToTask<QPostMessagingChannelEmailConsentV2Response>(
            (onSuccess, onFail) => PostMessagingChannelEmailConsentV2(qAppId, qid, requestData, token, onSuccess, onFail));

    /// <summary>Tells the publisher whether a player has opted out of e-mails.</summary>
    public void PostMessagingChannelEmailOptOuts(
        string? qAppId,
        string? qid,
        QMessagingChannelEmailOptOutsRequestData requestData,
        QJwtToken token,
        Action<QPostMessagingChannelEmailOptOutsResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        _internal.PostMessagingChannelEmailOptOuts(
            new QPostMessagingChannelEmailOptOutsRequest(qAppId, qid), requestData, token, onSuccess, onFail);

    /// <summary>
    /// The choice itself travels in requestData, as 1 for opting out and 0 for receiving e-mails.
    /// </summary>
    public Task<QPostMessagingChannelEmailOptOutsResponse> PostMessagingChannelEmailOptOutsAsync(
        string? qAppId, string? qid, QMessagingChannelEmailOptOutsRequestData requestData, QJwtToken token) =>
        ToTask<QPostMessagingChannelEmailOptOutsResponse>(
            (onSuccess, onFail) => PostMessagingChannelEmailOptOuts(qAppId, qid, requestData, token, onSuccess, onFail));
}
