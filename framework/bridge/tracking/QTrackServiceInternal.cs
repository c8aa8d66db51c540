using System.Globalization;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

internal sealed class QTrackServiceInternal(IQidService qidService, IQH4ProxyService proxyService, QApiService apiService, Settings context)
    : QApiServiceInternalAbstract(qidService, proxyService, context)
{
    private static string ClientId => QClientId.Value.ToString(CultureInfo.InvariantCulture);

    public async Task<bool> TrackEvents(IReadOnlyList<QEvent> qEventList)
    {
        var answer = await Request(
            needs =>
            {
                var now = DateTimeUtils.GetCurrentEpochSeconds();
                var records = qEventList.Select((qEvent, i) => qEvent.BuildBatch(needs.QAppId!, ApplicationInfo.CurrentLocale, now, i + 1)).ToArray();
                return apiService.PostTrackEventsAsync(new QLogEventsRequestData(records, needs.Qid!, ClientId), needs.QJwtToken!);
            },
            "An error occurred during tracking a QEvent: ");
        if (answer != null)
        {
            logger.Debug("QEvent tracking success: {0}", answer.Batches);
        }

        return answer != null;
    }

    public async Task<bool> TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate)
    {
        var answer = await Request(
            needs => apiService.PostLogEncryptAssociateAsync(
                qLogEncryptAssociate.CreateRequest(ClientId, DateTimeUtils.GetCurrentEpochSeconds()), needs.QJwtToken!),
            "An error occurred during requesting a QLogEncryptAssociate: ");
        if (answer is { Success: false })
        {
            logger.Error("QLogEncryptAssociate request result in failure from QApi. Success={0}", answer.Success);
        }
        else if (answer != null)
        {
            logger.Debug("QLogEncryptAssociate request success. Success={0}", answer.Success);
        }

        return answer is { Success: true };
    }
}
