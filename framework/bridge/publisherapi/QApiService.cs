using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

public class QApiService : AbstractService, IQApiService
{
    private readonly QApiServiceInternal _internal = new();

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.GetLocation(onSuccess, onFail, VQH4CommonConsts.QApi.HttpShortTimeout);

    public Task<QGetLocationResponse> GetLocationAsync() => _internal.GetLocationAsync(VQH4CommonConsts.QApi.HttpShortTimeout);

    public void GetLocationInsistent(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.GetLocation(onSuccess, onFail, VQH4CommonConsts.QApi.HttpTimeout);

    public Task<QGetLocationResponse> GetLocationInsistentAsync() => _internal.GetLocationAsync(VQH4CommonConsts.QApi.HttpTimeout);

    /// <summary>Asks under which ids the publisher knows players of another network.</summary>
    public void PostQidsMap(QidsMapRequestData requestData, Action<QPostQidsMapResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.PostQidsMap(requestData, onSuccess, onFail);

    /// <summary>Keeps events of a player.</summary>
    public Task<QPostTrackEventsResponse> PostTrackEventsAsync(QLogEventsRequestData requestData, QJwtToken token) =>
        _internal.PostTrackEventsAsync(requestData, token);

    /// <summary>Keeps something about a player of which a part is to lie encrypted.</summary>
    public Task<QPostTrackLogEncryptAssociateResponse> PostLogEncryptAssociateAsync(QLogEncryptAssociateRequestData requestData, QJwtToken token) =>
        _internal.PostLogEncryptAssociateAsync(requestData, token);

    /// <summary>Keeps the e-mail address of a player.</summary>
    public Task<QPutMessagingChannelEmailResponse> PutMessagingChannelEmailAsync(string? qAppId, string? qid, QMessagingChannelEmailRequestData requestData, QJwtToken token) =>
        _internal.PutMessagingChannelEmailAsync(qAppId, qid, requestData, token);

    /// <summary>Asks whether a player has to be asked before letters go to him.</summary>
    public Task<QPostMessagingChannelEmailConsentV2Response> PostMessagingChannelEmailConsentV2Async(string? qAppId, string? qid, QMessagingChannelEmailConsentV2RequestData requestData, QJwtToken token) =>
        _internal.PostMessagingChannelEmailConsentV2Async(qAppId, qid, requestData, token);

    /// <summary>Keeps whether a player wants letters.</summary>
    public Task<QPostMessagingChannelEmailOptOutsResponse> PostMessagingChannelEmailOptOutsAsync(string? qAppId, string? qid, QMessagingChannelEmailOptOutsRequestData requestData, QJwtToken token) =>
        _internal.PostMessagingChannelEmailOptOutsAsync(qAppId, qid, requestData, token);
}
