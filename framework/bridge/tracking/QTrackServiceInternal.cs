/*
 * Turns events and encrypt-associate records into API requests and sends them with the player's
 * credentials. Both kinds pass SendWithCredentials a delegate that builds the request, a handler
 * for the response, the caller's onFail and a prefix for the error message. The task versions wrap
 * the callback versions, so there is one sending path for each kind.
 */
using System.Globalization;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

internal sealed class QTrackServiceInternal : QApiServiceInternalAbstract
{
    /// <summary>
    /// The invariant culture keeps the device's regional settings from changing the text that is
    /// sent.
    /// </summary>
    private static string ClientId => QClientId.Value.ToString(CultureInfo.InvariantCulture);

    public void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail)
    {
        Validate();
        SendWithCredentials<QPostTrackEventsResponse>(
            (credentials, onResponse, onError) =>
            {
                // The clock is read once, when the credentials are available, so the whole batch
                // shares one timestamp. The list is also read only now, so callers should not
                // change it after the call.
                var now = DateTimeUtils.GetCurrentEpochSeconds();
                // Indexes start at 1: three events get 1, 2 and 3, in list order.
                var records = qEventList
                    .Select((qEvent, i) => qEvent.BuildBatch(credentials.QAppId!, ApplicationInfo.CurrentLocale, now, index: i + 1))
                    .ToArray();
                var requestData = new QLogEventsRequestData(records, credentials.Qid!, ClientId);
                ApiService.PostTrackEvents(requestData, credentials.QJwtToken!, onResponse, onError);
            },
            response =>
            {
                // A response that gets here counts as success, and its content is only logged.
                logger.Debug("QEvent tracking success: {0}", response.Batches);
                onSuccess?.Invoke();
            },
            onFail,
            "An error occurred during tracking a QEvent: ");
    }

    public Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => TrackEvents(qEventList, () => onSuccess(true), onFail));

    public void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail) =>
        SendWithCredentials<QPostTrackLogEncryptAssociateResponse>(
            (credentials, onResponse, onError) => ApiService.PostLogEncryptAssociate(
                qLogEncryptAssociate.CreateRequest(ClientId, DateTimeUtils.GetCurrentEpochSeconds()),
                credentials.QJwtToken!,
                onResponse,
                onError),
            response =>
            {
                // A response can arrive and still report a refusal, so the flag decides which
                // callback runs. Errors without a usable response take the onFail passed further
                // down.
                if (response.Success)
                {
                    logger.Debug("QLogEncryptAssociate request success. Success={0}", response.Success);
                    onSuccess?.Invoke();
                }
                else
                {
                    logger.Error("QLogEncryptAssociate request result in failure from QApi. Success={0}", response.Success);
                    onFail?.Invoke();
                }
            },
            onFail,
            "An error occurred during requesting a QLogEncryptAssociate: ");

    public Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => TrackLogEncryptAssociate(qLogEncryptAssociate, () => onSuccess(true), onFail));
}
