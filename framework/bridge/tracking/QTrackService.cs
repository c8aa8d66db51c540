using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

public class QTrackService : AbstractService, IQTrackService
{
    private QTrackServiceInternal? _internal;

    private QTrackServiceInternal Internal => _internal ?? throw new InvalidOperationException("The tracking service has not started.");

    public void Awake()
    {
    }

    public void Start() => _internal = new QTrackServiceInternal(
        ServiceUtils.LoadDependency<IQidService, QidService>(),
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>(),
        (QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>(),
        Settings.GetInstance());

    public void Destroy()
    {
    }

    public void TrackEvent(QEvent qEvent, Action? onSuccess, Action? onFail) => TrackEvents([qEvent], onSuccess, onFail);

    public Task<bool> TrackEventAsync(QEvent qEvent) => TrackEventsAsync([qEvent]);

    public void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail) => TrackEventsAsync(qEventList).Tell(onSuccess, onFail);

    public Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList) => Internal.TrackEvents(qEventList);

    public void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail) =>
        TrackLogEncryptAssociateAsync(qLogEncryptAssociate).Tell(onSuccess, onFail);

    public Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate) => Internal.TrackLogEncryptAssociate(qLogEncryptAssociate);
}
