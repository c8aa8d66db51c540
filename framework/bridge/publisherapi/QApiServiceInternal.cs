using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Speaks to the publisher's web services.</summary>
internal sealed class QApiServiceInternal : URApiInternalAbstract
{
    public void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail, float timeout) =>
        Get<QGetLocationRequest, QGetLocationResponse>(onSuccess, onFail, URRequestOptionsFlags.CacheInMemory, timeout: timeout);

    public Task<QGetLocationResponse> GetLocationAsync(float timeout) =>
        GetAsync<QGetLocationRequest, QGetLocationResponse>(URRequestOptionsFlags.CacheInMemory, timeout: timeout);

    public void PostQidsMap(QidsMapRequestData requestData, Action<QPostQidsMapResponse>? onSuccess, Action<URApiError>? onFail) =>
        Post<QPostQidsMapRequest, QPostQidsMapResponse, QidsMapRequestData>(requestData, onSuccess, onFail);

    public Task<QPostTrackEventsResponse> PostTrackEventsAsync(QLogEventsRequestData requestData, QJwtToken token) =>
        PostAsync<QPostTrackEventsRequest, QPostTrackEventsResponse>(SetupRequest(new QPostTrackEventsRequest(), token: token, body: requestData));

    public Task<QPostTrackLogEncryptAssociateResponse> PostLogEncryptAssociateAsync(QLogEncryptAssociateRequestData requestData, QJwtToken token) =>
        PostAsync<QPostTrackLogEncryptAssociateRequest, QPostTrackLogEncryptAssociateResponse>(SetupRequest(new QPostTrackLogEncryptAssociateRequest(), token: token, body: requestData));

    public Task<QPutMessagingChannelEmailResponse> PutMessagingChannelEmailAsync(string? qAppId, string? qid, QMessagingChannelEmailRequestData requestData, QJwtToken token) =>
        PutAsync<QPutMessagingChannelEmailRequest, QPutMessagingChannelEmailResponse>(SetupRequest(new QPutMessagingChannelEmailRequest(qAppId, qid), token: token, body: requestData));

    public Task<QPostMessagingChannelEmailConsentV2Response> PostMessagingChannelEmailConsentV2Async(string? qAppId, string? qid, QMessagingChannelEmailConsentV2RequestData requestData, QJwtToken token) =>
        PostAsync<QPostMessagingChannelEmailConsentV2Request, QPostMessagingChannelEmailConsentV2Response>(SetupRequest(new QPostMessagingChannelEmailConsentV2Request(qAppId, qid), token: token, body: requestData));

    public Task<QPostMessagingChannelEmailOptOutsResponse> PostMessagingChannelEmailOptOutsAsync(string? qAppId, string? qid, QMessagingChannelEmailOptOutsRequestData requestData, QJwtToken token) =>
        PostAsync<QPostMessagingChannelEmailOptOutsRequest, QPostMessagingChannelEmailOptOutsResponse>(SetupRequest(new QPostMessagingChannelEmailOptOutsRequest(qAppId, qid), token: token, body: requestData));
}
