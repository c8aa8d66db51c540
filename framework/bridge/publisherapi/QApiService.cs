/*
 * This is the service's public face: it adds no logic of its own to a request but passes it to the
 * _internal client, which picks the HTTP verb, endpoint and options. Every operation has a
 * callback method and an Async method that wraps it with ToTask, so behaviour needs changing in
 * one place only. Callers that hold an IQApiService see only the location methods; the rest need
 * the concrete class.
 */
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Core.Services.Base;
using static Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal.URApiInternalAbstract;

namespace Vrelworks.Framework.Services.Qdk;

public partial class QApiService : AbstractService, IQApiService
{
    /// <summary>
    /// Created with the object, so it exists before Awake runs, and shared by the e-mail methods in
    /// the other part of this class.
    /// </summary>
    private readonly QApiServiceInternal _internal = new();

    /// <summary>
    /// Empty because the only state, _internal, is set by its field initializer.
    /// </summary>
    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    /// <summary>
    /// Differs from GetLocationInsistent only in the timeout, and suits callers that would rather
    /// fail early than wait.
    /// </summary>
    public void GetLocation(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.GetLocation(onSuccess, onFail, VQH4CommonConsts.QApi.HttpShortTimeout);

    public Task<QGetLocationResponse> GetLocationAsync() => ToTask<QGetLocationResponse>(GetLocation);

    /// <summary>
    /// Uses the same cacheable request as GetLocation, with the longer timeout.
    /// </summary>
    public void GetLocationInsistent(Action<QGetLocationResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.GetLocation(onSuccess, onFail, VQH4CommonConsts.QApi.HttpTimeout);

    public Task<QGetLocationResponse> GetLocationInsistentAsync() => ToTask<QGetLocationResponse>(GetLocationInsistent);

    /// <summary>Requests the publisher IDs that correspond to player IDs on another network.</summary>
    public void PostQidsMap(QidsMapRequestData requestData, Action<QPostQidsMapResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.PostQidsMap(requestData, onSuccess, onFail);

    /// <summary>
    /// Takes no token, unlike the two tracking requests below, because the ID mapping is requested
    /// without one.
    /// </summary>
    public Task<QPostQidsMapResponse> PostQidsMapAsync(QidsMapRequestData requestData) =>
        ToTask<QPostQidsMapResponse>((onSuccess, onFail) => PostQidsMap(requestData, onSuccess, onFail));

    /// <summary>Sends events about a player.</summary>
    public void PostTrackEvents(
        QLogEventsRequestData requestData, QJwtToken token, Action<QPostTrackEventsResponse>? onSuccess, Action<URApiError>? onFail) =>
        _internal.PostTrackEvents(requestData, token, onSuccess, onFail);

    public Task<QPostTrackEventsResponse> PostTrackEventsAsync(QLogEventsRequestData requestData, QJwtToken token) =>
        ToTask<QPostTrackEventsResponse>((onSuccess, onFail) => PostTrackEvents(requestData, token, onSuccess, onFail));

    /// <summary>Sends data about a player to the publisher, which encrypts some of the fields before storing them.</summary>
    public void PostLogEncryptAssociate(
        QLogEncryptAssociateRequestData requestData,
        QJwtToken token,
        Action<QPostTrackLogEncryptAssociateResponse>? onSuccess,
        Action<URApiError>? onFail) =>
        _internal.PostLogEncryptAssociate(requestData, token, onSuccess, onFail);

    public Task<QPostTrackLogEncryptAssociateResponse> PostLogEncryptAssociateAsync(QLogEncryptAssociateRequestData requestData, QJwtToken token) =>
        ToTask<QPostTrackLogEncryptAssociateResponse>(
            (onSuccess, onFail) => PostLogEncryptAssociate(requestData, token, onSuccess, onFail));
}
