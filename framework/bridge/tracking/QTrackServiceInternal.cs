using System.Globalization;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

internal sealed class QTrackServiceInternal : QApiServiceInternalAbstract
{
    private static string ClientId => QClientId.Value.ToString(CultureInfo.InvariantCulture);

    public void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail)
    {
        Validate();
        Request<QPostTrackEventsResponse>(
            (needs, onAnswer, onError) =>
            {
                var now = DateTimeUtils.GetCurrentEpochSeconds();
                var records = qEventList.Select((qEvent, i) => qEvent.BuildBatch(needs.QAppId!, ApplicationInfo.CurrentLocale, now, i + 1)).ToArray();
                ApiService.PostTrackEvents(new QLogEventsRequestData(records, needs.Qid!, ClientId), needs.QJwtToken!, onAnswer, onError);
            },
            answer =>
            {
                logger.Debug("QEvent tracking success: {0}", answer.Batches);
                onSuccess?.Invoke();
            },
            onFail,
            "An error occurred during tracking a QEvent: ");
    }

    public Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList) =>
        TaskCallbacks.AsTask<bool>((end, onFail) => TrackEvents(qEventList, () => end(true), onFail));

    public void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail) =>
        Request<QPostTrackLogEncryptAssociateResponse>(
            (needs, onAnswer, onError) => ApiService.PostLogEncryptAssociate(
                qLogEncryptAssociate.CreateRequest(ClientId, DateTimeUtils.GetCurrentEpochSeconds()), needs.QJwtToken!, onAnswer, onError),
            answer =>
            {
                if (answer.Success)
                {
                    logger.Debug("QLogEncryptAssociate request success. Success={0}", answer.Success);
                    onSuccess?.Invoke();
                }
                else
                {
                    logger.Error("QLogEncryptAssociate request result in failure from QApi. Success={0}", answer.Success);
                    onFail?.Invoke();
                }
            },
            onFail,
            "An error occurred during requesting a QLogEncryptAssociate: ");

    public Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate) =>
        TaskCallbacks.AsTask<bool>((end, onFail) => TrackLogEncryptAssociate(qLogEncryptAssociate, () => end(true), onFail));
}
